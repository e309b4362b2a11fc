#include "game/shell/hud/TutorialManager.h"

#include <algorithm>

#include "game/base/Show.h"

namespace Game {

namespace {

template <class Call>
void TellHandlers(const TutorialStep& step, Call call) {
    for (auto& handler : step.stepHandlers) {
        if (auto receiver = handler ? handler->Find<ITutorialStepReceiver>() : nullptr) call(*receiver);
    }
}

}  // namespace

void TutorialManager::Describe(TypeBuilder<TutorialManager>& type) {
    using ByName = void (TutorialManager::*)(const std::string&);
    type.Field<&TutorialManager::tutorialSteps>()
        .Method("ShowStep", static_cast<ByName>(&TutorialManager::ShowStep))
        .Method("HideStep", static_cast<ByName>(&TutorialManager::HideStep));
}

/// A step that was showing when the program ended isn't resumed. It shows again at the next ShowStep().
void TutorialManager::OnStart() {
    IsTutorialActive = false;
    CurrentStep = NoStep;
}

const TutorialStep* TutorialManager::FindStep(const std::string& stepName) const {
    auto found = std::ranges::find(tutorialSteps, stepName, &TutorialStep::name);
    return found == tutorialSteps.end() ? nullptr : &*found;
}

void TutorialManager::ShowStep(const std::string& stepName) {
    auto step = FindStep(stepName);
    if (!step) return;
    ShowStep(*step);
    CurrentStep = step->name;
}

void TutorialManager::ShowStep(const TutorialStep& step) {
    if (CurrentStep.Get() == step.name || step.IsCompleted()) return;
    SetAllActive(step.enableOjects, true);
    SetAllActive(step.disableObjects, false);
    TellHandlers(step, [&](auto& receiver) { receiver.OnTutorialStepStart(step); });
    IsTutorialActive = true;
}

void TutorialManager::HideStep(const std::string& stepName) {
    if (auto step = FindStep(stepName)) HideStep(*step);
}

void TutorialManager::HideStep(const TutorialStep& step) {
    if (CurrentStep.Get() != step.name) return;
    step.IsCompleted() = true;
    SetAllActive(step.enableOjects, false);
    SetAllActive(step.disableObjects, true);
    TellHandlers(step, [&](auto& receiver) { receiver.OnTutorialStepEnd(step); });
    CurrentStep = NoStep;
    IsTutorialActive = false;
}

void RegisterTutorialManager(TypeRegistry& types) {
    AddComponent<TutorialManager>(types, "Game.TutorialManager");
}

}  // namespace Game
