#pragma once

#include "platform/vendors/RecordingMediation.h"

namespace platform {

/// A kit in the test's hands, with an advertisement for each place.
class FilledMediation : public RecordingMediation {
public:
    Ad ad{"network", "format", "instance", "shop", 0.02};

    /// Has started, with something to show.
    void Fill() {
        Initialized.Raise();
        isRewardedAvailable = isInterstitialReady = true;
        rewarded.Available.Raise(ad);
        interstitial.Ready.Raise(ad);
    }
};

}  // namespace platform
