#include "platform/android/Android.h"

namespace platform {
namespace {

std::string LastName(std::string_view className) {
    return std::string(className.substr(className.rfind('.') + 1));
}

}  // namespace

void Android::Crash() {
    auto error = New("java.lang.Exception", {"This is a test crash, ignore."});
    auto thread = Class("android.os.Looper")->Get<JavaRef>("getMainLooper")->Get<JavaRef>("getThread");
    thread->Get<JavaRef>("getUncaughtExceptionHandler")->Call("uncaughtException", {thread, error});
}

class AndroidStandIn::Plugin : public JavaObject, public std::enable_shared_from_this<Plugin> {
public:
    Plugin(AndroidStandIn& android, std::string name, JavaProxy::Methods methods, JavaProxy::Fields fields)
        : android(android), name(std::move(name)), methods(std::move(methods)), fields(std::move(fields)) {}

    JavaValue Call(std::string_view method, const JavaArguments& arguments) override {
        if (android.Called) android.Called(Describe(method, arguments));
        if (auto found = methods.Find(method)) return (*found)(arguments);
        if (method == "getInstance") return shared_from_this();
        return {};
    }
    JavaValue Field(std::string_view field) override {
        auto found = fields.Find(field);
        return found ? *found : JavaValue();
    }

private:
    std::string Describe(std::string_view method, const JavaArguments& arguments) const {
        auto text = LastName(name) + '.' + std::string(method) + '(';
        for (size_t i = 0; i < arguments.size(); ++i) {
            auto object = std::get_if<JavaRef>(&arguments[i]);
            text += (i > 0 ? ", " : "") + (object ? TypeOf(object->get()) : TextOf(arguments[i]));
        }
        return text + ')';
    }
    static std::string TypeOf(const JavaObject* object) {
        if (auto proxy = dynamic_cast<const JavaProxy*>(object)) return LastName(proxy->TypeName());
        if (auto plugin = dynamic_cast<const Plugin*>(object)) return LastName(plugin->name);
        return "object";
    }

    AndroidStandIn& android;
    std::string name;
    JavaProxy::Methods methods;
    JavaProxy::Fields fields;
};

AndroidStandIn::AndroidStandIn() {
    auto findApp = [this](const JavaArguments& arguments) -> JavaValue {
        auto isInstalled = InstalledApps.contains(std::get<std::string>(arguments.at(0)));
        return isInstalled ? JavaValue(std::make_shared<JavaProxy>("Intent")) : JavaValue();
    };
    auto packages = std::make_shared<JavaProxy>("PackageManager",
                                                JavaProxy::Methods{{"getLaunchIntentForPackage", findApp}});
    AddClass(ActivityClass, {{"getPackageManager", [packages](auto&) -> JavaValue { return packages; }}});
}

void AndroidStandIn::AddClass(std::string name, JavaProxy::Methods methods, JavaProxy::Fields fields) {
    classes[name] = std::make_shared<Plugin>(*this, name, std::move(methods), std::move(fields));
}

JavaRef AndroidStandIn::Class(std::string_view name) {
    auto found = classes.Find(name);
    if (!found) throw JavaError("There is no class '" + std::string(name) + "'.");
    return *found;
}

/// Each class has only one object, so this returns the same one each time.
JavaRef AndroidStandIn::New(std::string_view className, const JavaArguments&) { return Class(className); }

JavaRef AndroidStandIn::CurrentActivity() { return Class(ActivityClass); }

bool AndroidStandIn::IsPermissionGranted(const std::string& permission) { return Permits(permission); }

void AndroidStandIn::RequestPermission(const std::string& permission, std::function<void(bool)> answer) {
    answer(Permits(permission));
}

}  // namespace platform
