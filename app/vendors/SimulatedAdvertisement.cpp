#include "app/vendors/SimulatedAdvertisement.h"

#include <cmath>

#include "platform/canvas/Button.h"
#include "platform/canvas/Image.h"
#include "platform/device/Screen.h"
#include "platform/resources/Resources.h"
#include "sdk/localization/Label.h"

using namespace platform;
using Veltrane::UI::Label;

namespace {

constexpr float SecondsToClose = 4, SecondsToReward = 9;

int WholeSeconds(float left) { return static_cast<int>(std::ceil(left)); }

}  // namespace

const AdvertisedGame& AdvertisedGame::Next() {
    static const AdvertisedGame games[] = {{"Tumblecab", "tumblecab"},   {"Grumblecrane", "grumblecrane"},
                                           {"Gullivant", "gullivant"},   {"Hoselarks", "hoselarks"},
                                           {"Wagglepost", "wagglepost"}, {"Windlewick", "windlewick"}};
    static size_t next = 0;
    return games[next++ % std::size(games)];
}

std::shared_ptr<platform::Picture> AdvertisedGame::LoadPicture(const std::string& kind) const {
    return Resources::Current().LoadPicture("Promo/" + folder + "/" + kind);
}

bool SimulatedAdvertisement::Open(bool isRewarded, Told told) {
    auto page = CoverPage::Open("UI/Ads/FullScreen");
    if (!page) return false;
    auto shown = page->Owner().Add<SimulatedAdvertisement>();
    shown->page = page;
    shown->told = std::move(told);
    shown->isRewarded = isRewarded;
    shown->ShowGame(AdvertisedGame::Next());
    page->Content().FindChild("Reward")->SetActive(isRewarded);
    for (auto path : {"Media", "Game/Play"})
        page->At<Button>(path).Clicked.Add([shown] { shown->told.clicked(); });
    page->At<Button>("Close/Key").Clicked.Add(shown, &SimulatedAdvertisement::Close);
    page->BackPressed.Add(shown, &SimulatedAdvertisement::Close);
    shown->StartRoutine(Play(*shown));
    return true;
}

void SimulatedAdvertisement::ShowGame(const AdvertisedGame& game) {
    auto& screen = Screen::Current();
    auto isUpright = screen.Height() > screen.Width();
    page->At<Image>("Media").SetPicture(game.LoadPicture(isUpright ? "portrait" : "landscape"));
    page->At<Image>("Game/Icon/Picture").SetPicture(game.LoadPicture("icon"));
    page->At<Label>("Game/Name").SetTextDirectly(game.name);
    page->At<Label>("Game/Text").SetText("promo/" + game.folder + "_line");
}

Routine SimulatedAdvertisement::Play(SimulatedAdvertisement& shown) {
    auto end = shown.isRewarded ? SecondsToReward : SecondsToClose;
    for (float seconds = 0; seconds < end;) {
        shown.CountDown(seconds);
        co_yield NextFrame();
        seconds += Clock::Current().UnscaledDelta();
    }
    shown.CountDown(end);
    if (shown.isRewarded) shown.told.earned();
}

/// The ring around the seconds makes way for the key, and the reward's line goes when it is earned.
void SimulatedAdvertisement::CountDown(float seconds) {
    auto left = SecondsToClose - seconds;
    if (left > 0) {
        page->At<Image>("Close/Count/Ring").SetFillAmount(left / SecondsToClose);
        if (std::exchange(shownSeconds, WholeSeconds(left)) != shownSeconds)
            page->At<Label>("Close/Count/Seconds").SetTextDirectly(std::to_string(shownSeconds));
    } else if (!std::exchange(mayClose, true)) {
        page->Content().FindChild("Close/Count")->SetActive(false);
        page->Content().FindChild("Close/Key")->SetActive(true);
    }
    if (!isRewarded) return;
    auto toReward = WholeSeconds(SecondsToReward - seconds);
    if (std::exchange(shownReward, toReward) == toReward) return;
    if (toReward > 0) {
        page->At<Label>("Reward/Words").SetParameters({std::to_string(toReward)});
    } else {
        page->Content().FindChild("Reward")->SetActive(false);
    }
}

void SimulatedAdvertisement::Close() {
    if (!mayClose) return;
    auto closed = told.closed;
    page->Close();
    closed();
}
