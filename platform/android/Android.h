#pragma once

#include <functional>
#include <set>
#include <string>
#include <string_view>

#include "platform/android/Java.h"
#include "platform/core/Reachable.h"

namespace platform {

/// Access to the Java classes on an Android device: those of the system and of the application's plug-ins.
class Android : public Reachable<Android> {
public:
    virtual ~Android() = default;

    /// Returns the class, for its static members. Throws JavaError if there is no such class.
    virtual JavaRef Class(std::string_view name) = 0;
    virtual JavaRef New(std::string_view className, const JavaArguments& arguments = {}) = 0;
    virtual JavaRef CurrentActivity() = 0;

    virtual bool IsPermissionGranted(const std::string& permission) = 0;
    /// Asks the user for a permission. `answer` may be called on any thread.
    virtual void RequestPermission(const std::string& permission,
                                   std::function<void(bool isGranted)> answer) = 0;

    /// Ends the application like an uncaught exception of its main thread, to test crash reports.
    void Crash();
};

/// Replaces Java where there is none, for example in tests. Its classes consist of C++ functions. Missing
/// methods and fields give an empty value, so a test only defines those that matter to it. Missing classes
/// throw JavaError.
class AndroidStandIn : public Android {
public:
    static constexpr const char* ActivityClass = "Activity";  ///< name of the class of CurrentActivity()

    AndroidStandIn();
    /// Adds a class that has only one object: New() and the Java method "getInstance" always return this
    /// object. `methods` and `fields` can be used both on the object and, like static ones, on the class.
    void AddClass(std::string name, JavaProxy::Methods methods = {}, JavaProxy::Fields fields = {});

    JavaRef Class(std::string_view name) override;
    JavaRef New(std::string_view className, const JavaArguments& arguments) override;
    JavaRef CurrentActivity() override;
    bool IsPermissionGranted(const std::string& permission) override;
    void RequestPermission(const std::string& permission,
                           std::function<void(bool isGranted)> answer) override;

    /// If set, called for each method call with a text such as "Analytics.logEvent(start)", on the same
    /// thread.
    std::function<void(const std::string& call)> Called;
    /// Decides whether a permission is granted. By default, all are.
    std::function<bool(const std::string& permission)> Permits = [](auto&) { return true; };
    std::set<std::string> InstalledApps;  ///< package names of the apps that the package manager finds

private:
    class Plugin;
    OrderedMap<std::string, JavaRef> classes;
};

}  // namespace platform
