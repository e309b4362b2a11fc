#pragma once

#include <string>

#include "platform/core/Signal.h"
#include "platform/core/TypeOf.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::Native::Permissions {

enum class PermissionStatus : int32_t { Granted = 0, Denied = 1 };

struct NativePermission {
    std::string Name;  ///< for example "android.permission.CAMERA"
    PermissionStatus Status = PermissionStatus::Denied;

    friend bool operator==(const NativePermission&, const NativePermission&) = default;
};

/// The device's permissions, which the user grants to the application.
class INativePermissionsService : public virtual ICoreService {
public:
    Signal<const NativePermission&> PermissionRequestCompleted;  ///< may be raised on any thread

    virtual bool IsPermissionGranted(const std::string& permissionName) const = 0;
    virtual void RequestRuntimePermission(const std::string& permission) = 0;  ///< any thread may call this

    static void Describe(TypeBuilder<INativePermissionsService>& type);
};

}  // namespace Veltrane::Native::Permissions
