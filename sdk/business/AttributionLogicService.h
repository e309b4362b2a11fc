#pragma once

#include "platform/core/TypeOf.h"
#include "sdk/services/IAttributionService.h"

namespace Veltrane::BusinessLogic {

/// Tells the attribution service at the start which versions of some SDK modules this build contains.
class AttributionLogicService : public CoreService {
public:
    static Attribution::IAttributionService::Parameters GetAdditionalData();

    static void Describe(TypeBuilder<AttributionLogicService>& type);

protected:
    void Initialize() override;
    void Deinitialize() override {}
};

}  // namespace Veltrane::BusinessLogic
