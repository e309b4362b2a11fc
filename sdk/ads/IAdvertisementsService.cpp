/*
 * Registers the interface of the advertisement service as an ICoreService and gives it the
 * attribute ServiceIdentifyingTypeAttribute; the implementing class is registered separately.
 */
#include "sdk/ads/IAdvertisementsService.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/core/ServiceAttributes.h"

namespace Veltrane::Advertisements {

void IAdvertisementsService::Describe(TypeBuilder<IAdvertisementsService>& type) {
    type.With(ServiceIdentifyingTypeAttribute{});
}

void RegisterIAdvertisementsService(TypeRegistry& types) {
    types.AddInterface<IAdvertisementsService, ICoreService>(
        "Veltrane.Advertisements.IAdvertisementsService");
}

}  // namespace Veltrane::Advertisements
