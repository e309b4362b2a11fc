#include "game/multiplayer/ItemShop.h"
#include "game/multiplayer/SlotMachineManager.h"
#include "game/multiplayer/TPCharacterController.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "platform/canvas/Button.h"
#include "platform/canvas/TextBox.h"
#include "platform/physics/Walker.h"
#include "platform/render/Camera.h"
#include "sdk/ui/StandardWindow.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

/// A slot machine, its window, and a player who walks up to it.
class SlotMachineTest : public GameTest {
protected:
    SlotMachineTest() {
        auto object = World::Current().Create("Machine");
        auto zone = object->Add<Collider>();
        zone->isZone = true;
        zone->size = {2, 2, 2};
        zone->Reshape();
        machine = object->Add<SlotMachineManager>();
        machine->symbols = {"bell"};
        machine->reelImages.resize(3);
        machine->prizes = {{"Bells", "bell", 300, 20}, {"Stars", "star", 900, 50}};

        auto parent = &MakeWindow<Veltrane::UI::StandardWindow>("Slot machine").Owner();
        for (auto part : {"Panel", "Content", "Machine"}) parent = World::Current().Create(part, parent);
        close = World::Current().Create("Close", parent->Parent()->Parent())->Add<Button>();
        bet = World::Current().Create("Value", World::Current().Create("Bet", parent))->Add<TextBox>();
        win = World::Current().Create("Value", World::Current().Create("Last win", parent))->Add<TextBox>();

        auto ground = World::Current().Create("Ground");
        ground->SetPosition({0, -0.5f, 0});
        auto solid = ground->Add<Collider>();
        solid->size = {30, 1, 30};
        solid->Reshape();
        player = World::Current().Create("Player");
        player->SetTag("Player");
        player->Add<Walker>();
        player->Add<TPCharacterController>();
        player->Add<PlayerInventoryModule>();
        app.Advance(200ms);
    }
    void Press(Key key) {
        Input::Current().Tap(key);
        app.Advance(100ms);
    }
    bool IsInShop() const { return player->Find<PlayerInventoryModule>()->inShop; }

    Ref<SlotMachineManager> machine;
    Ref<TextBox> bet, win;
    Ref<Button> close;
    Ref<SceneObject> player;
};

TEST_F(SlotMachineTest, BetsGoRoundAndThreeEqualSymbolsPay) {
    ASSERT_TRUE(SlotMachineManager::InReach());
    Press(Key::F);
    EXPECT_TRUE(machine->usingSlotMachine && IsInShop());
    std::vector<std::string> bets;
    for (auto key : {Key::Space, Key::Space, Key::Space, Key::Tab}) {
        Press(key);
        bets.push_back(bet->Text());
    }
    EXPECT_EQ(bets, (std::vector<std::string>{"$100", "$150", "$50", "$150"}));

    Press(Key::Enter);
    EXPECT_TRUE(machine->isSpinning);
    Press(Key::Back);
    EXPECT_TRUE(machine->usingSlotMachine);  // he can't leave before the machine has stopped
    EXPECT_TRUE(Veltrane::UI::BackKeyHolds.Any() && !close->IsInteractable());
    app.Advance(5s);
    EXPECT_FALSE(Veltrane::UI::BackKeyHolds.Any() || !close->IsInteractable());
    EXPECT_FALSE(machine->isSpinning);
    EXPECT_EQ(win->Text(), "$300");
}

TEST_F(SlotMachineTest, IgnoresKeysBeneathTheTestersOverlay) {
    Press(Key::F);
    auto overlay = World::Current().CreateInactive("Overlay");
    overlay->Add<EventSystem>()->takesOver = true;
    overlay->SetActive(true);
    for (auto key : {Key::Space, Key::Enter, Key::F}) Press(key);
    EXPECT_EQ(bet->Text(), "$50");
    EXPECT_TRUE(machine->usingSlotMachine && !machine->isSpinning);
}

TEST_F(SlotMachineTest, WhoWalksAwayHasLeftTheMachine) {
    Press(Key::F);
    player->SetPosition({9, 0, 0});
    app.Advance(500ms);
    EXPECT_FALSE(machine->usingSlotMachine || machine->inTrigger || IsInShop());
}

TEST_F(SlotMachineTest, WhatIsSwitchedOffLetsThePlayerGo) {
    auto& object = machine->Owner();
    Press(Key::F);
    Press(Key::Enter);
    object.SetActive(false);
    EXPECT_FALSE(IsInShop());
    object.SetActive(true);
    app.Advance(100ms);
    EXPECT_EQ(SlotMachineManager::InReach(), machine.Get());
    EXPECT_FALSE(machine->isSpinning || Veltrane::UI::BackKeyHolds.Any());

    object.Add<ItemShopInteraction>();
    app.Advance(100ms);
    EXPECT_TRUE(IsInShop());
    object.SetActive(false);
    EXPECT_FALSE(IsInShop());
}

TEST_F(SlotMachineTest, HintsFaceTheCamera) {
    auto& camera = World::Current().Create("Camera")->Add<Camera>()->Owner();
    camera.SetRotation(Quaternion::FromEuler({10, 70, 0}));
    auto shop = machine->Owner().Add<ItemShopInteraction>();
    machine->interactUI = World::Current().Create("Hint of the machine");
    shop->interactUI = World::Current().Create("Hint of the shop");
    app.Advance(100ms);
    EXPECT_EQ(machine->interactUI->Rotation(), camera.Rotation());
    EXPECT_EQ(shop->interactUI->Rotation(), camera.Rotation());
}

TEST_F(SlotMachineTest, WithoutSymbolsItDoesntTurn) {
    machine->symbols.clear();
    machine->SpinReels();
    EXPECT_FALSE(machine->isSpinning);
}

}  // namespace
}  // namespace Game
