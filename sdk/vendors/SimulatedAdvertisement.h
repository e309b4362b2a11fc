#pragma once

#include <functional>
#include <string>

#include "platform/pictures/Picture.h"
#include "sdk/log/Namespaces.h"
#include "sdk/ui/CoverPage.h"

namespace Veltrane {

/// One of the invented games that the simulated vendors advertise.
struct AdvertisedGame {
    std::string name, folder;  ///< its pictures are the resources "Promo/<folder>/…"
    static const AdvertisedGame& Next();
    /// `kind` is "icon", "banner", "portrait" or "landscape".
    std::shared_ptr<Picture> LoadPicture(const std::string& kind) const;
};

/// An advertisement that covers the whole screen. The player can close it after some seconds. A rewarded
/// advertisement reports the reward when its time is over.
class SimulatedAdvertisement : public Component {
public:
    struct Content {
        /// The content for this game, with a picture that fits the screen.
        static Content Of(const AdvertisedGame& game);

        std::string name;
        std::string lineKey, line;  ///< translation key, or a literal text if there is no key
        std::shared_ptr<Picture> icon, picture;
        std::string video;  ///< file path; if set, shown instead of `picture`
        float secondsToClose = 4, secondsToReward = 9;
        bool isRewarded = false;
    };
    /// `earned` is only used for rewarded advertisements.
    struct Callbacks {
        std::function<void()> clicked, earned, closed;
    };
    /// Returns false if the advertisement can't be shown.
    static bool Open(Content content, Callbacks callbacks);
    /// Opens an advertisement for AdvertisedGame::Next().
    static bool Open(bool isRewarded, Callbacks callbacks);

private:
    static Routine Play(SimulatedAdvertisement& shown);
    void ShowContent();
    void CountDown(float seconds);
    void Close();

    UI::CoverPage* page = nullptr;
    Callbacks callbacks;
    Content content;
    bool mayClose = false;
    int shownSeconds = -1, shownReward = -1;
};

}  // namespace Veltrane
