#pragma once

#include "platform/core/TypeOf.h"
#include "sdk/services/IAttributionService.h"

namespace Veltrane::BusinessLogic {

/// Tells the attribution once which versions of the vendors' kits are in this build.
class AttributionLogicService : public CoreService {
public:
    static Attribution::IAttributionService::Parameters GetAdditionalData();

    static void Describe(TypeBuilder<AttributionLogicService>& type);

protected:
    void Initialize() override;
    void Deinitialize() override {}
};

}  // namespace Veltrane::BusinessLogic
