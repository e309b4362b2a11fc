/*
 * Calls the plug-in's Java classes by name and carries its events back to C++ on the main thread.
 * SetAdEventListener() registers through Call(), so both throw JavaError where Android isn't
 * present. The remaining functions only make or convert text.
 */
#include "sdk/crosspromo/pages/WebViewPlugin.h"

#include "platform/core/Random.h"
#include "platform/core/Text.h"
#include "sdk/util/ThreadUtility.h"

namespace Veltrane::CrossPromo {

void WebViewPlugin::Call(std::string_view className, std::string_view method,
                         const JavaArguments& arguments) {
    if (!platform::Android::Exists()) throw JavaError("There is no plug-in for pages.");
    platform::Android::Current().Class(std::string(Package).append(className))->Call(method, arguments);
}

void WebViewPlugin::SetAdEventListener(std::string_view className, EventHandler handler) {
    auto received = [handler = std::move(handler)](const JavaArguments& arguments) -> JavaValue {
        // The texts are read here, not in the inner lambda, because arguments is only a reference
        // and the handler may run after this call has ended.
        Utility::ThreadUtility::ExecuteOnMainThread(
            [handler, adId = TextOf(arguments.at(0)), event = TextOf(arguments.at(1)),
             data = TextOf(arguments.at(2))] { handler(adId, event, data); });
        return {};
    };
    JavaProxy::Methods methods{{"OnAdEventReceived", std::move(received)}};
    Call(className, "SetAdEventListener",
         {JavaRef(std::make_shared<JavaProxy>(ListenerInterface, std::move(methods)))});
}

std::optional<bool> WebViewPlugin::ReadBool(std::string_view data) {
    auto word = ToLower(std::string(Trim(data)));
    if (word == "true") return true;
    if (word == "false") return false;
    return std::nullopt;
}

std::string WebViewPlugin::MakeAdId() {
    // Only the letters x are replaced; the fixed 4 and 8 mark the version and variant of a random
    // GUID.
    std::string id = "xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx";
    for (auto& letter : id) {
        if (letter == 'x') letter = "0123456789abcdef"[Random::Current().Range(0, 16)];
    }
    return id;
}

std::string WebViewPlugin::FileAddress(std::string_view path) {
    constexpr std::string_view Plain = "-._~/!$&'()*+,;=:@";
    std::string address = "file://";
    for (auto letter : path) {
        auto byte = static_cast<unsigned char>(letter);
        // Other bytes are escaped one by one: a space becomes "%20", and "é" in UTF-8 becomes
        // "%C3%A9". The unsigned byte matters, since std::isalnum() is undefined for negative
        // values.
        if ((byte < 128 && std::isalnum(byte)) || Plain.find(letter) != std::string_view::npos) {
            address += letter;
        } else {
            address += '%';
            address += "0123456789ABCDEF"[byte >> 4];
            address += "0123456789ABCDEF"[byte & 15];
        }
    }
    return address;
}

}  // namespace Veltrane::CrossPromo
