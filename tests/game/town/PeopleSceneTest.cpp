/*
 * Plays the Workbench/People scene with a pistol equipped and checks that holding F makes him
 * punch and holding Space then makes him shoot.
 */
#include <algorithm>

#include "game/base/GameState.h"
#include "game/world/people/MMAModule.h"
#include "game/world/people/Player.h"
#include "game/world/weapons/WeaponsController.h"
#include "platform/input/Input.h"
#include "platform/render/MeshView.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

TEST_F(TownTest, InTheStreetOfPeopleOneShootsAndPunches) {
    GameState::CurrentMission = 1;  // from then on he fights
    GameState::EquipedGunName = "pistol";
    ASSERT_TRUE(app.Start("Workbench/People"));
    Pass(1s);
    auto& player = *Player::Instance->Get();
    Input::Current().Press(Key::F);
    Pass(100ms);
    EXPECT_TRUE(player.mmaModule->isHitting);
    Input::Current().Release(Key::F);
    Pass(2s);
    Input::Current().Press(Key::Space);
    Pass(1s);
    EXPECT_GT(player.weaponsController->_lastTimeShoot, 0);
    auto shown = player.Owner().FindAllBelow<MeshView>();
    // all_of is true for an empty list, so this count makes sure that the next check has meshes to
    // look at.
    EXPECT_GT(shown.size(), 1);
    EXPECT_TRUE(std::ranges::all_of(shown, &MeshView::IsFollowed)) << "his arm shines through his gun";
}

}  // namespace
}  // namespace Game
