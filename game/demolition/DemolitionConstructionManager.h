#pragma once

#include <string>
#include <vector>

#include "game/base/Static.h"
#include "game/base/Stored.h"
#include "platform/core/Routine.h"
#include "platform/scene/AuthoredCalls.h"

namespace Veltrane::UI {
class IWindow;
}

namespace Game {

/// The tutorial of the demolition quarter. It leads the player to the small loader, and in mission 3 to the
/// bulldozer. Once, it gives him some money towards the price of the bulldozer.
class DemolitionConstructionManager : public Component {
public:
    static void Describe(TypeBuilder<DemolitionConstructionManager>& type);
    static constexpr std::string_view GetInSkidSteer = "GetInSkidSteer";
    static constexpr std::string_view GetInCaterpillarBulldozer = "GetInCaterpillarBulldozer";

    static inline Static<WeakRef<DemolitionConstructionManager>> Ins;
    static inline const StoredFlag MoneyForBulldozerGiven{"Demolition_MoneyForBulldozerGiven", FlagForm::One};

    Ref<SceneObject> getInSkidSteerTutorial;
    std::vector<Ref<SceneObject>> getInCaterpillarBulldozerTutorial;
    AuthoredCalls getInCaterpillarBulldozerTutorialEvent, getInCaterpillarBulldozerTutorialCompletedEvent;

    void ShowTutorial(const std::string& type);
    void HideTutorial(const std::string& type);
    void TutorialStepCompleted(const std::string& type);
    bool IsTutorialStepCompleted(std::string_view type) const;
    void HandleOnVehicleBoughtEvent(std::string_view vehicleName);
    void OnWindowWillShow(Veltrane::UI::IWindow& window);
    void OnWindowWillHide(Veltrane::UI::IWindow& window);

    void OnCreate() override;

private:
    void HearWindows();
    void ShowBulldozerStep();
    void EndBulldozerStep();
    static Routine WaitForBulldozer(DemolitionConstructionManager& manager);
    static Routine LeaveSkidSteerStep(DemolitionConstructionManager& manager);
    static Routine LeadFromMenu();
    static Routine LeadInGame(DemolitionConstructionManager& manager);

    Routine onWindowWillShowRoutine;
    ScopedConnection showing, hiding;
};

}  // namespace Game
