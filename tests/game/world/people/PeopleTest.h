#pragma once

#include "game/shell/windows/ResultsWindow.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/controls/GameInput.h"
#include "game/world/people/Health.h"
#include "game/world/people/MMAModule.h"
#include "game/world/people/Player.h"
#include "game/world/people/ThirdPersonController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "platform/animation/Animator.h"
#include "platform/physics/Physics.h"
#include "platform/physics/Ragdoll.h"
#include "tests/game/GameTest.h"

namespace Game {

/// A floor with the game's people on it, loaded from their shipped files.
class PeopleTest : public GameTest {
protected:
    PeopleTest() {
        assets.Serve(World::Current());
        auto floor = World::Current().CreateInactive("Floor");
        floor->SetLocalPosition({0, -0.5f, 0});
        floor->Add<Collider>()->size = {200, 1, 200};
        floor->SetActive(true);
        input = World::Current().Create("Input")->Add<GameInput>();
    }

    Health& Make(const std::string& path, const Vector3& place) {
        auto object = World::Current().Copy(*assets.LoadTemplate(path));
        object->SetPosition(place);
        app.Advance(40ms);
        return *object->Find<Health>();
    }
    Health& MakePlayer(const Vector3& place = {}) { return Make("People/Hero", place); }
    Health& MakeBot(const Vector3& place = {0, 0, 3}) { return Make("People/Target", place); }

    static bool IsFallen(const Health& who) { return who.Find<Ragdoll>()->IsFallen(); }

    Resources assets{"assets"};
    GameInput* input;
};

}  // namespace Game
