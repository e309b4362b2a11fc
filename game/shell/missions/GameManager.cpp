#include "game/shell/missions/GameManager.h"

#include "platform/core/Clock.h"

namespace Game {

void GameManager::OnCreate() {
    Ins = this;
    Clock::Current().SetScale(1);
    IsGamePaused = false;
}

void RegisterGameManager(TypeRegistry& types) { AddComponent<GameManager>(types, "Game.GameManager"); }

}  // namespace Game
