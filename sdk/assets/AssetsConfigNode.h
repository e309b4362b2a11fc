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
    std::string url;  ///< address of the server; precedes each serverRelativePath
};

struct AssetsResourceVariant {
    static void Describe(TypeBuilder<AssetsResourceVariant>& type);

    std::string identifier;
    /// Only for bundles: the name by which LoadBundle() recognises that the bundle is already in memory.
    std::string resourceName;
    uint32_t requiredVersion = 1;  ///< shipped or cached copies with a lower version aren't used
    std::string serverRelativePath;
    /// The variant's own server. If it is null or has no URL, AssetsConfigNode::serverConfig is used.
    std::shared_ptr<AssetsServerConfig> customServerConfig;
    std::string streamingAssetsPath;  ///< path of the copy that ships with the program; may be empty
    uint32_t versionInStreamingAssets = 1;

    bool IsShipped() const {
        return !streamingAssetsPath.empty() && requiredVersion <= versionInStreamingAssets;
    }
};

struct AssetsResource {
    static void Describe(TypeBuilder<AssetsResource>& type);

    std::string identifier;
    AssetsResourceVariant defaultVariant;  ///< used if `variants` is empty
    std::vector<AssetsResourceVariant> variants;

    bool HasVariants() const { return !variants.empty(); }
    std::vector<const AssetsResourceVariant*> GetVariants() const;
    // The second function returns the first variant whose identifier is in `defaultVariants`, or
    // defaultVariant if `variants` is empty. Both functions throw ArgumentError if they find no variant.
    const AssetsResourceVariant& GetVariant(std::string_view variantIdentifier) const;
    const AssetsResourceVariant& GetVariant(const std::vector<std::string>& defaultVariants) const;
};

class AssetsConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "CoreAssets";
    static void Describe(TypeBuilder<AssetsConfigNode>& type);
    std::string_view Key() const override { return ConfigKey; }

    int32_t timeout = 60'000;                 ///< ms without progress that end a download
    int32_t temporaryResourcesRetention = 7;  ///< days after which an unused temporary file is deleted
    std::shared_ptr<AssetsServerConfig> serverConfig;
    std::vector<AssetsResource> resources;

    /// Throws ArgumentError if no resource has this name.
    const AssetsResource& FindResource(std::string_view resourceName) const;
};

}  // namespace Veltrane::Assets::Config
