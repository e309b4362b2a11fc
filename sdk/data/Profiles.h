/*
 * Holds the list of profiles and finds one by its key or its unique identifier. Initialize has to
 * run first: until then the list is empty and lookups yield null. Afterwards it has at least one
 * entry.
 */
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "sdk/data/DataConfigNode.h"

namespace Veltrane::Data {

using IProfile = Configuration::ProfileDefinition;

struct ProfileState {
    std::string Key;
    bool IsEmpty;  ///< no data is stored for the profile
};

/// The configured profiles, each with its own save data. If none is configured, there is one default profile.
class Profiles {
public:
    static constexpr std::string_view FirstProfileUniqueId = "";

    // Replaces the whole list, so pointers that GetProfile returned earlier are no longer valid.
    void Initialize(std::vector<IProfile> configuredProfiles) {
        profiles = std::move(configuredProfiles);
        if (profiles.empty()) profiles = {{"DefaultProfile", std::string(FirstProfileUniqueId)}};
    }

    const std::vector<IProfile>& GetProfiles() const { return profiles; }
    std::vector<std::string> GetProfilesKeys() const {
        std::vector<std::string> keys;
        for (auto& profile : profiles) keys.push_back(profile.key);
        return keys;
    }
    const IProfile* GetProfile(std::string_view key) const { return Find(&IProfile::key, key); }
    const IProfile* GetProfileByIdentifier(std::string_view uniqueIdentifier) const {
        return Find(&IProfile::uniqueIdentifier, uniqueIdentifier);
    }
    bool ProfileExists(std::string_view key) const { return GetProfile(key) != nullptr; }
    bool ProfileExistsByIdentifier(std::string_view uniqueIdentifier) const {
        return GetProfileByIdentifier(uniqueIdentifier) != nullptr;
    }

private:
    // Compares the field that the member pointer selects, in list order, so the first of several
    // equal entries wins. The result points into the list; it is null if nothing matches.
    const IProfile* Find(std::string IProfile::* member, std::string_view value) const {
        for (auto& profile : profiles) {
            if (profile.*member == value) return &profile;
        }
        return nullptr;
    }

    std::vector<IProfile> profiles;
};

}  // namespace Veltrane::Data
