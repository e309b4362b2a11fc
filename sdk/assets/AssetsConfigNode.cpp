#include "sdk/assets/AssetsConfigNode.h"

#include <algorithm>

#include "platform/core/Errors.h"
#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"

namespace Veltrane::Assets::Config {

void AssetsServerConfig::Describe(TypeBuilder<AssetsServerConfig>& type) {
    type.Field<&AssetsServerConfig::url>();
}

void AssetsResourceVariant::Describe(TypeBuilder<AssetsResourceVariant>& type) {
    type.Field<&AssetsResourceVariant::identifier>()
        .Field<&AssetsResourceVariant::resourceName>()
        .Field<&AssetsResourceVariant::requiredVersion>()
        .Field<&AssetsResourceVariant::serverRelativePath>()
        .Field<&AssetsResourceVariant::customServerConfig>()
        .Field<&AssetsResourceVariant::streamingAssetsPath>()
        .Field<&AssetsResourceVariant::versionInStreamingAssets>();
}

void AssetsResource::Describe(TypeBuilder<AssetsResource>& type) {
    type.Field<&AssetsResource::identifier>()
        .Field<&AssetsResource::defaultVariant>()
        .Field<&AssetsResource::variants>();
}

void AssetsConfigNode::Describe(TypeBuilder<AssetsConfigNode>& type) {
    type.Field<&AssetsConfigNode::timeout>()
        .Field<&AssetsConfigNode::temporaryResourcesRetention>()
        .Field<&AssetsConfigNode::serverConfig>()
        .Field<&AssetsConfigNode::resources>()
        .FormerlyKnownAs("Veltrane.Assets.Config.AssetsConfig");
}

std::vector<const AssetsResourceVariant*> AssetsResource::GetVariants() const {
    if (!HasVariants()) return {&defaultVariant};
    std::vector<const AssetsResourceVariant*> all;
    for (auto& variant : variants) all.push_back(&variant);
    return all;
}

const AssetsResourceVariant& AssetsResource::GetVariant(std::string_view variantIdentifier) const {
    auto found = std::ranges::find(variants, variantIdentifier, &AssetsResourceVariant::identifier);
    if (found != variants.end()) return *found;
    throw ArgumentError(Format("Variant with identifier \"{0}\" does not exist in \"{1}\" resource.",
                               variantIdentifier, identifier));
}

const AssetsResourceVariant& AssetsResource::GetVariant(
    const std::vector<std::string>& defaultVariants) const {
    if (!HasVariants()) return defaultVariant;
    auto found = std::ranges::find_if(variants, [&](auto& variant) {
        return std::ranges::find(defaultVariants, variant.identifier) != defaultVariants.end();
    });
    if (found != variants.end()) return *found;
    throw ArgumentError(
        Format("Resource with identifier \"{0}\" contains at least one variant. None from default variants "
               "were found. Use GetVariant with variantName instead.",
               identifier));
}

const AssetsResource& AssetsConfigNode::FindResource(std::string_view resourceName) const {
    auto found = std::ranges::find(resources, resourceName, &AssetsResource::identifier);
    if (found != resources.end()) return *found;
    throw ArgumentError(Format("Could not find resource named \"{0}\" in Assets config.", resourceName));
}

void RegisterAssetsConfigNode(TypeRegistry& types) {
    types.Add<AssetsServerConfig>("Veltrane.Assets.Config.AssetsServerConfig");
    types.Add<AssetsResourceVariant>("Veltrane.Assets.Config.AssetsResourceVariant");
    types.Add<AssetsResource>("Veltrane.Assets.Config.AssetsResource");
    types.Add<AssetsConfigNode>("Veltrane.Assets.Config.AssetsConfigNode");
}

}  // namespace Veltrane::Assets::Config
