/*
 * Declares a service that checks Android permissions and requests them, together at the start or
 * singly. It has to be owned by a shared_ptr: otherwise weak_from_this() is empty and the
 * callbacks drop every answer.
 */
#pragma once

#include <memory>

#include "platform/android/Java.h"
#include "sdk/services/INativePermissionsService.h"

namespace Veltrane::Native::Permissions {

/// Asks the user for all permissions that the application declares, when the service starts.
class AndroidNativePermissionsService : public CoreService,
                                        public INativePermissionsService,
                                        public std::enable_shared_from_this<AndroidNativePermissionsService> {
public:
    static constexpr const char* RequesterClass = "com.quillfen.nativepermissions.PermissionRequester";
    // The methods in MakePermissionsProxy() have to bear the names that this Java interface
    // declares.
    static constexpr const char* JavaListenerInterface = "com.quillfen.nativepermissions.PermissionProxy";
    static constexpr const char* RequestAllPermissionsJavaMethodName = "requestAllPermissions";

    bool IsPermissionGranted(const std::string& permissionName) const override;
    void RequestRuntimePermission(const std::string& permission) override;

protected:
    void Initialize() override;
    // Nothing needs to be undone, as the callbacks don't keep the service alive.
    void Deinitialize() override {}

private:
    JavaRef MakePermissionsProxy();
    void Complete(const std::string& name, bool isGranted);
};

}  // namespace Veltrane::Native::Permissions
