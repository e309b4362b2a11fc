#include "app/vendors/Vendors.h"

#include "app/vendors/SimulatedBillboards.h"
#include "app/vendors/SimulatedKits.h"
#include "app/vendors/SimulatedMediation.h"
#include "app/vendors/SimulatedPlugins.h"
#include "platform/vendors/RecordingAttribution.h"
#include "platform/vendors/RecordingMediation.h"
#include "platform/vendors/RecordingSocialNetwork.h"

using namespace platform;

Vendors::Vendors()
    : android(std::make_unique<QuietPlugins>()),
      mediation(std::make_unique<RecordingMediation>()),
      attribution(std::make_unique<RecordingAttribution>()),
      socialNetwork(std::make_unique<RecordingSocialNetwork>()) {}

Vendors::Vendors(Mood mood)
    : android(std::make_unique<SimulatedPlugins>(mood)),
      mediation(std::make_unique<SimulatedMediation>(mood)),
      attribution(std::make_unique<SimulatedAttribution>(mood)),
      socialNetwork(std::make_unique<SimulatedSocialNetwork>(mood)),
      billboards(std::make_unique<SimulatedBillboards>(mood)) {}
