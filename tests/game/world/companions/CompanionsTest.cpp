#include "game/money/Balances.h"
#include "game/world/bots/AnimalController.h"
#include "game/world/bots/CombatZone.h"
#include "game/world/companions/Companion.h"
#include "game/world/companions/CompanionManager.h"
#include "game/world/companions/EmoteWheel.h"
#include "game/world/companions/OutfitManager.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/presence/DynamicActivator.h"
#include "game/world/sounds/AudioPlayer.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/sounds/SoundSource.h"
#include "tests/game/world/bots/BotsTest.h"

namespace Game {
namespace {

class CompanionsTest : public BotsTest {
protected:
    CompanionsTest() {
        Resources::Current().Provide("Game/Multiplayer/items", R"({"items": [
            { "$type": "Game.CompanionItemSO", "uniqueName": "dog" },
            { "$type": "Game.CompanionItemSO", "uniqueName": "cat" },
            { "$type": "Game.OutfitItemSO", "uniqueName": "hat" },
            { "$type": "Game.OutfitItemSO", "uniqueName": "cape" }]})");
    }
    void Carry(size_t slot, const std::string& item) {
        auto& slots = hero.Find<PlayerInventoryModule>()->slots;
        slots.resize(4);
        slots[slot] = {{item, 0}, 1};
        app.Advance(40ms);
    }
    /// Sets the amount in the slot to 0. The slot still names its item.
    void Empty(size_t slot) {
        hero.Find<PlayerInventoryModule>()->slots.resize(4);
        hero.Find<PlayerInventoryModule>()->slots[slot].amount = 0;
        app.Advance(40ms);
    }

    Health& hero = MakePlayer();
};

TEST_F(CompanionsTest, ACompanionFollowsWhoeverCarriesItsItem) {
    auto manager = hero.Owner().Add<CompanionManager>();
    manager->companions = {{"dog", assets.LoadTemplate("People/Companion")}};
    Carry(3, "hat");
    EXPECT_FALSE(manager->isCompanionInstantiated);
    Carry(3, "dog");
    Ref<Companion> dog = World::Current().FindAny<Companion>();
    ASSERT_TRUE(dog);
    hero.Owner().SetPosition({0, 0, 15});
    app.Advance(1s);
    auto leg = dog->Owner().FindChild("leg_fl");
    ASSERT_TRUE(leg);
    auto before = leg->LocalRotation();
    app.Advance(100ms);
    EXPECT_GT(std::abs(leg->LocalRotation().x - before.x), 0.02f) << "the dog slides along with stiff legs";
    app.Advance(5s);
    EXPECT_LT(Between(*dog, hero), 2.2f);
    EXPECT_TRUE(dog->isStopped);

    Carry(3, "cat");  // no effect before the slot has been emptied
    EXPECT_TRUE(dog);
    Empty(3);
    EXPECT_FALSE(dog);
    EXPECT_FALSE(manager->isCompanionInstantiated);

    Carry(3, "dog");
    ASSERT_TRUE(World::Current().FindAny<Companion>());
    hero.Owner().Destroy();
    app.Advance(100ms);
    EXPECT_FALSE(World::Current().FindAny<Companion>());
}

TEST_F(CompanionsTest, AnOutfitIsShownInPlaceOfTheOthers) {
    auto manager = hero.Owner().Add<OutfitManager>();
    auto usual = World::Current().Create("Usual"), hat = World::Current().Create("Hat");
    manager->defaultOutfit = usual;
    manager->outfits = {{"hat", hat}};
    Empty(2);
    EXPECT_TRUE(usual->IsActive() && !hat->IsActive());
    Carry(2, "hat");
    EXPECT_TRUE(!usual->IsActive() && hat->IsActive());
    Carry(2, "cape");  // there is no cape
    EXPECT_TRUE(!usual->IsActive() && hat->IsActive());
    Empty(2);
    EXPECT_TRUE(usual->IsActive() && !hat->IsActive());
}

