#pragma once

#include <functional>
#include <string>

#include "app/CoverPage.h"
#include "platform/pictures/Picture.h"

/// One of the games that the simulated partner advertises.
struct AdvertisedGame {
    std::string name, folder;  ///< its pictures lie in "Promo/" + folder
    static const AdvertisedGame& Next();
    std::shared_ptr<platform::Picture> LoadPicture(const std::string& kind) const;
};

/// A plain advertisement over the whole screen. It can be closed after some seconds, and one that pays does
/// so when it has been seen to its end.
class SimulatedAdvertisement : public platform::Component {
public:
    struct Told {
        std::function<void()> clicked, earned, closed;
    };
    /// False when it can't be shown.
    static bool Open(bool isRewarded, Told told);

private:
    static platform::Routine Play(SimulatedAdvertisement& shown);
    void ShowGame(const AdvertisedGame& game);
    void CountDown(float seconds);
    void Close();

    CoverPage* page = nullptr;
    Told told;
    bool isRewarded = false;
    bool mayClose = false;
    int shownSeconds = -1, shownReward = -1;
};
