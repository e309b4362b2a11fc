/*
 * Merges the Android and iOS values of an old setting into one field: the text overload compares
 * both and takes one that isn't empty, and the bool overload parses the text it gets from there.
 */
#include "sdk/config/QfsdkConfigurationImport.h"

#include "platform/core/Errors.h"
#include "platform/core/Text.h"
#include "sdk/log/Log.h"

namespace Veltrane {

bool ImportSetting(const IQfsdkConfigurationImporter& importer, std::string_view section,
                   const std::string& key, std::string& field) {
    auto android = importer.GetValueAndroid(key).value_or(""), ios = importer.GetValueIos(key).value_or("");
    // The texts are compared exactly, so "true" and "True" count as different, also for a bool
    // setting.
    if (!android.empty() && !ios.empty() && android != ios) {
        Log::ErrorFormat(
            "{0} error importing configuration from plist. Value of '{1}' in AndroidParameters '{2}' is not "
            "equal to value in iOS plist '{3}'. Make sure they are the same and import again.",
            section, key, android, ios);
        return false;
    }
    auto& value = android.empty() ? ios : android;
    if (!value.empty()) field = value;
    return true;
}

bool ImportSetting(const IQfsdkConfigurationImporter& importer, std::string_view section,
                   const std::string& key, bool& field) {
    std::string text;
    if (!ImportSetting(importer, section, key, text)) return false;
    // `text` starts empty, so it is still empty here if neither platform has the setting, and
    // `field` keeps its value.
    if (text.empty()) return true;
    auto word = ToLower(Trim(text));
    if (word != "true" && word != "false") {
        throw FormatError("'" + key + "' is neither true nor false: '" + text + "'");
    }
    field = word == "true";
    return true;
}

}  // namespace Veltrane
