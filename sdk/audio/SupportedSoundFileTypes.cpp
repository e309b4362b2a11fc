/*
 * Takes the extension from a path and looks it up, dot included, in a fixed table of numbers.
 */
#include "sdk/audio/SupportedSoundFileTypes.h"

#include <utility>

namespace Veltrane::Audio {

std::string_view SupportedSoundFileTypes::ExtensionOf(std::string_view path) {
    // Without a slash, npos + 1 wraps to 0 and the whole path is the name. Removing the folders
    // first means that "a.b/click" has no extension.
    auto name = path.substr(path.find_last_of('/') + 1);
    auto dot = name.rfind('.');
    return dot == name.npos ? std::string_view() : name.substr(dot);
}

int SupportedSoundFileTypes::GetAudioType(std::string_view path) {
    constexpr std::pair<std::string_view, int> Types[] = {{Aif, 2},  {It, 10},  {Mod, 12}, {Mp3, 13},
                                                          {Ogg, 14}, {S3M, 17}, {Wav, 20}, {Xm, 21}};
    for (auto& [extension, number] : Types) {
        if (extension == ExtensionOf(path)) return number;
    }
    return 0;
}

}  // namespace Veltrane::Audio
