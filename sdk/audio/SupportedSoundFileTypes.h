#pragma once

#include <array>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Audio {

struct SupportedSoundFileTypes {
    static constexpr std::string_view Ogg = ".ogg", Mp3 = ".mp3", Aif = ".aif", Wav = ".wav", Xm = ".xm",
                                      Mod = ".mod", It = ".it", S3M = ".s3m";
    static constexpr std::array AudioExtensions = {Ogg, Mp3, Aif, Wav, Xm, Mod, It, S3M};

    static std::string_view ExtensionOf(std::string_view path);  ///< with its dot, or empty
    /// As stored data numbers them; 0 for any other, also for one in upper case.
    static int GetAudioType(std::string_view path);
};

using AudioFileType = SupportedSoundFileTypes;  ///< its older name

}  // namespace Veltrane::Audio
