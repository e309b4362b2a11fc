#pragma once

#include <array>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Audio {

struct SupportedSoundFileTypes {
    static constexpr std::string_view Ogg = ".ogg", Mp3 = ".mp3", Aif = ".aif", Wav = ".wav", Xm = ".xm",
                                      Mod = ".mod", It = ".it", S3M = ".s3m";
    static constexpr std::array AudioExtensions = {Ogg, Mp3, Aif, Wav, Xm, Mod, It, S3M};

    static std::string_view ExtensionOf(std::string_view path);  ///< for example ".ogg"; empty if none
    /// The number that stands for the type of this file in stored data. Returns 0 for unknown extensions,
    /// also for those in upper case.
    static int GetAudioType(std::string_view path);
};

using AudioFileType = SupportedSoundFileTypes;  ///< older name of SupportedSoundFileTypes

}  // namespace Veltrane::Audio
