#include <functional>
#include <map>

#include "game/base/GameState.h"
#include "game/world/controls/GameInput.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/animation/Animator.h"
#include "platform/input/Input.h"
#include "platform/physics/Body.h"
#include "platform/resources/Resources.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

/// Whatever people did, a while later every object is active or inactive as before: no engine keeps
/// running, no control stays hidden, and nobody lies on the ground with open eyes.
class AfterwardsTest : public TownTest {
protected:
    using State = std::map<std::string, std::string>;

    void SetUp() override {
        GameState::CurrentMission = 1;  // from then on he fights
        GameState::EquipedGunName = "pistol";
        ASSERT_TRUE(app.Start("Workbench/People"));
        Pass(1s);
        player = Player::Instance->Get();
        guard = Place("People/Guard", {20, 0, -30});
        car = Place("Game/Vehicles/Police", {0, 0.1f, -20});
        machine = Place("Game/Vehicles/Bulldozer", {15, 0.1f, -20});
        for (auto who : {player->healthModule.Get(), guard->Find<Health>()}) who->UpdateHealth(1000);
    }

    static SceneObject* Place(const char* path, const Vector3& at) {
        auto object = World::Current().Copy(*Resources::Current().LoadTemplate(path));
        object->SetPosition(at);
        object->SetActive(true);
        return object;
    }

    static void Note(State& state, const std::string& path, const SceneObject& object) {
        if (object.Name() == "Weapons") return;  // the player keeps the weapon that he used last
        state[path] = object.IsActive() ? "on" : "off";
        int number = 0;
        for (auto& held : object.Components()) {
            auto component = held.Held();
            auto& told = state[path + " #" + std::to_string(number++)] =
                component->IsEnabled() ? "on" : "off";
            if (auto body = dynamic_cast<Body*>(component)) told += body->IsKinematic() ? " held" : " free";
            if (auto animator = dynamic_cast<Animator*>(component))
                told.append(" ").append(animator->State());
        }
        std::map<std::string, int> equal;
        for (auto child : object.Children()) {
            auto name = path + "/" + child->Name();
            Note(state, name + std::to_string(equal[name]++), *child);
        }
    }
    State Look() {
        player->Teleport({0, 0, -30});
        Pass(15s);
        State state;
        for (auto root : {&player->Owner(), guard, car, machine, World::Current().FindByName("Windows"),
                          World::Current().FindByName("PlayerFollowCamera"),
                          World::Current().FindByName("Camera_Vehicle")})
            Note(state, root->Name(), *root);
        return state;
    }

    void Press(Key key, std::chrono::duration<double> length) {
        Input::Current().Press(key);
        Pass(length);
        Input::Current().Release(key);
    }

    Player* player = nullptr;
    SceneObject *guard = nullptr, *car = nullptr, *machine = nullptr;
};

TEST_F(AfterwardsTest, AllIsAsBefore) {
    auto& me = *player->playerInteraction;
    auto& he = *guard->Find<PlayerInteraction>();
    auto seats = car->Find<VehicleSync>();
    auto ride = [&](auto vehicle, std::chrono::duration<double> length) {
        me.GetInVehicle(vehicle);
        Pass(6s);
        EXPECT_TRUE(me.inVehicle());
        if (length > 0s) Press(Key::W, length);
        me.GetOutVehicle();
        Pass(3s);
    };
    std::pair<const char*, std::function<void()>> deeds[]{
        {"sits in a car", [&] { ride(seats, 0s); }},
        {"jumps out of a car", [&] { ride(seats, 2s); }},
        {"drives a machine", [&] { ride(machine->Find<VehicleDriver>(), 2s); }},
        {"punches, then gets in",
         [&] {
             Press(Key::F, 300ms);
             ride(seats, 0s);
         }},
        {"aims, then gets in",
         [&] {
             Input::Current().Press(Key::Space);
             Pass(1s);
             ride(seats, 0s);
             Input::Current().Release(Key::Space);
         }},
        {"is switched off at the wheel",
         [&] {
             me.GetInVehicle(seats);
             Pass(3s);
             player->Owner().SetActive(false);
             Pass(1s);
             player->Owner().SetActive(true);
             me.GetOutVehicle();
         }},
        {"drags a driver out",
         [&] {
             he.RequestEntering(*seats, 0, false, false);
             Pass(3s);
             ride(seats, 0s);
         }},
        {"survives an explosion",
         [&] { player->healthModule->TakeDamage(5, AttackType::CarExploded, {}, false); }},
        {"runs somebody over", [&] { guard->Find<Health>()->TakeDamage(5, AttackType::Car, {}, true); }},
    };
    // His health is shown after the first damage.
    guard->Find<Health>()->TakeDamage(1, AttackType::Plane, {}, false);
    auto before = Look();
    for (auto& [name, deed] : deeds) {
        SCOPED_TRACE(name);
        deed();
        auto after = Look();
        for (auto& [path, state] : before) EXPECT_EQ(after[path], state) << path;
    }
}

}  // namespace
}  // namespace Game
