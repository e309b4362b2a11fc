#pragma once

#include <functional>
#include <string>

#include "platform/pictures/Picture.h"
#include "sdk/log/Namespaces.h"
#include "sdk/ui/CoverPage.h"

namespace Veltrane {

/// One of the games that the simulated partner advertises.
struct AdvertisedGame {
    std::string name, folder;  ///< its pictures lie in "Promo/" + folder
    static const AdvertisedGame& Next();
    std::shared_ptr<Picture> LoadPicture(const std::string& kind) const;
};

/// A plain advertisement over the whole screen. It can be closed after some seconds, and one that pays does
/// so when it has been seen to its end.
class SimulatedAdvertisement : public Component {
public:
    struct Content {
        static Content Of(const AdvertisedGame& game);  ///< as fits the screen

        std::string name;
        std::string lineKey, line;  ///< a text of ours by its key, or as it stands
        std::shared_ptr<Picture> icon, picture;
        std::string video;  ///< a file, in place of the picture
        float secondsToClose = 4, secondsToReward = 9;
        bool isRewarded = false;
    };
    struct Told {
        std::function<void()> clicked, earned, closed;
    };
    /// False when it can't be shown.
    static bool Open(Content content, Told told);
    static bool Open(bool isRewarded, Told told);  ///< for the partner's next game

private:
    static Routine Play(SimulatedAdvertisement& shown);
    void ShowContent();
    void CountDown(float seconds);
    void Close();

    UI::CoverPage* page = nullptr;
    Told told;
    Content content;
    bool mayClose = false;
    int shownSeconds = -1, shownReward = -1;
};

}  // namespace Veltrane
