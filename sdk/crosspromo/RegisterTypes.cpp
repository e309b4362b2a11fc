#include "sdk/crosspromo/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

TypeSource RegisterCrossPromoContracts, RegisterCrossPromoConfigNode, RegisterAdFilter,
    RegisterCrossPromoService;
TypeSource RegisterClickTargets, RegisterImpressionTargets, RegisterFullscreenPages, RegisterBanner,
    RegisterMoreGames, RegisterEmbeddedSquare, RegisterNativeAdVideoPlayer, RegisterInteractiveIcon,
    RegisterIconSlots, RegisterIconOverlay, RegisterMoreGamesMock;
namespace AdvertisementsProvider {
TypeSource RegisterMoreGamesUnit;
}
namespace WaterfallSource {
TypeSource RegisterWaterfallSourceConfigNode, RegisterWaterfallSource;
}

}  // namespace Veltrane::CrossPromo

namespace Veltrane::Advertisements::CrossPromoProvider {
TypeSource RegisterCrossPromoProviders, RegisterCrossPromoTester;
}

namespace Veltrane::CrossPromo {

void RegisterCrossPromoTypes(TypeRegistry& types) {
    AddTypes(types, "CrossPromo",
             {RegisterCrossPromoContracts,
              RegisterCrossPromoConfigNode,
              RegisterAdFilter,
              WaterfallSource::RegisterWaterfallSourceConfigNode,
              WaterfallSource::RegisterWaterfallSource,
              RegisterCrossPromoService,
              RegisterClickTargets,
              RegisterImpressionTargets,
              RegisterFullscreenPages,
              RegisterBanner,
              RegisterMoreGames,
              RegisterEmbeddedSquare,
              RegisterNativeAdVideoPlayer,
              RegisterInteractiveIcon,
              RegisterIconSlots,
              RegisterIconOverlay,
              RegisterMoreGamesMock,
              AdvertisementsProvider::RegisterMoreGamesUnit,
              Advertisements::CrossPromoProvider::RegisterCrossPromoProviders,
              Advertisements::CrossPromoProvider::RegisterCrossPromoTester});
}

}  // namespace Veltrane::CrossPromo
