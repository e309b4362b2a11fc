#include "game/shell/windows/RewardPage.h"

#include "game/base/Deeds.h"
#include "game/base/FindWindow.h"
#include "game/base/Later.h"
#include "game/base/LocalizeString.h"
#include "game/base/PlaySound.h"
#include "game/base/RemoteValue.h"
#include "game/base/Rounding.h"
#include "game/base/Show.h"
#include "game/missions/MissionController.h"
#include "game/money/Balances.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/windows/MainMenuWindow.h"
#include "game/shell/windows/RateMeWindow.h"
#include "platform/core/Random.h"
#include "platform/storage/Storage.h"

namespace Game {
namespace {

constexpr int32_t LargerDiamonds = 3;  ///< factor by which a video multiplies the diamonds

/// After a second, shows the main menu or, in scenes without one, the GameplayWindow. If the player has
/// opened another window in the meantime, leaves that one open, and makes sure that closing it doesn't lead
/// back to the EmptyWindow.
void GoBackLater() {
    Veltrane::UI::UIElement* window = FindWindow<MainMenuWindow>();
    if (!window) window = FindWindow<GameplayWindow>();
    if (!window) return;
    AfterRealSeconds(*window, 1, [](auto& shown) {
        auto empty = FindWindow<EmptyWindow>();
        auto top = Core::UI ? Core::UI->GetTopHistoryWindow() : nullptr;
        if (!top || top == empty) {
            shown.Show();
        } else if (empty) {
            Core::UI->RemoveWindowFromHistory(*empty);
        }
    });
}

bool IsRatingDue() {
    auto rating = FindWindow<RateMeWindow>();
    return rating && rating->CanShowRateMeWindow();
}

void ShowNumberIf(bool isShown, const Ref<TextBox>& label, int32_t amount) {
    SetActive(label, isShown);
    if (isShown) ShowText(label, NumberText(amount));
}

}  // namespace

void RewardPage::HearOfVideos() {
    using BonusType = IAdvertisements::BonusType;
    videoWatched = IAdvertisements::OnVideoWatchedAction.Add(this, [this](BonusType bonus) {
        if (bonus == BonusType::mission_completed_reward && std::exchange(awaitsVideo, false))
            AddVideoReward();
    });
    videoRefused =
        IAdvertisements::OnVideoRefusedAction.Add(this, [this](BonusType) { awaitsVideo = false; });
}

// Offering the rewards

std::string RewardPage::GetSummaryText(bool missionCompleted) {
    auto missions = MissionController::Ins->Get();
    auto details = missions ? missions->GetMissionDetails(MissionController::CurrentMission) : nullptr;
    if (!details) return missionCompleted ? "Mission Completed!" : "Mission Fail!";
    auto translated = LocalizeString::GetLocalizeOrKey;
    if (missionCompleted) return translated(details->completedTextKey);
    auto text = translated(details->failTextKey.empty()
                               ? "mission_fail_default_" + NumberText(Random::Current().Range(1, 5))
                               : details->failTextKey);
    return details->failTextKey2.empty() ? text : text + " " + translated(details->failTextKey2);
}

/// Shows the rewards to choose from. After the first attempts at the first mission, offers only the larger
/// reward, without a video.
void RewardPage::Offer(bool hasWon, const Parts& parts) {
    isWin = hasWon;
    isClaimed = awaitsVideo = false;
    ++page;
    AdBreaks::ResetInterval();

    noVideoButton = MissionController::CurrentMission == 0 && MissionController::PlayerMissionsAttempts <= 1;
    SetActive(parts.hand, noVideoButton);
    SetActive(parts.videoIcon, !noVideoButton);
    SetActive(parts.plainKey, false);
    if (!noVideoButton) OfferPlainRewardLater(parts);
    SetActive(parts.videoKey, true);
    ShowOnAll(parts.plainLabels, PlainReward());
    ShowOnAll(parts.videoLabels, VideoReward());

    MissionController::PlayerMissionsAttempts = MissionController::PlayerMissionsAttempts + 1;
    CountMission();
    ShowDiamonds(parts);
    Owe(WholePart(noVideoButton ? VideoReward() : PlainReward()),
        GetDiamondReward() * (noVideoButton ? LargerDiamonds : 1));
}

void RewardPage::OfferPlainRewardLater(const Parts& parts) {
    bool isInReview = IAdvertisements::isInReview;
    if (auto image = parts.plainKey ? parts.plainKey->Find<Image>() : nullptr)
        image->SetColor(isInReview ? Color{1, 1, 1, 1} : parts.plainKeyColor);
    auto delay = isInReview ? 0 : RemoteValue::GetParameter("_GAME_MISSION_GET_REWARD_BUTTON_DELAY", 2.0f);
    AfterSeconds(window, delay,
                 [this, offered = page, key = parts.plainKey, effect = parts.plainKeyEffect](auto&) {
                     if (page != offered || isClaimed) return;
                     SetActive(key, true);
                     if (effect) effect->Play();
                 });
}

void RewardPage::ShowDiamonds(const Parts& parts) const {
    auto diamonds = GetDiamondReward();
    auto isShown = diamonds > 0 && ShowsDiamonds();
    ShowNumberIf(isShown, parts.plainDiamonds, diamonds);
    ShowNumberIf(isShown, parts.videoDiamonds, LargerDiamonds * diamonds);
}

void RewardPage::ShowOnAll(const std::vector<Ref<TextBox>>& labels, float reward) {
    for (auto& label : labels) ShowText(label, NumberText(reward));
}

// Claiming a reward. The payment and the record of it are saved together, so that it is paid only once.

void RewardPage::Pay(bool isLarger) {
    Storage::Batch payment(Storage::Current());
    isClaimed = true;
    Owe(0, 0);
    Balances::MoneyAmount += WholePart(isLarger ? VideoReward() : PlainReward());
    Balances::RedDiamondsAmount += GetDiamondReward() * (isLarger ? LargerDiamonds : 1);
    window.Hide();
}

void RewardPage::GoOn() {
    if (isWin) GoBackLater();
    if (auto missions = MissionController::Ins->Get()) missions->StartNextMission(4);
}

void RewardPage::ButtonNormal() {
    if (isClaimed || awaitsVideo) return;
    PlayClick();
    Pay(false);
    if (isWin) {
        MissionController::afterCompletedMission = true;
        GoOn();
    }
    auto binding = isWin && IsRatingDue() ? nullptr : IAdvertisements::Instance();
    if (binding) binding->TryShowInterstitialByAdBreak(isWin ? 1 : breakAfterFailure);
    AdBreaks::ResetInterval();
}

void RewardPage::ButtonVideoAd() {
    if (isClaimed || awaitsVideo) return;
    HoldVideoReward();
    PlayClick();
    if (std::exchange(noVideoButton, false)) {
        Pay(true);
        if (isWin) GoOn();
        return;
    }
    auto binding = IAdvertisements::Instance();
    if (!binding || binding->IsVideoAwaited()) return;
    awaitsVideo = true;
    binding->ShowVideo(IAdvertisements::BonusType::mission_completed_reward);
}

void RewardPage::AddVideoReward() {
    if (isClaimed) return;
    Pay(true);
    Deeds::Tell("ad-dict");
    GoOn();
    // The next StartNextMission() asks for a rating only if afterCompletedMission is set. GoOn() has just
    // cleared it.
    if (isWin) {
        MissionController::afterCompletedMission = true;
        IsRatingDue();
    }
    AdBreaks::ResetInterval();
}

}  // namespace Game
