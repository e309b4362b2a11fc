#pragma once

#include <functional>
#include <set>
#include <string>
#include <string_view>

#include "platform/android/Java.h"
#include "platform/core/Reachable.h"

namespace platform {

/// The device's Java side: the plug-ins that the program ships with and the system's own classes.
class Android : public Reachable<Android> {
public:
    virtual ~Android() = default;

    /// Its static members; throws JavaError when the program ships without it.
    virtual JavaRef Class(std::string_view name) = 0;
    virtual JavaRef New(std::string_view className, const JavaArguments& arguments = {}) = 0;
    virtual JavaRef CurrentActivity() = 0;

    virtual bool IsPermissionGranted(const std::string& permission) = 0;
    /// Asks the user; the answer may come on any thread.
    virtual void RequestPermission(const std::string& permission,
                                   std::function<void(bool isGranted)> answer) = 0;

    /// Ends the application like an uncaught exception of its main thread, to test crash reports.
    void Crash();
};

/// For devices without Java: plug-ins made of functions. What a plug-in doesn't have answers none, so a test
/// only tells what matters to it; whole plug-ins that are missing throw.
class AndroidStandIn : public Android {
public:
    static constexpr const char* ActivityClass = "Activity";  ///< of the current one

    AndroidStandIn();
    /// Static members and those of the plug-in's one instance, which "getInstance" gives.
    void AddClass(std::string name, JavaProxy::Methods methods = {}, JavaProxy::Fields fields = {});

    JavaRef Class(std::string_view name) override;
    JavaRef New(std::string_view className, const JavaArguments& arguments) override;
    JavaRef CurrentActivity() override;
    bool IsPermissionGranted(const std::string& permission) override;
    void RequestPermission(const std::string& permission,
                           std::function<void(bool isGranted)> answer) override;

    /// Told of every call as "Analytics.logEvent(start)", on its thread.
    std::function<void(const std::string& call)> Called;
    std::function<bool(const std::string& permission)> Permits = [](auto&) { return true; };
    std::set<std::string> InstalledApps;  ///< their packages, as the package manager knows them

private:
    class Plugin;
    OrderedMap<std::string, JavaRef> classes;
};

}  // namespace platform
