/*
 * Builds selector objects from runtime types and registers three interfaces with the type
 * registry. CreateSelector() tries the configured type first and the fallback second, with the
 * same checks for both.
 */
#include "sdk/ads/AdUnitControllerBase.h"

#include "platform/core/TypeRegistry.h"

namespace Veltrane::Advertisements {

std::shared_ptr<void> CreateSelector(const Type& resultType, const Type& selectorInterface) {
    using Configuration::AdvertisementsConfigNode;
    auto create = [&](const Type* type) -> std::shared_ptr<void> {
        if (!type || !type->IsAssignableTo(selectorInterface)) return nullptr;
        auto object = type->Create();
        // Shares ownership of the whole object but points at its selectorInterface part. With
        // object.get() instead, the caller's static cast to ISelector<T> could land on the wrong
        // base.
        return {object, type->Cast(object.get(), selectorInterface)};
    };
    auto wanted = AdvertisementsConfigNode::Current()->GetSelectorTypeForAdUnit(resultType);
    if (auto selector = create(wanted)) return selector;
    Log::InfoFormat("[{0}:{1}] Failed creating selector instance of '{2}', using '{3}' as fallback.",
                    "AdvertisementsService", "GetSelector", wanted ? wanted->FullName() : "",
                    "FirstReadySelector");
    // If the fallback type isn't found, create() receives null and returns null.
    return create(FindGenericType(AdvertisementsConfigNode::DefaultFallbackSelector, resultType));
}

void RegisterAdControllers(TypeRegistry& types) {
    types.AddInterface<IAdUnitControllerBase, IAdState>("Veltrane.Advertisements.IAdUnitControllerBase");
    types.AddInterface<ICrossPromoProvider>("Veltrane.Advertisements.ICrossPromoProvider");
    types.AddInterface<IDummyProvider>("Veltrane.Advertisements.IDummyProvider");
}

}  // namespace Veltrane::Advertisements
