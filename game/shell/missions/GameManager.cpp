#include "game/shell/missions/GameManager.h"

#include "game/shell/missions/MissionController.h"
#include "game/shell/values/FindWindow.h"
#include "platform/scene/World.h"
#include "sdk/services/BehaviourHost.h"

namespace Game {

void GameManager::Describe(TypeBuilder<GameManager>& type) {
    type.Field<&GameManager::showGameplayWindowOnFirstShow>()
        .Method("PauseGameButton", &GameManager::PauseGameButton)
        .Method("ResumeGame", &GameManager::ResumeGame)
        .Method("ReloadLevel", &GameManager::ReloadLevel)
        .Method("ReloadLevelDelay", &GameManager::ReloadLevelDelay);
}

void GameManager::OnCreate() {
    Ins = this;
    TimeHold::ReleaseAll();
    IsGamePaused = false;
    for (auto weapon : {"Weapon Fists", "Weapon Assault Rifles", "Pistol"}) StoredInt{weapon} = 5;
}

void GameManager::OnStart() {}
void GameManager::OnDestroy() { pause.Release(); }
void GameManager::StartWindowSequence() {}
void GameManager::PauseGameButton() {
    pause.Take();
    IsGamePaused = true;
}
void GameManager::ResumeGame() {
    pause.Release();
    IsGamePaused = false;
}
void GameManager::ReloadLevel() {}
void GameManager::ReloadLevelDelay(float) {}

void RegisterGameManager(TypeRegistry& types) { AddComponent<GameManager>(types, "Game.GameManager"); }

}  // namespace Game
