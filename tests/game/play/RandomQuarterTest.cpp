#include "game/demolition/DemolitionBuilding.h"
#include "game/demolition/DestroyingMachineController.h"
#include "game/demolition/TriggerInGameButton.h"
#include "game/demolition/WarehouseController.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehiclesController.h"
#include "tests/game/play/RandomHands.h"

namespace Game {
namespace {

/// A player who works in the quarter at random and leaves for another scene while stones still fall.
/// With the sanitizers, this finds whatever is used after it was destroyed.
class RandomQuarterTest : public RandomHands {
protected:
    template <class Type>
    Type* Any() {
        auto all = World::Current().FindAll<Type>();
        return all.empty() ? nullptr : all[Draw(all.size())];
    }
    void Act();
    void Work();
    Component* AnyPlace();
};

Component* RandomQuarterTest::AnyPlace() {
    switch (Draw(4)) {
        case 0:
            return Any<TriggerInGameButton>();
        case 1:
            return Any<DestroyingMachineController>();
        case 2:
            return Any<WarehouseController>();
        default:
            return Any<DemolitionBuilding>();
    }
}

/// Gets into a machine, or drives his own somewhere, which may be into a house.
void RandomQuarterTest::Work() {
    auto player = Player::Instance->Get();
    auto machine = Any<VehicleDriver>();
    if (!player || !player->playerInteraction || !machine) return;
    auto house = Any<DemolitionBuilding>();
    if (house && Draw(3) == 0) Draw(3) ? house->EnableDemolition() : house->DestroyAll();
    auto driven = player->playerInteraction->_myVehicleDriver();
    if (!driven) return player->playerInteraction->GetInVehicle(machine);
    if (auto place = AnyPlace())
        driven->Owner().SetPosition(place->Owner().Position() + Vector3{Around(8), 0.5f, Around(8)});
}

void RandomQuarterTest::Act() {
    constexpr const char* Scenes[] = {"Quarter", "Quarter", "Town", "Island", "Workbench/Menus"};
    switch (Draw(8)) {
        case 0:
            return Strike();
        case 1:
        case 2:
            return Step();
        case 3:
        case 4:
            return Work();
        case 5:
            if (Draw(12) == 0) World::Current().Load(Scenes[Draw(std::size(Scenes))]);
            return;
        default:
            return Click();
    }
}

TEST_F(RandomQuarterTest, FindsNoFault) {
    auto asked = std::getenv("PLAY_ROUNDS");
    ASSERT_TRUE(app.Start("Quarter"));
    Pass(3s);
    for (int turn = (asked ? std::atoi(asked) : 1) * 300; turn > 0; --turn) {
        Act();
        Pass(120ms);
        ASSERT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
    }
}

}  // namespace
}  // namespace Game
