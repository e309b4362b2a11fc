#pragma once

#include "game/missions/MissionController.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/world/controls/GameInput.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "sdk/effects/RegisterTypes.h"
#include "tests/game/GameTest.h"

namespace Game {

/// The game's head-up display as it ships, without a running game.
class HudTest : public GameTest {
protected:
    HudTest() {
        Veltrane::Effects::RegisterEffectTypes(TypeRegistry::Instance());
        assets.Serve(World::Current());
        Veltrane::Effects::ServeEffectData(assets, World::Current());
        Open();
    }
    void Open() {
        auto shipped = assets.LoadTemplate("Game/Windows/Hud");
        if (!shipped) throw std::runtime_error(testing::PrintToString(log.Texts(LogLevel::Error)));
        hud = World::Current().Copy(*shipped);
        window = hud->FindBelow<GameplayWindow>(true);
        Core::UI->RegisterWindow(*window);
        window->ShowWithoutTransition();
        app.Advance(200ms);
    }
    SceneObject& Part(std::string_view path) const {
        auto found = window->Owner().FindChild(path);
        if (!found) throw std::runtime_error("The display has no part " + std::string(path));
        return *found;
    }
    bool IsShown(std::string_view path) const { return Part(path).IsActive(); }
    static void Ride(bool isInVehicle) { PlayerInteraction::ChangeStatePlayerInOutVehicle(isInVehicle); }

    static Player& MakePlayer(const Vector3& place = {}) {
        auto object = World::Current().CreateInactive("Player");
        object->SetPosition(place);
        auto player = object->Add<Player>();
        Player::Instance = player;
        return *player;
    }

    Resources assets{"assets"};
    Ref<SceneObject> hud;
    Ref<GameplayWindow> window;
};

}  // namespace Game
