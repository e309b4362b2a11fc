#include "game/shell/missions/MissionWindow.h"

#include "game/shell/values/Show.h"

namespace Game {

void MissionWindow::Describe(TypeBuilder<MissionWindow>& type) {
    type.Field<&MissionWindow::missions>()
        .Field<&MissionWindow::descriptionLabel>()
        .Field<&MissionWindow::winTextLabel>()
        .Field<&MissionWindow::failTextLabel>()
        .Field<&MissionWindow::missionRewardVideoMultiplier>()
        .Field<&MissionWindow::okButton>()
        .Field<&MissionWindow::getRewardButton>()
        .Field<&MissionWindow::getRewardVideoMultiplierButton>()
        .Field<&MissionWindow::getRewardButtonAnim>()
        .Field<&MissionWindow::normalRewardLabel>()
        .Field<&MissionWindow::videoMultiplierRewardLabel>()
        .Field<&MissionWindow::normalDiamondLabel>()
        .Field<&MissionWindow::videoDiamondLabel>()
        .Field<&MissionWindow::tutorialHand>()
        .Field<&MissionWindow::videoFreeContainer>()
        .Method("ButtonNormal", &MissionWindow::ButtonNormal)
        .Method("ButtonVideoAd", &MissionWindow::ButtonVideoAd)
        .Method("ShowMissionSummary", &MissionWindow::ShowMissionSummary);
}

void MissionWindow::ShowCurrentMission(MissionDetails*) {}
void MissionWindow::ShowMissionSummary(bool) {}
MissionDetails* MissionWindow::GetMissionDetails(int32_t index) {
    return index >= 0 && index < std::ssize(missions) ? &missions[static_cast<size_t>(index)] : nullptr;
}
float MissionWindow::GetMissionReward(float) const { return 0; }
int32_t MissionWindow::GetDiamondReward() const { return 0; }
void MissionWindow::ButtonNormal() {}
void MissionWindow::ButtonVideoAd() {}
void MissionWindow::AddVideoReward() {}
void MissionWindow::ProcessBackRequest() {}
void MissionWindow::OnCreate() {}
void MissionWindow::OnWillShow() { FreeWindow::OnWillShow(); }

void RegisterMissionWindow(TypeRegistry& types) {
    AddComponent<MissionWindow, Veltrane::UI::FreeWindow>(types, "Game.MissionWindow");
}

}  // namespace Game
