#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"

namespace Veltrane::Assets::Config {

struct AssetsServerConfig {
    static void Describe(TypeBuilder<AssetsServerConfig>& type);
    std::string url;  ///< in front of every relative path
};

struct AssetsResourceVariant {
    static void Describe(TypeBuilder<AssetsResourceVariant>& type);

    std::string identifier;
    std::string resourceName;      ///< of a bundle that may be loaded already
    uint32_t requiredVersion = 1;  ///< what a shipped or cached copy must reach
    std::string serverRelativePath;
    std::shared_ptr<AssetsServerConfig> customServerConfig;
    std::string streamingAssetsPath;  ///< of a copy that ships with the program
    uint32_t versionInStreamingAssets = 1;

    bool IsShipped() const {
        return !streamingAssetsPath.empty() && requiredVersion <= versionInStreamingAssets;
    }
};

struct AssetsResource {
    static void Describe(TypeBuilder<AssetsResource>& type);

    std::string identifier;
    AssetsResourceVariant defaultVariant;  ///< while there are no others
    std::vector<AssetsResourceVariant> variants;

    bool HasVariants() const { return !variants.empty(); }
    std::vector<const AssetsResourceVariant*> GetVariants() const;
    // Throw ArgumentError when there is none
    const AssetsResourceVariant& GetVariant(std::string_view variantIdentifier) const;
    const AssetsResourceVariant& GetVariant(const std::vector<std::string>& defaultVariants) const;
};

class AssetsConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "CoreAssets";
    static void Describe(TypeBuilder<AssetsConfigNode>& type);
    std::string_view Key() const override { return ConfigKey; }

    int32_t timeout = 60'000;                 ///< ms without progress that end a download
    int32_t temporaryResourcesRetention = 7;  ///< days without use that a temporary file stays
    std::shared_ptr<AssetsServerConfig> serverConfig;
    std::vector<AssetsResource> resources;

    const AssetsResource& FindResource(std::string_view resourceName) const;  ///< throws ArgumentError
};

}  // namespace Veltrane::Assets::Config