TEST_F(CompanionsTest, TheWheelPlaysAGestureAndCloses) {
    auto wheel = hero.Owner().Add<EmoteWheel>();
    auto shown = World::Current().CreateInactive("Wheel");
    wheel->EmoteWheelUi = shown;
    wheel->emotes.resize(4);
    wheel->emotes[2].EmoteAnimationTriggerName = "Dance";
    wheel->emotes[2].EmoteAnimationLength = 2;
    wheel->ToggleWheel();
    EXPECT_TRUE(shown->IsActive());
    wheel->Choose(2);
    EXPECT_FALSE(shown->IsActive() || EmoteWheel::isEmoteWheelActive);
    input->ChangelMoveInput({0, 1});
    app.Advance(1s);
    wheel->Choose(2);
    app.Advance(1500ms);
    EXPECT_EQ(hero.animator->State(), "Dance") << "the second gesture ends with the first";
    EXPECT_LT(hero.Owner().Position().Length(), 0.2f);
    app.Advance(2s);
    EXPECT_GT(hero.Owner().Position().z, 1);

    wheel->Choose(2);
    wheel->SetEnabled(false);
    hero.Owner().SetPosition({});
    app.Advance(1s);
    EXPECT_GT(hero.Owner().Position().z, 1);
    wheel->SetEnabled(true);

    input->ChangelMoveInput({});
    wheel->Choose(2);
    app.Advance(1s);
    input->ChangelAimInput(true);
    app.Advance(2s);
    EXPECT_NE(hero.animator->State(), "Dance") << "the gesture goes on because he aims";
}

TEST_F(CompanionsTest, TheWheelIsOnlyOpenForWhoCanUseIt) {
    auto wheel = hero.Owner().Add<EmoteWheel>();
    wheel->ToggleWheel();
    app.Advance(40ms);
    EXPECT_TRUE(wheel->inEmoteWheel && Veltrane::UI::BackKeyHolds.Any());
    Input::Current().Tap(Key::Back);
    app.Advance(40ms);
    EXPECT_FALSE(wheel->inEmoteWheel || Veltrane::UI::BackKeyHolds.Any());

    Input::Current().Press(Key::W);
    app.Advance(40ms);
    wheel->ToggleWheel();
    app.Advance(40ms);
    EXPECT_TRUE(wheel->inEmoteWheel) << "who walks may open it";
    Input::Current().Press(Key::A);
    app.Advance(40ms);
    EXPECT_FALSE(wheel->inEmoteWheel) << "nobody could walk on";

    hero.isKnockedOver = true;
    wheel->ToggleWheel();
    EXPECT_FALSE(wheel->inEmoteWheel) << "who lies on the ground";
    hero.isKnockedOver = false;

    wheel->ToggleWheel();
    auto car = World::Current().Create("Car")->Add<VehicleSync>();
    car->_seats.resize(1);
    car->SeatAtOnce(*hero.Find<PlayerInteraction>());
    app.Advance(40ms);
    EXPECT_FALSE(wheel->inEmoteWheel);
    wheel->ToggleWheel();
    EXPECT_FALSE(wheel->inEmoteWheel);
}

TEST_F(CompanionsTest, AWaveIsSeenInAFight) {
    auto place = World::Current().CreateInactive("Fight");
    auto zone = place->Add<CombatZone>();
    MakeMind({0, 0, 30}, Kind::Boxer).Owner().SetParent(place);
    place->SetActive(true);
    CombatZone::CurrentZone = zone;
    auto wheel = hero.Owner().Add<EmoteWheel>();
    wheel->PlayEmote("Wave", 2, true);
    app.Advance(1s);
    EXPECT_TRUE(hero.Find<MMAModule>()->moduleEnabled);
    EXPECT_EQ(hero.animator->LayerWeight(2), 1);
    app.Advance(2s);
    EXPECT_EQ(hero.animator->LayerWeight(2), 0);
}

