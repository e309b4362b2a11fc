#include "sdk/vendors/Vendors.h"

#include "platform/vendors/RecordingAttribution.h"
#include "platform/vendors/RecordingMediation.h"
#include "platform/vendors/RecordingSocialNetwork.h"
#include "sdk/vendors/SimulatedBillboards.h"
#include "sdk/vendors/SimulatedKits.h"
#include "sdk/vendors/SimulatedMediation.h"
#include "sdk/vendors/SimulatedPlugins.h"

namespace Veltrane {

Vendors::Vendors()
    : android(std::make_unique<QuietPlugins>()),
      mediation(std::make_unique<RecordingMediation>()),
      attribution(std::make_unique<RecordingAttribution>()),
      socialNetwork(std::make_unique<RecordingSocialNetwork>()) {}

Vendors::Vendors(VendorBehaviour behaviour)
    : android(std::make_unique<SimulatedPlugins>(behaviour)),
      mediation(std::make_unique<SimulatedMediation>(behaviour)),
      attribution(std::make_unique<SimulatedAttribution>(behaviour)),
      socialNetwork(std::make_unique<SimulatedSocialNetwork>(behaviour)),
      billboards(std::make_unique<SimulatedBillboards>(behaviour)) {}

}  // namespace Veltrane
