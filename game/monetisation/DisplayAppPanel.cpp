#include "game/monetisation/DisplayAppPanel.h"

#include "game/base/Pick.h"
#include "game/monetisation/DisplayAppController.h"
#include "platform/canvas/Button.h"
#include "platform/canvas/Image.h"
#include "platform/resources/Resources.h"
#include "platform/videos/VideoPlayer.h"
#include "sdk/localization/Label.h"

namespace Game {

using Veltrane::UI::CoverPage;
using Veltrane::UI::Label;

void DisplayAppPanel::Describe(TypeBuilder<DisplayAppPanel>& type) {
    type.Field<&DisplayAppPanel::customCrossPromo>()
        .Field<&DisplayAppPanel::interstitialTimeToClose>()
        .Field<&DisplayAppPanel::videoTimeToClose>()
        .Field<&DisplayAppPanel::progressAsLoading>()
        .Field<&DisplayAppPanel::canUseInterstitialAsVideo>();
}

void DisplayAppPanel::OnCreate() {
    instance = this;
    if (!customCrossPromo.empty())
        DisplayAppCrossPromoConfig::Instance().AddAdditionalCrossPromoInfos(customCrossPromo);
}

void DisplayAppPanel::OnDestroy() {
    if (page) page->Close();
}

DisplayAppPanel* DisplayAppPanel::Ready() {
    auto panel = instance->Get();
    return panel && DisplayAppController::IsCrossPromoNoFillEnabled() ? panel : nullptr;
}

bool DisplayAppPanel::CanShowAnyInterstitial() {
    return Ready() && !DisplayAppCrossPromoConfig::Instance().AllAvailableInterstitialInfos().empty();
}

bool DisplayAppPanel::CanShowAnyVideoReward() {
    auto panel = Ready();
    if (!panel) return false;
    auto& config = DisplayAppCrossPromoConfig::Instance();
    return !config.AllAvailableRewardVideoInfos().empty() ||
           (panel->canUseInterstitialAsVideo && !config.AllAvailableInterstitialInfos().empty());
}

bool DisplayAppPanel::CanBeClosed() {
    auto panel = instance->Get();
    return panel && panel->page && panel->canUseCloseButton;
}

bool DisplayAppPanel::TryShowInterstitial(Callback onClick, Callback onClose) {
    auto panel = Ready();
    return panel &&
           panel->ShowPicture(std::move(onClick), std::move(onClose), panel->interstitialTimeToClose);
}

bool DisplayAppPanel::TryShowRewardVideo(Callback onClick, Callback onClose) {
    auto panel = Ready();
    if (!panel) return false;
    if (!DisplayAppCrossPromoConfig::Instance().AllAvailableRewardVideoInfos().empty())
        return panel->ShowVideo(std::move(onClick), std::move(onClose));
    return panel->canUseInterstitialAsVideo &&
           panel->ShowPicture(std::move(onClick), std::move(onClose), panel->videoTimeToClose);
}

bool DisplayAppPanel::ShowPicture(Callback onClick, Callback onClose, int32_t seconds) {
    auto& infos = DisplayAppCrossPromoConfig::Instance().AllAvailableInterstitialInfos();
    if (page || infos.empty()) return false;
    auto& info = *Pick(infos);
    if (!info.IsInterstitialAvailable() || !Open(info, std::move(onClick), std::move(onClose))) return false;
    auto path = info.interstitialInfos.GetRandom();
    auto picture = path.empty() ? nullptr : Resources::Current().LoadPicture(path);
    page->At<Image>("Media").SetPicture(picture);
    if (!picture && !ShowEndCard()) {
        std::exchange(page, nullptr)->Close();
        return false;
    }
    StartRoutine(CloseTimerCor(*this, seconds));
    return true;
}

bool DisplayAppPanel::ShowVideo(Callback onClick, Callback onClose) {
    auto& info = *Pick(DisplayAppCrossPromoConfig::Instance().AllAvailableRewardVideoInfos());
    if (page || !info.IsRewardVideoAvailable() || !Open(info, std::move(onClick), std::move(onClose)))
        return false;
    if (!ShowClip(info.rewardVideoInfos.GetRandom(), false)) {
        std::exchange(page, nullptr)->Close();
        return false;
    }
    StartRoutine(CloseTimerCor(*this, videoTimeToClose));
    return true;
}

bool DisplayAppPanel::Open(Info& info, Callback onClick, Callback onClose) {
    page = CoverPage::Open("UI/Ads/FullScreen");
    if (!page) return false;
    current = &info;
    clicked = std::move(onClick);
    closed = std::move(onClose);
    isEndCardShowing = false;
    FillIn();
    for (auto path : {"Media", "Game/Play"})
        page->At<Button>(path).Clicked.Add([this] { clicked(*current); });
    page->At<Button>("Close/Key").Clicked.Add(this, &DisplayAppPanel::ButtonClose);
    page->BackPressed.Add(this, &DisplayAppPanel::ButtonClose);
    page->Owner().Add<VideoPlayer>()->Ended.Add([this] { ShowEndCard(); });
    return true;
}

/// Shows the icon and name of the game. There is no description: its text is hidden, and the name centred.
void DisplayAppPanel::FillIn() {
    page->At<Image>("Game/Icon/Picture").SetPicture(Resources::Current().LoadPicture(current->AppIcon));
    page->At<Label>("Game/Name").SetTextDirectly(current->AppName);
    auto& place = page->At<Rectangle>("Game/Name");
    place.SetAnchoredPosition({place.AnchoredPosition().x, 0});
    page->Content().FindChild("Game/Text")->SetActive(false);
    page->Content().FindChild("Reward")->SetActive(false);
}

bool DisplayAppPanel::ShowClip(const std::string& path, bool isLooping) {
    auto file = path.empty() ? std::nullopt : Resources::Current().LoadBytes(path);
    auto video = file ? Video::Open(*file) : nullptr;
    if (!video) return false;
    auto player = page->Find<VideoPlayer>();
    player->target = std::make_shared<Picture>(video->Width(), video->Height());
    player->isLooping = isLooping;
    if (!player->Play(std::move(video))) return false;
    page->At<Image>("Media").SetPicture(player->target);
    return true;
}

/// Called when the video ends, when there is no picture, and when the advertisement can be closed. Returns
/// false if the game has no end card, or if it is already shown.
bool DisplayAppPanel::ShowEndCard() {
    if (isEndCardShowing) return false;
    isEndCardShowing = ShowClip(current->endCard, true);
    return isEndCardShowing;
}

Routine DisplayAppPanel::CloseTimerCor(DisplayAppPanel& panel, int32_t timeToClose) {
    constexpr int32_t LongestWithoutRing = 2;
    auto& page = *panel.page;
    auto& ring = page.At<Image>("Close/Count/Ring");
    panel.canUseCloseButton = false;
    ring.Owner().SetActive(timeToClose > LongestWithoutRing);
    for (auto left = timeToClose; left > 0; --left) {
        auto share = static_cast<float>(left) / static_cast<float>(timeToClose);
        ring.SetFillAmount(panel.progressAsLoading ? 1 - share : share);
        page.At<Label>("Close/Count/Seconds").SetTextDirectly(std::to_string(left));
        co_yield RealSeconds(1);
    }
    panel.ShowEndCard();
    page.Content().FindChild("Close/Count")->SetActive(false);
    page.Content().FindChild("Close/Key")->SetActive(true);
    panel.canUseCloseButton = true;
}

void DisplayAppPanel::ButtonClose() {
    if (!page || !canUseCloseButton) return;
    std::exchange(page, nullptr)->Close();
    auto tell = std::exchange(closed, nullptr);
    tell(*current);
}

void RegisterDisplayAppPanel(TypeRegistry& types) {
    AddComponent<DisplayAppPanel>(types, "Game.DisplayAppPanel");
}

}  // namespace Game