TEST_F(CompanionsTest, ADogStrollsUntilSomebodyComesTooNear) {
    auto &first = MakeWaypoint({30, 0, 0}), &second = MakeWaypoint({30, 0, 30});
    first.isCarWaypoint = second.isCarWaypoint = false;
    auto object = World::Current().Copy(*assets.LoadTemplate("People/Dog"));
    object->SetPosition({20, 0, 0});
    app.Advance(10s);
    auto& dog = *object->Find<AnimalController>();
    EXPECT_FALSE(dog.scared);
    hero.Owner().SetPosition(object->Position() - Vector3{1, 0, 0});
    app.Advance(1500ms);
    EXPECT_TRUE(dog.scared);
    EXPECT_GT(Between(dog, hero), 4);
    EXPECT_EQ(dog.agent->speed, 6);
}

/// Sounds play all the time, so the town is heard as soon as the setting is switched on.
TEST_F(CompanionsTest, SoundsPlayWhateverTheSettingIs) {
    auto player = World::Current().Create("Radio")->Add<AudioPlayer>();
    player->audioEntity.clip = std::make_shared<Clip>(std::vector<int16_t>(48000), 1, 48000);
    player->audioEntity.volume = -1;
    player->audioEntity.delay = 0.5f;
    Storage::Current().SetInt("AudioEnabled", 0);
    player->PlayAudio();
    ASSERT_TRUE(player->audioEntity.audioSource);
    EXPECT_FALSE(player->audioEntity.audioSource->IsPlaying());
    app.Advance(600ms);
    EXPECT_TRUE(player->audioEntity.audioSource->IsPlaying());
    EXPECT_EQ(player->audioEntity.audioSource->volume, 1);
}

/// For example the sea, when the player comes back to the beach.
TEST_F(CompanionsTest, WhatSoundsByItselfDoesSoWheneverItIsSwitchedOn) {
    auto object = World::Current().CreateInactive("Sea");
    auto& sea = *object->Add<AudioPlayer>();
    sea.playAutomatically = sea.audioEntity.loop = true;
    sea.audioEntity.clip = std::make_shared<Clip>(std::vector<int16_t>(48000), 1, 48000);
    for (int visit = 0; visit < 3; ++visit) {
        object->SetActive(true);
        app.Advance(40ms);
        EXPECT_TRUE(sea.audioEntity.audioSource && sea.audioEntity.audioSource->IsPlaying()) << visit;
        object->SetActive(false);
        app.Advance(40ms);
        EXPECT_FALSE(sea.audioEntity.audioSource->IsPlaying()) << visit;
    }
}

TEST_F(CompanionsTest, ADiamondIsTakenOnceByWhoeverComesNear) {
    Ref<SceneObject> drop = World::Current().Copy(*assets.LoadTemplate("DroppedRubin"));
    drop->SetPosition({6, 0.5f, 0});
    app.Advance(2s);
    EXPECT_EQ(Balances::RedDiamondsAmount, 0);
    hero.Owner().SetPosition({4, 0, 0});
    app.Advance(500ms);
    EXPECT_EQ(Balances::RedDiamondsAmount, 0);  // the diamond is still on its way
    app.Advance(2s);
    EXPECT_EQ(Balances::RedDiamondsAmount, 1);
    EXPECT_FALSE(drop->IsActive());
    app.Advance(10s);
    EXPECT_FALSE(drop) << "those that were taken pile up";
}

TEST_F(CompanionsTest, WhatIsFarIsSwitchedOff) {
    auto parent = World::Current().CreateInactive("Things");
    auto activator = parent->Add<DynamicActivator>();
    activator->getAllChildren = true;
    auto near = World::Current().Create("Near", parent), far = World::Current().Create("Far", parent),
         gone = World::Current().Create("Gone", parent);
    far->SetPosition({150, 0, 0});
    gone->SetPosition({150, 0, 0});
    parent->SetActive(true);
    app.Advance(20ms);
    gone->SetParent(nullptr);
    app.Advance(1500ms);
    EXPECT_TRUE(near->IsActive() && gone->IsActive() && !far->IsActive());
    hero.Owner().SetPosition({120, 0, 0});
    app.Advance(1500ms);
    EXPECT_TRUE(!near->IsActive() && far->IsActive());

    parent->SetActive(false);
    parent->SetActive(true);
    hero.Owner().SetPosition({0, 0, 0});
    app.Advance(1500ms);
    EXPECT_TRUE(near->IsActive() && !far->IsActive());
}

}  // namespace
}  // namespace Game
