#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/core/Hold.h"
#include "sdk/config/Config.h"

namespace Veltrane {

/// Reads the configuration that ships with the program, and applies patches from the network to it. Only one
/// patch is in force at a time: a new patch replaces the last one. Main thread only.
class ConfigTools {
public:
    /// Returns the configuration of the process, which is read on the first call. Throws FormatError if the
    /// shipped file is damaged. If there is no file, the configuration is empty.
    static std::shared_ptr<Config> LoadConfig();
    static void ResetConfigCache();  ///< the next LoadConfig() reads the files again
    /// Returns a configuration that has this section as it was shipped. If no patch has changed the section,
    /// this is LoadConfig().
    static std::shared_ptr<Config> LoadUnpatched(std::string_view section);

    /// Replaces the last patch by this one. A permanent patch is stored and used at the next starts, too. Any
    /// other patch is used until the program ends; the next start uses the last permanent patch. The text is
    /// JSON with the structure of the configuration, and contains only the values to change. If the patch is
    /// malformed, can't be stored or was refused before, logs that and changes nothing.
    static void ApplyPatch(std::string_view patchText, bool permanent = true);
    /// A stored patch is on trial from the moment when the program reads it until KeepPatch(). If the program
    /// crashes or is killed before that, its next start refuses the patch, except during a TrialPause.
    static bool IsPatchOnTrial();
    static void KeepPatch();  ///< ends the trial; call it when the SDK works with the patch
    /// Ends the trial without a result, because the player closes the program. The next start begins a new
    /// trial. `isStarting`: the SDK is just starting. If the player closes the program during two starts in a
    /// row, the patch may have made them hang, so the next start refuses it. Closing it during a TrialPause
    /// doesn't count.
    static void AbandonTrial(bool isStarting);
    static bool IsTrialPaused();
    /// Removes the patch from the running configuration, to start the SDK without it. Returns false if there
    /// is no patch.
    static bool SuspendPatch();
    /// Call it if the SDK failed to start with the patch, but has started after SuspendPatch(). The patch
    /// isn't used again. If the patch has never worked, it is also ignored when it is sent again, until the
    /// program is updated.
    static void RefusePatch();
    static void DeleteLastConfigPatch();  ///< doesn't change the running configuration

    /// MD5 digest of the shipped configuration, in hexadecimal, computed when the program was built. The
    /// program sets it before the SDK starts. A stored patch is dropped when the program has another digest.
    static inline std::string ConfigHash;
    static bool IsConfigFileUnchanged();  ///< true if the shipped file has the digest ConfigHash
    [[deprecated("This property is no longer used. Use IsConfigFileUnchanged instead.")]]
    static bool IsHashValid() {
        return IsConfigFileUnchanged();
    }

    /// Returns a patch that undoes `patch`: it has the same keys, with their original values. These come from
    /// the configuration `first` or, if a key is missing there, from `second`. If a key is missing in both,
    /// its value is null. Both pointers may be null.
    static std::shared_ptr<PropertyTree> ThreeWayMerge(const PropertyTree& patch, const PropertyTree* first,
                                                       const PropertyTree* second);

private:
    static void ApplyAlone(const std::string& patchText, bool permanent);
};

/// While such an object exists, the trial of a patch is paused: if the program is killed, the patch isn't
/// refused. For moments at which players kill the program for other reasons, for example because they have to
/// wait for the network.
class TrialPause : public platform::Hold {
public:
    TrialPause();
    ~TrialPause();
};

}  // namespace Veltrane
