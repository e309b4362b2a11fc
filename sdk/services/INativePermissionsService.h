#pragma once

#include <string>

#include "platform/core/Signal.h"
#include "platform/core/TypeOf.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::Native::Permissions {

enum class PermissionStatus : int32_t { Granted = 0, Denied = 1 };

struct NativePermission {
    std::string Name;  ///< as the device calls it
    PermissionStatus Status = PermissionStatus::Denied;

    friend bool operator==(const NativePermission&, const NativePermission&) = default;
};

/// What the user lets the program do on the device.
class INativePermissionsService : public virtual ICoreService {
public:
    Signal<const NativePermission&> PermissionRequestCompleted;  ///< on the thread of the answer

    virtual bool IsPermissionGranted(const std::string& permissionName) const = 0;
    virtual void RequestRuntimePermission(const std::string& permission) = 0;  ///< from any thread

    static void Describe(TypeBuilder<INativePermissionsService>& type);
};

}  // namespace Veltrane::Native::Permissions
