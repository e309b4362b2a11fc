#include "game/demolition/DemolitionConstructionManager.h"

#include "game/base/FindWindow.h"
#include "game/base/PlaySound.h"
#include "game/base/Show.h"
#include "game/missions/MissionProgress.h"
#include "game/money/Balances.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/stores/CarStoreWindow.h"
#include "game/shell/stores/UIUpgradeButtonsController.h"
#include "game/shell/windows/MainMenuWindow.h"
#include "game/shell/windows/MissionsWindow.h"
#include "platform/core/TypeSource.h"

namespace Game {

namespace {

constexpr std::string_view Bulldozer = "Bulldozer Caterpillar";
constexpr int32_t BulldozerMission = 3;

StoredFlag IsDone(std::string_view step) {
    return {"Demolition_" + std::string(step) + "_TutorialCompleted", FlagForm::One};
}

bool IsBulldozerBought() {
    auto store = FindWindow<CarStoreWindow>();
    return store && store->IsBought(Bulldozer);
}

/// Whether the player has enough money for the part of the bulldozer's price that he hasn't paid yet.
bool CanPayBulldozer() {
    auto store = FindWindow<CarStoreWindow>();
    auto vehicle = store ? store->GetVehicleParameters(Bulldozer) : nullptr;
    return vehicle && Balances::MoneyAmount >= vehicle->RemainingPrice();
}

}  // namespace

void DemolitionConstructionManager::Describe(TypeBuilder<DemolitionConstructionManager>& type) {
    using T = DemolitionConstructionManager;
    type.Field<&T::getInSkidSteerTutorial>()
        .Field<&T::getInCaterpillarBulldozerTutorial>()
        .Field<&T::getInCaterpillarBulldozerTutorialEvent>()
        .Field<&T::getInCaterpillarBulldozerTutorialCompletedEvent>()
        .Method("ShowTutorial", &T::ShowTutorial)
        .Method("HideTutorial", &T::HideTutorial)
        .Method("TutorialStepCompleted", &T::TutorialStepCompleted)
        .Method("HandleOnVehicleBoughtEvent", &T::HandleOnVehicleBoughtEvent);
}

/// The scene may be loaded before the SDK is initialized. Then the handlers of window events are added later.
void DemolitionConstructionManager::OnCreate() {
    Ins = this;
    ShowTutorial(std::string(GetInSkidSteer));
    CarStoreWindow::OnVehicleBoughtEvent.Add(this,
                                             &DemolitionConstructionManager::HandleOnVehicleBoughtEvent);
    HearWindows();
    Core::InitializationSucceeded.Add(this, &DemolitionConstructionManager::HearWindows);
}

void DemolitionConstructionManager::HearWindows() {
    if (!Core::UI) return;
    showing = Core::UI->WindowWillShow().Add(this, &DemolitionConstructionManager::OnWindowWillShow);
    hiding = Core::UI->WindowWillHide().Add(this, &DemolitionConstructionManager::OnWindowWillHide);
}

bool DemolitionConstructionManager::IsTutorialStepCompleted(std::string_view type) const {
    return (type != GetInSkidSteer && type != GetInCaterpillarBulldozer) || IsDone(type);
}

void DemolitionConstructionManager::ShowTutorial(const std::string& type) {
    if (IsTutorialStepCompleted(type)) return;
    if (type == GetInSkidSteer) {
        SetActive(getInSkidSteerTutorial, true);
    } else if (MissionProgress::CurrentMission == BulldozerMission) {
        ShowBulldozerStep();
    }
}

void DemolitionConstructionManager::ShowBulldozerStep() {
    constexpr int32_t Gift = 300;
    SetAllActive(getInCaterpillarBulldozerTutorial, true);
    getInCaterpillarBulldozerTutorialEvent.Run();
    if (!MoneyForBulldozerGiven) {
        MoneyForBulldozerGiven = true;
        PlaySound("money");
        Balances::AddMoney(Gift);
    }
    StartRoutine(WaitForBulldozer(*this));
}

Routine DemolitionConstructionManager::WaitForBulldozer(DemolitionConstructionManager& manager) {
    constexpr float Pause = 0.5f, Longest = 20;
    for (float time = 0;
         !IsBulldozerBought() && !manager.IsTutorialStepCompleted(GetInCaterpillarBulldozer);) {
        time += Pause;
        co_yield Seconds(Pause);
        auto isStillWanted = MissionProgress::CurrentMission == BulldozerMission && CanPayBulldozer();
        if (time > Longest || !isStillWanted) manager.EndBulldozerStep();
    }
}

/// Ends the tutorial step that leads to the bulldozer. Does nothing if it has already ended: several routines
/// call this, and so does buying the bulldozer, even long afterwards.
void DemolitionConstructionManager::EndBulldozerStep() {
    if (IsTutorialStepCompleted(GetInCaterpillarBulldozer)) return;
    HideTutorial(std::string(GetInCaterpillarBulldozer));
    TutorialStepCompleted(std::string(GetInCaterpillarBulldozer));
}

void DemolitionConstructionManager::HideTutorial(const std::string& type) {
    if (IsTutorialStepCompleted(type)) return;
    if (type == GetInSkidSteer) {
        StartRoutine(LeaveSkidSteerStep(*this));
    } else {
        SetAllActive(getInCaterpillarBulldozerTutorial, false);
    }
}

Routine DemolitionConstructionManager::LeaveSkidSteerStep(DemolitionConstructionManager& manager) {
    SetActive(manager.getInSkidSteerTutorial, false);
    if (auto game = FindWindow<GameplayWindow>()) game->HideWithoutTransition();
    if (auto empty = FindWindow<EmptyWindow>()) empty->Show();
    co_yield Seconds(3);
    if (auto menu = FindWindow<MainMenuWindow>()) menu->Show();
}

void DemolitionConstructionManager::TutorialStepCompleted(const std::string& type) {
    if (type != GetInSkidSteer && type != GetInCaterpillarBulldozer) return;
    IsDone(type) = true;
    if (type == GetInCaterpillarBulldozer) getInCaterpillarBulldozerTutorialCompletedEvent.Run();
}

void DemolitionConstructionManager::HandleOnVehicleBoughtEvent(std::string_view vehicleName) {
    if (vehicleName == Bulldozer) EndBulldozerStep();
}

// Parts of the tutorial that begin when a window opens

void DemolitionConstructionManager::OnWindowWillShow(Veltrane::UI::IWindow& window) {
    auto isMenu = dynamic_cast<MainMenuWindow*>(&window) && MissionProgress::CurrentMission > 0;
    auto isGame = dynamic_cast<GameplayWindow*>(&window) != nullptr;
    // The windows of the next scene already show while this scene is being destroyed
    if (!IsActive() || (!isMenu && !isGame)) return;
    StopRoutine(onWindowWillShowRoutine);
    onWindowWillShowRoutine = StartRoutine(isMenu ? LeadFromMenu() : LeadInGame(*this));
}

void DemolitionConstructionManager::OnWindowWillHide(Veltrane::UI::IWindow& window) {
    if (!dynamic_cast<MainMenuWindow*>(&window) && !dynamic_cast<GameplayWindow*>(&window)) return;
    StopRoutine(onWindowWillShowRoutine);
    onWindowWillShowRoutine = {};
}

Routine DemolitionConstructionManager::LeadFromMenu() {
    co_yield Until([] { return bool{UIUpgradeButtonsController::IsTutorialCompleted}; });
    co_yield EndOfFrame();
    co_yield Seconds(0.4f);
    if (MissionProgress::CurrentMission != 1 || MissionProgress::IsMissionInitialized) co_return;
    if (auto menu = FindWindow<MainMenuWindow>()) menu->ShowNextMissionTutorial();
    if (auto missions = FindWindow<MissionsWindow>()) missions->ShowStartNextMissionTutorial();
}

Routine DemolitionConstructionManager::LeadInGame(DemolitionConstructionManager& manager) {
    co_yield Seconds(0.2f);
    if (!IsBulldozerBought()) manager.ShowTutorial(std::string(GetInCaterpillarBulldozer));
}

void RegisterDemolitionConstructionManager(TypeRegistry& types) {
    AddComponent<DemolitionConstructionManager>(types, "Game.DemolitionConstructionManager");
}

}  // namespace Game
