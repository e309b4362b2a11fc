/*
 * Requests Android permissions and raises a signal for each answer. Initialize() gives a Java
 * requester the package name and a listener, whose answers lead to Complete(). Single requests run
 * on the main thread, and their callback leads to Complete() as well. Both ways hold the service
 * weakly and drop answers that come after its end.
 */
#include "sdk/services/permissions/AndroidNativePermissionsService.h"

#include "platform/android/Android.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/util/ThreadUtility.h"

namespace Veltrane::Native::Permissions {

void AndroidNativePermissionsService::Initialize() {
    auto& android = Android::Current();
    auto packageName = TextOf(android.CurrentActivity()->Call("getPackageName"));
    android.New(RequesterClass)
        ->Call(RequestAllPermissionsJavaMethodName, {packageName, MakePermissionsProxy()});
}

/// Creates the listener for the Java side, which calls it on its own thread. Through it, the Java side can
/// also request single permissions.
JavaRef AndroidNativePermissionsService::MakePermissionsProxy() {
    // Turns `call` into a Java method that takes the permission's name as its first argument and
    // returns an empty value. The reference is weak because the Java side may keep the listener
    // longer than the service lives.
    auto method = [known = weak_from_this()](auto call) -> JavaProxy::Method {
        return [known, call](const JavaArguments& arguments) -> JavaValue {
            if (auto living = known.lock()) call(*living, TextOf(arguments.at(0)));
            return {};
        };
    };
    return std::make_shared<JavaProxy>(
        JavaListenerInterface,
        JavaProxy::Methods{
            {"RequestPermission",
             method([](auto& self, const std::string& name) { self.RequestRuntimePermission(name); })},
            {"OnPermissionGranted",
             method([](auto& self, const std::string& name) { self.Complete(name, true); })},
            {"OnPermissionDenied",
             method([](auto& self, const std::string& name) { self.Complete(name, false); })}});
}

bool AndroidNativePermissionsService::IsPermissionGranted(const std::string& permissionName) const {
    return Android::Current().IsPermissionGranted(permissionName);
}

void AndroidNativePermissionsService::RequestRuntimePermission(const std::string& permission) {
    // The listener's RequestPermission arrives on a Java thread, so the request is moved to the
    // main thread here and not by the callers.
    Utility::ThreadUtility::ExecuteOnMainThread([known = weak_from_this(), permission] {
        // The answer can come long after this step has ended, so the callback needs its own weak
        // reference and copy of the name.
        Android::Current().RequestPermission(permission, [known, permission](bool isGranted) {
            if (auto living = known.lock()) living->Complete(permission, isGranted);
        });
    });
}

void AndroidNativePermissionsService::Complete(const std::string& name, bool isGranted) {
    PermissionRequestCompleted.RaiseLogged(
        "Error after an answer for a permission: ",
        NativePermission{name, isGranted ? PermissionStatus::Granted : PermissionStatus::Denied});
}

void RegisterNativePermissionsService(TypeRegistry& types) {
    types.Add<AndroidNativePermissionsService, CoreService, INativePermissionsService>(
        "Veltrane.Native.Permissions.AndroidNativePermissionsService");
}

}  // namespace Veltrane::Native::Permissions
