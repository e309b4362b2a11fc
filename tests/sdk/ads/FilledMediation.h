#pragma once

#include "platform/vendors/RecordingMediation.h"

namespace platform {

/// A fake mediation SDK that has an advertisement for each format.
class FilledMediation : public RecordingMediation {
public:
    Ad ad{"network", "format", "instance", "shop", 0.02};

    /// Reports that it has started and has advertisements ready.
    void Fill() {
        Initialized.Raise();
        isRewardedAvailable = isInterstitialReady = true;
        rewarded.Available.Raise(ad);
        interstitial.Ready.Raise(ad);
    }
};

}  // namespace platform
