#include "sdk/crosspromo/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

TypeSource RegisterCrossPromoContracts, RegisterCrossPromoConfigNode, RegisterAdFilter,
    RegisterCrossPromoService;
namespace WaterfallSource {
TypeSource RegisterWaterfallSourceConfigNode, RegisterWaterfallSource;
}

void RegisterCrossPromoTypes(TypeRegistry& types) {
    AddTypes(types, "CrossPromo",
             {RegisterCrossPromoContracts, RegisterCrossPromoConfigNode, RegisterAdFilter,
              WaterfallSource::RegisterWaterfallSourceConfigNode, WaterfallSource::RegisterWaterfallSource,
              RegisterCrossPromoService});
}

}  // namespace Veltrane::CrossPromo
