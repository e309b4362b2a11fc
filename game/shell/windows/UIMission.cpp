#include "game/shell/windows/UIMission.h"

#include "game/base/FindWindow.h"
#include "game/base/LocalizeString.h"
#include "game/base/Show.h"
#include "game/missions/MissionDetails.h"
#include "game/missions/MissionRewards.h"
#include "game/shell/windows/MissionsWindow.h"

namespace Game {

void UIMission::Describe(TypeBuilder<UIMission>& type) {
    type.Field<&UIMission::titleLabel>()
        .Field<&UIMission::descriptionLabel>()
        .Field<&UIMission::rewardLabel>()
        .Field<&UIMission::takeMissionButton>()
        .Field<&UIMission::missionActivatedBackground>()
        .Field<&UIMission::missionCompletedBackground>()
        .Field<&UIMission::rewardContainer>()
        .Field<&UIMission::missionActivatedObjs>()
        .Field<&UIMission::lockedMark>()
        .Field<&UIMission::missionIcon>()
        .Field<&UIMission::missionIcon2>()
        .Method("ActivateMissionButton", &UIMission::ActivateMissionButton);
}

void UIMission::SetMissionDetails(MissionDetails* details, int32_t index, bool isLocked, bool /*isFirst*/) {
    missionDetails = details;
    ShowText(titleLabel, LocalizeString::GetLocalizeOrKey(details->tittleTextKey));
    ShowText(descriptionLabel, details->GetDescription());
    auto reward = details->isBonusMission
                      ? MissionRewards::GetBonusMissionReward(6)
                      : MissionRewards::GetMissionReward(3) * static_cast<float>(index + 1);
    ShowText(rewardLabel, NumberText(reward));

    auto isCompleted = details->IsCompleted();
    auto isRunning = details->IsActive() && !isCompleted;
    SetActive(takeMissionButton, !isLocked && !isRunning && !isCompleted);
    SetActive(lockedMark, isLocked && !isRunning && !isCompleted);
    SetActive(missionActivatedBackground, isRunning);
    SetActive(missionCompletedBackground, isCompleted);
    SetActive(rewardContainer, !isCompleted);
    SetActive(descriptionLabel, !isCompleted);
    SetAllActive(missionActivatedObjs, isRunning);

    if (details->iconSprite) ShowPicture(missionIcon, details->iconSprite);
    if (details->iconSprite2) ShowPicture(missionIcon2, details->iconSprite2);
}

void UIMission::ActivateMissionButton() {
    auto window = FindWindow<MissionsWindow>();
    if (missionDetails && window) window->ActivateMission(missionDetails->id);
}

void RegisterUIMission(TypeRegistry& types) { AddComponent<UIMission>(types, "Game.UIMission"); }

}  // namespace Game
