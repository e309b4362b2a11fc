#pragma once

#include "platform/core/TypeRegistry.h"
#include "sdk/ads/AdUnitAccess.h"
#include "sdk/ads/AdUnitController.h"
#include "sdk/ads/selectors/CrossPromoSelectors.h"
#include "sdk/ads/selectors/FirstReadySelector.h"
#include "sdk/ads/selectors/RazirSelector.h"

namespace Veltrane::Advertisements {

/// Registers the classes that every ad unit needs, for example its selectors. They are templates,
/// instantiated here for T, the unit's result interface. Register the unit's own controller and providers
/// afterwards.
template <class T>
void RegisterAdUnit(TypeRegistry& types) {
    std::vector<const Type*> unit{&TypeOf<T>()};
    types.AddGeneric<IAdUnitProvider<T>, IAdState>("Veltrane.Advertisements.IAdUnitProvider", unit);
    types.AddGeneric<AdUnitController<T>, IAdUnitControllerBase>("Veltrane.Advertisements.AdUnitController",
                                                                 unit);
    types.AddGeneric<AdUnitAccessOf<T>, AdUnitAccess>("Veltrane.Advertisements.AdUnitAccessOf", unit);
    types.AddGeneric<ISelector<T>>("Veltrane.Advertisements.ISelector", unit);
    using namespace Selectors;
    const std::string folder = "Veltrane.Advertisements.Selectors.";
    types.AddGeneric<FirstReadySelector<T>, ISelector<T>>(folder + "FirstReadySelector", unit);
    types.AddGeneric<CrossPromoFirstSelector<T>, ISelector<T>>(folder + "CrossPromoFirstSelector", unit);
    types.AddGeneric<CrossPromoLastSelector<T>, ISelector<T>>(folder + "CrossPromoLastSelector", unit);
    types.AddGeneric<RazirSelector<T>, ISelector<T>>(folder + "RazirSelector", unit);
}

}  // namespace Veltrane::Advertisements
