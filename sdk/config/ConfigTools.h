#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "sdk/config/Config.h"

namespace Veltrane {

/// Reads the configuration that ships with the program and keeps it patched from remote: at any time it is
/// the shipped one with the last patch, never with several. Main thread only.
class ConfigTools {
public:
    /// The one configuration of the process, read on the first call. Throws FormatError when it is damaged;
    /// without any shipped one it is empty.
    static std::shared_ptr<Config> LoadConfig();
    static void ResetConfigCache();  ///< the next call reads again, as a new process would

    /// Takes back the last patch and applies this one. A permanent patch is stored for the next starts;
    /// another one holds until the program ends, and the next start has the last permanent one. A patch is
    /// JSON text in the shape of the configuration, with nothing but what changes. One that is malformed,
    /// can't be stored or was refused before is logged and changes nothing.
    static void ApplyPatch(std::string_view patchText, bool permanent = true);
    /// From the moment a start reads the stored patch until somebody says that it works. A start that finds
    /// the one before it never came to that refuses the patch.
    static bool IsPatchOnTrial();
    static void KeepPatch();
    /// For another try without the patch: takes it out of the running configuration. False without one.
    static bool SuspendPatch();
    /// The SDK came up with the patch suspended. It counts no more, even when it is sent again, until the
    /// program changes.
    static void RefusePatch();
    static void DeleteLastConfigPatch();  ///< for the next starts; the running configuration stays

    /// Digest of the shipped configuration when the program was built: its MD5 in hexadecimal. The program
    /// tells it before anything starts. A patch holds only for the configuration that it was made for.
    static inline std::string ConfigHash;
    static bool IsConfigFileUnchanged();  ///< what was read is what was built

    /// What undoes a patch: its keys, at every depth, with what the first tree has for them, else the second,
    /// else null.
    static std::shared_ptr<PropertyTree> ThreeWayMerge(const PropertyTree& patch, const PropertyTree* first,
                                                       const PropertyTree* second);

private:
    static void ApplyAlone(const std::string& patchText, bool permanent);
};

}  // namespace Veltrane
