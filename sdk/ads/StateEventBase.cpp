/*
 * Stores a provider's state and reports changes to the listeners of StateChanged, or changes it
 * silently.
 */
#include "sdk/ads/StateEventBase.h"

#include <stdexcept>

#include "sdk/ads/AdvertisementsConfigNode.h"
#include "sdk/ads/TypeLabel.h"
#include "sdk/log/Log.h"

namespace Veltrane::Advertisements {

void StateEventBase::SetState(AdState newState) {
    if (Configuration::AdvertisementsConfigNode::Current()->debugProviderStateChanges) {
        // Setting the same state again isn't filtered out: only the log text differs, and the
        // listeners are still called.
        if (newState == state) {
            Log::InfoFormat("[Advertisements:{0}]: warning, state was already {1}", ClassNameOf(*this),
                            NameOf(newState));
        } else {
            Log::InfoFormat("[Advertisements:{0}]: {1} -> setting state {2} ", ClassNameOf(*this), "SetState",
                            NameOf(newState));
        }
    }
    // The state is stored before the signal is raised, so a listener that calls State() sees the
    // new value.
    state = newState;
    try {
        StateChanged.Raise(newState);
    } catch (const std::logic_error& error) {
        Log::ErrorFormat("[Advertisements:{0}]: exception captured {1}", ClassNameOf(*this), error.what());
    }
}

void StateEventBase::SetStateWithoutNotify(AdState newState) {
    // Logged before the assignment, while the old state is still known.
    Log::InfoFormat("[Advertisements:{0}] : {1} : {2}: was {3} [silent state change]", ClassNameOf(*this),
                    "SetState", NameOf(newState), NameOf(state));
    state = newState;
}

}  // namespace Veltrane::Advertisements
