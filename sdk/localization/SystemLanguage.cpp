/*
 * Translates the language and region codes of a device into the language names of the
 * configuration. Chinese is decided by the region, other languages by a table. A code that is in
 * neither leaves the name empty, so that IsKnown() returns false.
 */
#include "sdk/localization/SystemLanguage.h"

#include <algorithm>
#include <iterator>

#include "platform/device/Device.h"

namespace Veltrane::Localization {
namespace {

struct Row {
    std::string_view code, name;
};

// Several codes can share a name, such as "he" and "iw". The names are literals, so the view that
// SystemLanguage keeps stays valid when the constructor's arguments are gone.
constexpr Row Languages[] = {
    {"af", "Afrikaans"},  {"ar", "Arabic"},     {"be", "Belarusian"}, {"bg", "Bulgarian"},
    {"ca", "Catalan"},    {"cs", "Czech"},      {"da", "Danish"},     {"de", "German"},
    {"el", "Greek"},      {"en", "English"},    {"es", "Spanish"},    {"et", "Estonian"},
    {"eu", "Basque"},     {"fi", "Finnish"},    {"fo", "Faroese"},    {"fr", "French"},
    {"he", "Hebrew"},     {"iw", "Hebrew"},     {"hi", "Hindi"},      {"hu", "Hungarian"},
    {"id", "Indonesian"}, {"in", "Indonesian"}, {"is", "Icelandic"},  {"it", "Italian"},
    {"ja", "Japanese"},   {"ko", "Korean"},     {"lt", "Lithuanian"}, {"lv", "Latvian"},
    {"ms", "Malay"},      {"nb", "Norwegian"},  {"nl", "Dutch"},      {"nn", "Norwegian"},
    {"no", "Norwegian"},  {"pl", "Polish"},     {"pt", "Portuguese"}, {"ro", "Romanian"},
    {"ru", "Russian"},    {"sk", "Slovak"},     {"sl", "Slovenian"},  {"sv", "Swedish"},
    {"th", "Thai"},       {"tr", "Turkish"},    {"uk", "Ukrainian"},  {"vi", "Vietnamese"}};

}  // namespace

SystemLanguage::SystemLanguage(std::string_view language, std::string_view region) {
    if (language == "zh") {
        // Any other region, or none, means simplified characters. Codes are compared exactly, so
        // "tw" isn't recognized as "TW".
        auto isTraditional = region == "TW" || region == "HK" || region == "MO";
        name = isTraditional ? "ChineseTraditional" : "ChineseSimplified";
        return;
    }
    auto row = std::ranges::find(Languages, language, &Row::code);
    if (row != std::end(Languages)) name = row->name;
}

SystemLanguage SystemLanguage::OfDevice() {
    auto& facts = Device::Current().facts;
    return SystemLanguage(facts.language, facts.region);
}

}  // namespace Veltrane::Localization
