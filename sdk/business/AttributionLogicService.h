#pragma once

#include "platform/core/TypeOf.h"
#include "sdk/services/IAttributionService.h"

namespace Veltrane::BusinessLogic {

/// At the start, passes the versions of the vendors' kits in this build to the attribution service.
class AttributionLogicService : public CoreService {
public:
    static Attribution::IAttributionService::Parameters GetAdditionalData();

    static void Describe(TypeBuilder<AttributionLogicService>& type);

protected:
    void Initialize() override;
    void Deinitialize() override {}
};

}  // namespace Veltrane::BusinessLogic
