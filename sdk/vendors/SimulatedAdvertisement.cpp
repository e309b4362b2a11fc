/*
 * Shows a full-screen advertisement with countdowns and reports clicks, the reward and closing
 * through callbacks. Open puts the component on the page's own object and fills its fields, which
 * must happen before ShowContent and Play, since both read them. Play then calls CountDown once
 * per frame until the longer countdown is over. CountDown sets `mayClose`, and until then Close
 * ignores both the button and the back key.
 */
#include "sdk/vendors/SimulatedAdvertisement.h"

#include <algorithm>
#include <cmath>

#include "platform/canvas/Button.h"
#include "platform/canvas/Image.h"
#include "platform/device/Screen.h"
#include "platform/resources/Resources.h"
#include "platform/videos/VideoPlayer.h"
#include "sdk/localization/Label.h"

namespace Veltrane {

using UI::Label;

namespace {

// Rounds up, so 3.2 seconds are shown as 4, and 0 means that the time is really over.
int WholeSeconds(float left) { return static_cast<int>(std::ceil(left)); }

}  // namespace

const AdvertisedGame& AdvertisedGame::Next() {
    static const AdvertisedGame games[] = {{"Tumblecab", "tumblecab"},   {"Grumblecrane", "grumblecrane"},
                                           {"Gullivant", "gullivant"},   {"Hoselarks", "hoselarks"},
                                           {"Wagglepost", "wagglepost"}, {"Windlewick", "windlewick"}};
    // One counter serves all callers in the program; the seventh call returns the first game
    // again.
    static size_t next = 0;
    return games[next++ % std::size(games)];
}

std::shared_ptr<platform::Picture> AdvertisedGame::LoadPicture(const std::string& kind) const {
    return Resources::Current().LoadPicture("Promo/" + folder + "/" + kind);
}

SimulatedAdvertisement::Content SimulatedAdvertisement::Content::Of(const AdvertisedGame& game) {
    auto isUpright = Screen::Current().CurrentOrientation() == Orientation::Portrait;
    Content content;
    content.name = game.name;
    content.lineKey = "promo/" + game.folder + "_line";
    content.icon = game.LoadPicture("icon");
    content.picture = game.LoadPicture(isUpright ? "portrait" : "landscape");
    return content;
}

// With the default times, a plain advertisement can be closed after 4 seconds and a rewarded one
// after 9.
bool SimulatedAdvertisement::Open(bool isRewarded, Callbacks callbacks) {
    auto content = Content::Of(AdvertisedGame::Next());
    content.isRewarded = isRewarded;
    // The page can't be closed before the reward is earned.
    if (isRewarded) content.secondsToClose = content.secondsToReward;
    return Open(std::move(content), std::move(callbacks));
}

bool SimulatedAdvertisement::Open(Content content, Callbacks callbacks) {
    auto page = UI::CoverPage::Open("UI/Ads/FullScreen");
    if (!page) return false;
    auto shown = page->Owner().Add<SimulatedAdvertisement>();
    shown->page = page;
    shown->callbacks = std::move(callbacks);
    shown->content = std::move(content);
    shown->ShowContent();
    for (auto path : {"Media", "Game/Play"})
        page->At<Button>(path).Clicked.Add([shown] { shown->callbacks.clicked(); });
    page->At<Button>("Close/Key").Clicked.Add(shown, &SimulatedAdvertisement::Close);
    page->BackPressed.Add(shown, &SimulatedAdvertisement::Close);
    shown->StartRoutine(Play(*shown));
    return true;
}

void SimulatedAdvertisement::ShowContent() {
    auto picture = content.picture;
    if (!content.video.empty()) {
        auto player = Owner().Add<VideoPlayer>();
        player->isLooping = true;
        // If the video can't be played, the still picture stays in use.
        if (player->Play(content.video)) picture = player->target;
    }
    page->At<Image>("Media").SetPicture(picture);
    page->At<Image>("Game/Icon/Picture").SetPicture(content.icon);
    page->At<Label>("Game/Name").SetTextDirectly(content.name);
    if (content.lineKey.empty()) {
        page->At<Label>("Game/Text").SetTextDirectly(content.line);
    } else {
        page->At<Label>("Game/Text").SetText(content.lineKey);
    }
    page->Content().FindChild("Reward")->SetActive(content.isRewarded);
}

Routine SimulatedAdvertisement::Play(SimulatedAdvertisement& shown) {
    auto& content = shown.content;
    // The routine must outlast both countdowns. If closing is possible after 4 seconds and the
    // reward is due after 9, it runs for 9.
    auto end = content.isRewarded ? std::max(content.secondsToReward, content.secondsToClose)
                                  : content.secondsToClose;
    for (float seconds = 0; seconds < end;) {
        shown.CountDown(seconds);
        co_yield NextFrame();
        seconds += Clock::Current().UnscaledDelta();
    }
    // The loop ends without a call for the last moment. This one brings the longer countdown to
    // exactly 0, which shows the close button or grants the reward if that is still to come. If
    // `end` is 0, it is the only call.
    shown.CountDown(end);
}

/// Updates the countdowns on the page. `seconds` is the time since the page opened. The close button appears
/// when its countdown has ended. When the reward's has ended, the player earns it.
void SimulatedAdvertisement::CountDown(float seconds) {
    auto left = content.secondsToClose - seconds;
    if (left > 0) {
        // The ring shows the share that is left: 3 of 4 seconds give 0.75.
        page->At<Image>("Close/Count/Ring").SetFillAmount(left / content.secondsToClose);
        if (std::exchange(shownSeconds, WholeSeconds(left)) != shownSeconds)
            page->At<Label>("Close/Count/Seconds").SetTextDirectly(std::to_string(shownSeconds));
    } else if (!std::exchange(mayClose, true)) {
        // Runs once, because later calls find `mayClose` already set.
        page->Content().FindChild("Close/Count")->SetActive(false);
        page->Content().FindChild("Close/Key")->SetActive(true);
    }
    if (!content.isRewarded) return;
    auto toReward = WholeSeconds(std::max(content.secondsToReward - seconds, 0.0f));
    // Goes on only when the whole number changes. `shownReward` starts at -1, so the first call
    // writes the words; once it is 0 it stays 0, so the reward is reported a single time.
    if (std::exchange(shownReward, toReward) == toReward) return;
    if (toReward > 0) {
        page->At<Label>("Reward/Words").SetParameters({std::to_string(toReward)});
    } else {
        page->Content().FindChild("Reward")->SetActive(false);
        callbacks.earned();
    }
}

void SimulatedAdvertisement::Close() {
    if (!mayClose) return;
    // Copied first, because closing the page can destroy this component together with its
    // callbacks.
    auto closed = callbacks.closed;
    page->Close();
    closed();
}

}  // namespace Veltrane
