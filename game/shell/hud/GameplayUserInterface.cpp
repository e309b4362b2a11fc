#include "game/shell/hud/GameplayUserInterface.h"

#include <algorithm>

#include "game/base/Cargo.h"
#include "game/base/Rounding.h"
#include "game/base/Show.h"
#include "game/base/Smoothing.h"
#include "game/missions/MissionController.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/VehiclesController.h"
#include "platform/core/Clock.h"
#include "platform/device/Screen.h"
#include "platform/render/Camera.h"

namespace Game {

using MissionLayout = GameplayUserInterface::MissionLayout;

namespace {

void ShowPercent(const Ref<TextBox>& label, float share) {
    ShowText(label, std::to_string(WholePart(share * 100)) + "%");
}

}  // namespace

void MissionLayout::Describe(TypeBuilder<MissionLayout>& type) {
    type.Field<&MissionLayout::missionType>()
        .Field<&MissionLayout::missionIcon>()
        .Field<&MissionLayout::missionProgressBarSprite>();
}

void GameplayUserInterface::Describe(TypeBuilder<GameplayUserInterface>& type) {
    using T = GameplayUserInterface;
    type.Field<&T::missionLayouts>()
        .Field<&T::canvasRectTransform>()
        .Field<&T::mainCamera>()
        .Field<&T::getInVehicleProgress>()
        .Field<&T::missionBarContainer>()
        .Field<&T::missionProgressBar>()
        .Field<&T::missionIconType>()
        .Field<&T::missionProgressLabel>()
        .Field<&T::loadoutContainer>()
        .Field<&T::loadoutProgressBar>()
        .Field<&T::loadoutProgressLabel>()
        .Field<&T::smoothTime>();
}

Vector2 GameplayUserInterface::WorldToCanvasPosition(Rectangle& canvas, const Camera& camera,
                                                     const Vector3& position) {
    auto pixel = camera.ToScreen(position);
    auto screen = Screen::Current().Size();
    return (Vector2{pixel.x / screen.x, pixel.y / screen.y} - canvas.Pivot()) * canvas.Size();
}

void GameplayUserInterface::OnFrame() {
    if (mainCamera && canvasRectTransform) FollowPlayer();
    auto missions = MissionController::Ins->Get();
    auto details =
        missions && MissionController::IsMissionInitialized ? missions->GetCurrentMissionDetails() : nullptr;
    SetActive(missionBarContainer, details && ShowMission(*details));
    SetActive(loadoutContainer, details && ShowLoad(details->missionType));
}

void GameplayUserInterface::FollowPlayer() {
    auto cameras = CameraManager::Ins->Get();
    auto camera = cameras ? cameras->GetActiveCamera() : nullptr;
    auto player = Player::Instance->Get();
    if (!getInVehicleProgress || !camera || !player) return;
    constexpr float AboveHead = 2.7f;
    auto target = WorldToCanvasPosition(*canvasRectTransform, *camera,
                                        player->Owner().Position() + Vector3{0, AboveHead, 0});
    auto& marker = Rectangle::Of(getInVehicleProgress->Owner());
    auto at = marker.AnchoredPosition();
    auto seconds = Clock::Current().Delta();
    marker.SetAnchoredPosition({Smooth(at.x, target.x, velocity.x, smoothTime, seconds),
                                Smooth(at.y, target.y, velocity.y, smoothTime, seconds)});
    getInVehicleProgress->SetFillAmount(GetInVehicleProgressValue);
}

bool GameplayUserInterface::ShowMission(MissionDetails& details) {
    auto layout = std::ranges::find(missionLayouts, details.missionType, &MissionLayout::missionType);
    if (layout == missionLayouts.end()) return false;
    ShowPicture(missionIconType, layout->missionIcon);
    ShowPicture(missionProgressBar, layout->missionProgressBarSprite);
    auto progress = details.GetProgress();
    ShowShare(missionProgressBar, progress);
    ShowPercent(missionProgressLabel, progress);
    return true;
}

bool GameplayUserInterface::ShowLoad(const std::string& missionType) {
    if (missionType != "transport_construction_materials" && missionType != "transport_rubble") return false;
    auto vehicles = VehiclesController::Instance->Get();
    currentVehicleDriver = vehicles ? vehicles->GetCurrentVehicle() : nullptr;
    auto cargo = currentVehicleDriver ? currentVehicleDriver->Find<Cargo>() : nullptr;
    if (!cargo) return false;
    auto fill = cargo->CurrentFillNormalized();
    ShowShare(loadoutProgressBar, fill);
    ShowPercent(loadoutProgressLabel, fill);
    return true;
}

void RegisterGameplayUserInterface(TypeRegistry& types) {
    types.Add<MissionLayout>("Game.GameplayUserInterface+MissionLayout");
    AddComponent<GameplayUserInterface>(types, "Game.GameplayUserInterface");
}

}  // namespace Game
