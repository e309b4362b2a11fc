#include "game/master/Packets.h"
#include "game/multiplayer/BSystemUI.h"
#include "game/multiplayer/DoorManager.h"
#include "game/multiplayer/IslandKeeper.h"
#include "game/multiplayer/PropertyArea.h"
#include "game/multiplayer/RunLocalHostManager.h"
#include "game/multiplayer/TPCharacterController.h"
#include "game/multiplayer/UICategory.h"
#include "game/multiplayer/UIPlayerInventory.h"
#include "game/multiplayer/UIServerList.h"
#include "game/world/companions/Companion.h"
#include "platform/canvas/Canvas.h"
#include "platform/canvas/Rectangle.h"
#include "platform/device/Screen.h"
#include "platform/physics/Walker.h"
#include "platform/render/Camera.h"
#include "platform/sounds/SoundSource.h"
#include "tests/game/multiplayer/Builder.h"

namespace Game {
namespace {

TEST(BuildingTest, WallsStandOnTheEdgesOfFloors) {
    Builder anna;
    anna.Session().Host();
    anna.app.Advance(100ms);
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Wall"));
    anna.Click();
    EXPECT_TRUE(Builder::Built("Wall").empty());  // a wall can't stand on the bare ground
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Floor"));
    anna.Click();
    anna.app.Advance(100ms);
    ASSERT_EQ(Builder::Built("Floor").size(), 1u);
    auto floor = Builder::Built("Floor")[0];
    EXPECT_NEAR(floor.y, 0.08f, 0.001f);
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Wall"));
    anna.Click();
    anna.app.Advance(100ms);
    ASSERT_EQ(Builder::Built("Wall").size(), 1u);
    auto wall = Builder::Built("Wall")[0] - floor;
    EXPECT_NEAR(wall.y, 2.08f, 0.001f);
    EXPECT_NEAR(std::abs(wall.x) + std::abs(wall.z), 1.92f, 0.001f);
    anna.Click();  // refused: a wall already stands there
    anna.app.Advance(100ms);
    EXPECT_EQ(Builder::Built("Wall").size(), 1u);
}

TEST(BuildingTest, SuccessIsNotToldAsAnObstacle) {
    Builder anna;
    anna.Session().Host();
    anna.app.Advance(100ms);
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Floor"));
    auto& hint = BSystem::Instance->Get()->hint;
    auto& eye = *World::Current().FindByName("Eye");
    anna.Click();
    anna.app.Advance(100ms);
    EXPECT_FALSE(*BSystem::canPlace);
    EXPECT_EQ(hint, "");
    anna.Click();
    EXPECT_EQ(hint, "friends/floor_here");
    eye.SetPosition({30, 4, -6});
    anna.app.Advance(100ms);
    anna.Click();
    anna.app.Advance(100ms);
    EXPECT_EQ(hint, "");
    eye.SetPosition({0, 4, -6});  // looks at the place of the first piece
    anna.app.Advance(100ms);
    EXPECT_EQ(hint, "friends/floor_here");
}

TEST(BuildingTest, WhoIsInHisOwnWayIsTold) {
    Builder anna;
    anna.Session().Host();
    anna.app.Advance(100ms);
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Floor"));
    anna.Click();
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Wall"));
    anna.app.Advance(100ms);
    auto& hint = BSystem::Instance->Get()->hint;
    EXPECT_EQ(hint, "");
    auto wall = *BSystem::position;
    IslandPlayer::Local->Get()->Owner().SetPosition({wall.x, 0.2f, wall.z});
    anna.app.Advance(100ms);
    EXPECT_EQ(hint, "friends/in_own_way");
    auto other = World::Current().CreateInactive("Somebody else");
    other->SetLayer(Layers::ByName("Player"));
    other->SetPosition(wall);
    other->Add<Collider>();
    other->SetActive(true);
    anna.app.Advance(100ms);
    EXPECT_EQ(hint, "friends/no_room");
}

TEST(BuildingTest, TwoCantBuildInOnePlaceAtOnce) {
    Builder anna;
    anna.Session().Host();
    anna.app.Advance(100ms);
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Wall"));
    BSystem::position = Vector3{0, 2.1f, 5};
    BSystem::OnPlaceRequestAction.Raise();
    BSystem::OnPlaceRequestAction.Raise();
    anna.app.Advance(100ms);
    EXPECT_EQ(Builder::Built("Wall").size(), 1u);
}

TEST(BuildingTest, NothingIsBuiltIntoAnybody) {
    Builder anna;
    anna.Session().Host();
    anna.app.Advance(100ms);
    auto& player = IslandPlayer::Local->Get()->Owner();
    for (auto high : {0.9f, 0.98f, 1.5f}) {
        anna.Build("Floor", {0, high, 0});
        EXPECT_TRUE(Builder::Built("Floor").empty()) << high;
    }
    anna.Build("Wall", {0, 2.08f, 0});
    EXPECT_TRUE(Builder::Built("Wall").empty());
    for (auto high : {0.08f, 0.3f, 0.4f}) {
        anna.Build("Floor", {0, high, 0});
        ASSERT_EQ(Builder::Built("Floor").size(), 1u) << high;
        player.Find<Walker>()->Move({0, -0.01f, 0});
        EXPECT_NEAR(player.Position().y, high + 0.08f, 0.05f) << "it lifts him";
        World::Current().FindAny<PlaceableObject>()->Owner().DestroyNow();
        player.SetPosition({0, 0, 0});
    }
    anna.Build("Floor", {0, 0.08f, 0});
    player.SetPosition({1, -50, 1});  // below the ground
    anna.app.Advance(100ms);
    EXPECT_NEAR(player.Position().y, 0.16f, 0.05f);
}

TEST(BuildingTest, NobodyBuildsOnAPlotThatAnotherPlayerHas) {
    OtherProgram other([] {
        Builder host;
        host.Session().Host();
        host.app.Advance(1500ms);
        EXPECT_EQ(Builder::Built("Floor").size(), 3u);
        host.Build("Floor", {20, 0.08f, 12});
        EXPECT_EQ(Builder::Built("Floor").size(), 3u) << "that is the guest's";
        host.app.Advance(1s);
    });
    Builder guest;
    guest.Session().Join();
    guest.app.Advance(300ms);
    ASSERT_TRUE(guest.Session().HasJoined());
    guest.Build("Floor", {20, 0.08f, 0});    // the host's plot
    guest.Build("Floor", {20, 0.08f, 12});   // the guest's own plot
    guest.Build("Floor", {20, 0.08f, -12});  // a plot without an owner
    guest.Build("Floor", {8, 0.08f, 0});     // outside all plots
    guest.app.Advance(1s);
    EXPECT_EQ(Builder::Built("Floor").size(), 3u);
}

TEST(BuildingTest, WhoComesBackGetsHisPlotAgain) {
    struct Doorkeeper : Admission {
        void OnClientConnected(platform::Session& session, Client& client) override {
            constexpr int32_t Accounts[] = {8, 9, 10, 11, 8, 8};
            client.account = Accounts[client.number - 1];
            session.Admit(client);
        }
    };
    OtherProgram other([] {
        Builder host;
        host.Session().Owner().Add<Doorkeeper>();
        host.Session().Host();
        // On plot 2. Guests still get this plot, because its last owner hasn't built the floor.
        PlaceableObject::Place(0, "Floor", {20, 0.08f, -16}, {});
        host.app.Advance(5s);
    });
    Builder guest;
    auto visits = 0;
    for (auto plot : {1, 2, 2, -1, 1, 1}) {
        guest.Session().Join();
        guest.app.Advance(500ms);
        ASSERT_TRUE(guest.Session().HasJoined());
        ++visits;
        EXPECT_EQ(IslandPlayer::Local->Get()->plot, plot) << visits;
        if (visits == 1) guest.Build("Floor", {20, 0.08f, 12});   // on plot 1
        if (visits == 3) guest.Build("Floor", {20, 0.08f, -12});  // on plot 2
        guest.network.isCut = visits == 5;  // the host notices only after some seconds that he has left
        guest.Session().Stop();
        guest.network.isCut = false;
        guest.app.Advance(200ms);
    }
}

TEST(BuildingTest, NobodyBuildsInTheHouseOfAnAbsentFriend) {
    Builder host;
    host.Session().Host();
    host.app.Advance(100ms);
    PlaceableObject::Place(8, "Floor", {20, 0.08f, 12}, {});  // on plot 1
    host.Build("Wall", {20, 2.08f, 13.92f});
    EXPECT_EQ(Builder::Built("Wall").size(), 0u);
    host.Build("Wall", {20, 2.08f, -12});  // on plot 2, which is free
    EXPECT_EQ(Builder::Built("Wall").size(), 1u);
    PlaceableObject::Place(8, "Floor", {20, 0.08f, -12}, {});
    host.Build("Wall", {20, 2.08f, -8});
    EXPECT_EQ(Builder::Built("Wall").size(), 2u) << "in his own house, where the friend has helped";
}

/// For example, furniture may stand in an open front. This test uses a floor instead of furniture.
TEST(BuildingTest, EscapeReturnsAWallWithSomethingInItsPlace) {
    Builder host;
    host.Session().Host();
    host.app.Advance(100ms);
    PlaceableObject::Place(0, "Floor", {0, 1, 5}, {});
    BSystem::_editTarget = PlaceableObject::Place(0, "Wall", {0, 2.08f, 5}, {})->Find<PlaceableObject>();
    BSystem::TakeBack();
    EXPECT_EQ(Builder::Built("Wall").size(), 0u);
    BSystem::LetGo();
    EXPECT_EQ(Builder::Built("Wall").size(), 1u);
}

TEST(BuildingTest, EscapeReturnsWhatStoodInADoorway) {
    Builder host;
    host.Session().Host();
    PlaceableObject::Place(0, "Door", {0, 2.08f, 0}, {});
    host.app.Advance(500ms);  // the player stands in the doorway, so the door is open
    BSystem::_editTarget = PlaceableObject::Place(0, "Floor", {0, 1, 0}, {})->Find<PlaceableObject>();
    BSystem::TakeBack();
    host.Session().Player()->SetPosition({0, 0, 9});
    host.app.Advance(500ms);
    BSystem::LetGo();
    EXPECT_EQ(Builder::Built("Floor").size(), 1u);
}

TEST(BuildingTest, WhatIsRemovedInTheMenuIsGone) {
    Builder host;
    host.Session().Host();
    host.app.Advance(100ms);
    auto menu = World::Current().CreateInactive("Menu");
    auto button = menu->Add<Button>();
    menu->Add<BSystemUI>()->_clearPlaceableButton = button;
    menu->SetActive(true);
    BSystem::_editTarget = PlaceableObject::Place(0, "Wall", {0, 2.08f, 5}, {})->Find<PlaceableObject>();
    BSystem::TakeBack();
    BSystem::position = Vector3{0, 2.08f, 0};
    BSystem::canPlace = true;
    BSystem::Instance->Get()->Place();  // the host refuses, because somebody stands there
    button->Clicked.Raise();
    EXPECT_FALSE(IslandPlayer::Local->Get()->Taken());
}

/// Always gives a guest the same account, however often he joins.
struct KnowsGuest : Admission {
    void OnClientConnected(platform::Session& session, Client& client) override {
        client.account = 8;
        session.Admit(client);
    }
};

TEST(BuildingTest, WhoLeavesWithAPieceInHisHandLosesItOnlyOnPurpose) {
    OtherProgram other([] {
        Builder host;
        host.Session().Owner().Add<KnowsGuest>();
        host.Session().Host();
        host.app.Advance(1600ms);
        host.Session().Player()->SetPosition({20, 0, 13.92f});  // the guest has just taken the wall there
        host.app.Advance(4s);
    });
    Builder guest;
    auto visit = [&] {
        guest.Session().Join();
        guest.app.Advance(500ms);
        return Builder::Built("Wall").size();
    };
    auto takeWall = [] {
        for (auto piece : World::Current().FindAll<PlaceableObject>()) BSystem::_editTarget = piece;
        BSystem::TakeBack();
    };
    auto leaveWithWall = [&](const char* chosenInstead) {
        takeWall();
        guest.app.Advance(500ms);
        EXPECT_EQ(Builder::Built("Wall").size(), 0u);
        if (chosenInstead) BSystem::Choose(PlaceableSO::GetPlaceableSO(chosenInstead));
        guest.app.Advance(200ms);
        guest.Session().Stop();
        guest.app.Advance(200ms);
        BSystem::Choose(nullptr);
    };
    EXPECT_EQ(visit(), 0u);
    guest.Build("Wall", {20, 2.08f, 13.92f});
    for (auto again : {false, true}) {
        takeWall();
        BSystem::LetGo();  // before the host has answered
        if (again) takeWall();
        guest.app.Advance(500ms);
        EXPECT_FALSE(*BSystem::currentPlaceableSO);
        EXPECT_EQ(Builder::Built("Wall").size(), 1u);
    }
    leaveWithWall(nullptr);
    EXPECT_EQ(visit(), 1u);
    leaveWithWall("Door");
    EXPECT_EQ(visit(), 0u);
}

TEST(BuildingTest, WhatReturnsAtEscapeIsNotLostByBuildingAtOnce) {
    OtherProgram other([] {
        Builder host;
        host.Session().Owner().Add<KnowsGuest>();
        host.Session().Host();
        host.app.Advance(5s);
    });
    Builder guest;
    guest.Session().Join();
    guest.app.Advance(500ms);
    guest.Build("Wall", {20, 2.08f, 13.92f});
    BSystem::_editTarget = World::Current().FindAny<PlaceableObject>();
    BSystem::TakeBack();
    BSystem::LetGo();  // before the host has answered
    guest.Build("Floor", {20, 0.08f, 12});
    guest.app.Advance(500ms);
    EXPECT_EQ(Builder::Built("Floor").size(), 1u);
    EXPECT_EQ(Builder::Built("Wall").size(), 1u);
    guest.Build("Wall", {20, 2.08f, 10.08f});
    for (auto escapes : {true, false}) {
        auto walls = World::Current().FindAll<PlaceableObject>();
        std::erase_if(walls, [](auto piece) { return piece->placeableSOUniqueName != "Wall"; });
        ASSERT_EQ(walls.size(), 2u);
        for (auto wall : {walls[0], walls[1], walls[0]}) {
            if (escapes) BSystem::LetGo();
            BSystem::_editTarget = wall;
            BSystem::TakeBack();
        }
        BSystem::Choose(PlaceableSO::GetPlaceableSO("Floor"));
        guest.app.Advance(500ms);
        EXPECT_EQ(Builder::Built("Wall").size(), 2u) << "the host has put both back";
        BSystem::Choose(nullptr);
    }
}

/// The host leaves his island while a guest is there, and comes back.
TEST(BuildingTest, TheIslandKeepsWhatAGuestHasBuiltAndCarries) {
    OtherProgram other([] {
        Builder host;
        auto begin = [&] {
            host.Session().Owner().Add<KnowsGuest>();
            host.Session().Owner().Add<IslandKeeper>();
            host.Session().Host();
            host.app.Advance(100ms);
        };
        begin();
        ItemDrop::Place({"nail", 0}, 5, {1, 0, 0}, {});
        host.app.Advance(2s);
        EXPECT_FALSE(World::Current().FindAny<ItemDrop>());
        World::Current().LoadNow("Yard");
        begin();
        auto nails = World::Current().FindAny<ItemDrop>();
        ASSERT_TRUE(nails);
        EXPECT_EQ(nails->GetInfoText(), "nail (5)");
        ASSERT_EQ(Builder::Built("Floor").size(), 1u);
        EXPECT_EQ(World::Current().FindAny<PlaceableObject>()->ownerId, 8);
        EXPECT_EQ(Builder::Built("Wall").size(), 1u) << "the guest held it in his hand";
        EXPECT_EQ((*PropertyArea::properties)[1]->ownerId, 8);
    });
    Builder guest;
    guest.Session().Owner().Add<IslandKeeper>();
    guest.Session().Join();
    guest.app.Advance(1s);
    ASSERT_TRUE(guest.Session().HasJoined());
    Input::Current().Tap(Key::F);
    guest.Build("Floor", {20, 0.08f, 12});
    guest.Build("Wall", {20, 2.08f, 13.92f});
    for (auto piece : World::Current().FindAll<PlaceableObject>()) BSystem::_editTarget = piece;
    BSystem::TakeBack();
    guest.app.Advance(2s);
    World::Current().LoadNow("Yard");
    EXPECT_FALSE(Storage::Current().Has("IslandPieces")) << "he has built nothing on his own island";
}

TEST(BuildingTest, SoundsArriveAtThePlayersOwnFigure) {
    OtherProgram other([] {
        Builder host;
        host.Session().Host();
        host.app.Advance(1s);
    });
    Builder guest;
    guest.Session().Join();
    guest.app.Advance(500ms);
    EXPECT_EQ(World::Current().FindAll<IslandPlayer>().size(), 2u);
    auto ears = World::Current().FindAll<Ears>();
    ASSERT_EQ(ears.size(), 1u);
    EXPECT_EQ(&ears.front()->Owner(), &IslandPlayer::Local->Get()->Owner());
}

TEST(BuildingTest, WhoSetAPieceOrTheHostTakesItBack) {
    OtherProgram other([] {
        Builder host;
        host.Session().Host();
        host.app.Advance(100ms);
        host.Build("Floor", {0, 0.08f, 4});
        host.app.Advance(1600ms);
        EXPECT_EQ(Builder::Built("Floor").size(), 1u);
        EXPECT_EQ(Builder::Built("Wall").size(), 1u);
        host.app.Advance(1s);
        EXPECT_EQ(Builder::Built("Wall").size(), 0u);
        for (auto piece : World::Current().FindAll<PlaceableObject>()) BSystem::_editTarget = piece;
        BSystem::TakeBack();
        host.app.Advance(500ms);
        EXPECT_EQ(Builder::Built("Floor").size(), 0u);
    });
    Builder guest;
    guest.Session().Join();
    guest.app.Advance(1s);
    auto& eye = *World::Current().FindByName("Eye");
    eye.SetPosition({0, 4, -2});
    Input::Current().Tap(Key::E);  // the host's piece
    guest.app.Advance(200ms);
    EXPECT_FALSE(*BSystem::currentPlaceableSO);
    guest.Build("Wall", {0, 2.08f, 8});
    guest.app.Advance(500ms);
    ASSERT_EQ(Builder::Built("Wall").size(), 1u);
    eye.SetPosition({0, 3, 6});
    Input::Current().Tap(Key::E);
    guest.app.Advance(500ms);
    EXPECT_EQ(*BSystem::currentPlaceableSO, PlaceableSO::GetPlaceableSO("Wall")) << "in his hand again";
    guest.app.Advance(1s);
    EXPECT_EQ(Builder::Built("Floor").size(), 0u);
}

/// The host builds the door before the guest comes. The guest walks through it, then stands in the doorway
/// while the host walks through.
TEST(BuildingTest, DoorsLetHostAndGuestThroughOnBothScreens) {
    const Vector3 doorway{0, 0.1f, 12};
    auto isOpen = [] { return World::Current().FindAny<DoorManager>()->isDoorOpen; };
    auto walkThrough = [&](Builder& own) {  // takes two seconds
        auto& player = *own.Session().Player();
        player.SetPosition(doorway - Vector3{0, 0, 4});
        for (int i = 0; i < 100; ++i) {
            player.Find<Walker>()->Move({0, 0, 0.08f});
            own.app.Advance(20ms);
        }
        EXPECT_LT((player.Position() - doorway - Vector3{0, 0, 4}).Length(), 0.2f);
    };
    OtherProgram other([&] {
        Builder host;
        host.Session().Host();
        PlaceableObject::Place(0, "Door", {0, 2.08f, doorway.z}, {});
        host.app.Advance(2s);
        EXPECT_FALSE(isOpen());
        host.app.Advance(1s);
        EXPECT_TRUE(isOpen()) << "for the guest";
        host.app.Advance(1s);
        EXPECT_FALSE(isOpen());
        host.app.Advance(500ms);
        EXPECT_TRUE(isOpen());
        walkThrough(host);
        host.app.Advance(1s);
    });
    Builder guest;
    guest.app.Advance(1s);
    guest.Session().Join();
    guest.app.Advance(1s);
    ASSERT_TRUE(guest.Session().HasJoined());
    walkThrough(guest);
    EXPECT_FALSE(isOpen());
    guest.Session().Player()->SetPosition(doorway);
    guest.app.Advance(3s);
    EXPECT_EQ(guest.Session().Player()->Position(), doorway) << "the host has pushed him";
    EXPECT_TRUE(isOpen());
    guest.Session().Player()->SetPosition({});
    guest.app.Advance(200ms);
    EXPECT_FALSE(isOpen());
}

TEST(BuildingTest, GuestsBuildAtThePaceOfAHand) {
    OtherProgram other([] {
        Builder host;
        host.Session().Host();
        host.app.Advance(3s);
        EXPECT_LT(Builder::Built("Floor").size(), 10u);
    });
    Builder guest;
    guest.Session().Join();
    guest.app.Advance(1s);
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Floor"));
    for (int i = 0; i < 400; ++i) {
        BSystem::position = Vector3{-5.0f * (i % 5), 5.0f * (i / 5 % 5) + 3, 5.0f * (i / 25)};
        BSystem::OnPlaceRequestAction.Raise();
    }
    guest.app.Advance(1s);
    auto count = Builder::Built("Floor").size();
    EXPECT_GT(count, 2u);
    EXPECT_LT(count, 10u);
}

/// In this scene nobody gets a player object, and no object is called an island.
TEST(BuildingTest, GuestsOfAnyHostSeeWhatStandsAndLiesThere) {
    constexpr auto Kind = "Game.CustomNetManager";
    OtherProgram other([] {
        Builder host(Kind);
        host.Session().Host();
        PlaceableObject::Place(0, "Floor", {8, 0.08f, 0}, {});
        World::Current().Create("Shelf")->Add<ItemSpawner>()->itemSO = "nail";
        host.app.Advance(2s);
    });
    Builder guest(Kind);
    World::Current().Create("Islands")->Add<UIServerList>()->Connect("127.0.0.1:7777");
    guest.app.Advance(1s);
    EXPECT_TRUE(guest.Session().HasJoined());
    EXPECT_EQ(Builder::Built("Floor").size(), 1u);
    EXPECT_TRUE(World::Current().FindAny<ItemDrop>());
}

TEST(BuildingTest, FriendsSeeWhatOneBuildsAndTakes) {
    OtherProgram other([] {
        Builder host;
        host.Session().Host();
        ItemDrop::Place({"nail", 0}, 5, {1, 0, 0}, {});
        host.app.Advance(3s);
        EXPECT_EQ(Builder::Built("Floor").size(), 1u);
        EXPECT_EQ(World::Current().FindAny<PlaceableObject>()->ownerId, 1);
        EXPECT_FALSE(World::Current().FindAny<ItemDrop>());
        host.app.Advance(500ms);
    });
    Builder guest;
    guest.Session().Join();
    guest.app.Advance(1s);
    ASSERT_TRUE(guest.Session().HasJoined());
    EXPECT_EQ(*PropertyArea::myIndex, 1);  // the host has the first plot
    auto drop = World::Current().FindAny<ItemDrop>();
    ASSERT_TRUE(drop);
    EXPECT_EQ(drop->GetInfoText(), "nail (5)");
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Floor"));
    guest.Click();
    Input::Current().Tap(Key::F);
    guest.app.Advance(1s);
    EXPECT_EQ(Builder::Built("Floor").size(), 1u);
    EXPECT_FALSE(World::Current().FindAny<ItemDrop>());
    EXPECT_EQ(guest.Bag().slots[4].amount, 5);
    IslandPlayer::Local->Get()->Move(4, 9);
    guest.app.Advance(500ms);
    EXPECT_EQ(guest.Bag().slots[4].amount, 0);
    EXPECT_EQ(guest.Bag().slots[9].amount, 5);
}

TEST(BuildingTest, FriendsSeeWhatOneWearsAndHoldsAndWhoFollowsHim) {
    OtherProgram other([] {
        Builder host;
        host.Session().Host();
        host.app.Advance(1s);
        auto& slots = host.Bag().slots;
        slots[Inventory::HandSlot] = {{"lamp", 0}, 1};
        slots[Inventory::OutfitSlot] = {{"hat", 0}, 1};
        slots[Inventory::CompanionSlot] = {{"whistle", 0}, 1};
        host.app.Advance(2s);
        for (auto& slot : slots) slot.amount = 0;
        host.app.Advance(1s);
        slots[Inventory::CompanionSlot].amount = 1;
        host.app.Advance(1500ms);
    });
    Builder guest;
    guest.Session().Join();
    auto expect = [](size_t count) {
        EXPECT_EQ(World::Current().FindAll<Companion>().size(), count);
        size_t hats = 0, lamps = 0;
        for (auto player : World::Current().FindAll<IslandPlayer>()) {
            hats += player->Owner().FindChild("Hat")->IsActive();
            lamps += player->Owner().FindChild("Lamp in hand(Clone)") != nullptr;
        }
        EXPECT_EQ(hats, count);
        EXPECT_EQ(lamps, count);
    };
    guest.app.Advance(2500ms);
    ASSERT_TRUE(guest.Session().HasJoined());
    expect(1);
    guest.app.Advance(1s);
    expect(0);
    guest.app.Advance(1s);
    EXPECT_EQ(World::Current().FindAll<Companion>().size(), 1u);
}

TEST(BuildingTest, WhatFindsNoRoomInTheBagStaysThere) {
    Builder anna;
    anna.Session().Host();
    anna.app.Advance(100ms);
    for (auto i = Inventory::FirstOfBag; i < anna.Bag().slots.size(); ++i)
        anna.Bag().slots[i] = {{"lamp", 0}, 1};
    auto drop = Ref(ItemDrop::Place({"nail", 0}, 5, {1, 0, 0}, {}));
    auto take = [&] {
        Input::Current().Tap(Key::F);
        anna.app.Advance(100ms);
    };
    take();
    ASSERT_TRUE(drop && drop->IsActive());
    EXPECT_EQ(drop->amount, 5);
    anna.Bag().slots[7].amount = 0;
    take();
    EXPECT_FALSE(drop);
    EXPECT_EQ(anna.Bag().slots[7].amount, 5);
}

TEST(BuildingTest, TheKeyInTheBagPutsThingsWhereTheyAreWorn) {
    Builder anna;
    anna.Session().Host();
    anna.app.Advance(100ms);
    auto window = World::Current().CreateInactive("Bag");
    auto slots = World::Current().Create("Slots", window);
    auto bag = window->Add<UIPlayerInventory>();
    bag->groups = {slots};
    bag->nameText = World::Current().Create("Name", window)->Add<TextBox>();
    bag->useButton = World::Current().Create("Use", window)->Add<Button>();
    auto slot = World::Current().Create("5", slots)->Add<Button>();
    window->SetActive(true);
    auto& held = anna.Bag().slots;
    for (auto [name, place] : {std::pair("lamp", Inventory::HandSlot),
                               {"hat", Inventory::OutfitSlot},
                               {"whistle", Inventory::CompanionSlot}}) {
        held[5] = {{name, 0}, 1};
        anna.app.Advance(100ms);
        slot->Clicked.Raise();
        ASSERT_TRUE(bag->useButton->Owner().IsActive());
        bag->useButton->Clicked.Raise();
        anna.app.Advance(100ms);
        EXPECT_EQ(held[place].item, Item(name, 0));
        EXPECT_FALSE(bag->useButton->Owner().IsActive());
    }
}

TEST(BuildingTest, TheHostMayStopWhenAGuestLeaves) {
    OtherProgram other([] {
        Builder host;
        host.Session().Host();
        auto hasLeft = false;
        CustomNetworkManager::Instance->Get()->PlayerLeaves.Add([&](Client&) {
            hasLeft = true;
            host.Session().Stop();
        });
        host.app.Advance(3s);
        EXPECT_TRUE(hasLeft);
        EXPECT_TRUE(host.Session().Clients().empty());
        EXPECT_TRUE(host.Session().Host());
    });
    Builder guest;
    guest.Session().Join();
    guest.app.Advance(1s);
    EXPECT_TRUE(guest.Session().HasJoined());
    guest.Session().Stop();
    guest.app.Advance(1s);
}

using PropertyAreaTest = GameTest;

TEST_F(PropertyAreaTest, AreasStandInTheOrderOfTheScene) {
    auto plots = World::Current().Create("Plots");
    std::vector<PropertyArea*> areas;
    for (auto name : {"0", "1", "2"})
        areas.push_back(World::Current().CreateInactive(name, plots)->Add<PropertyArea>());
    for (auto i : {2u, 0u, 1u}) {
        areas[i]->Owner().SetActive(true);
        app.Advance(20ms);
    }
    EXPECT_EQ(*PropertyArea::properties, areas);
    EXPECT_EQ(areas[2]->index, 0);  // it was the first plot at that time
    EXPECT_EQ(areas[1]->index, 1);
}

TEST_F(PropertyAreaTest, ItsMarkShowsFromAfar) {
    World::Current().Create("Eye")->Add<Camera>();
    auto player = World::Current().Create("Player");
    player->Add<TPCharacterController>();
    auto area = World::Current().Create("Plot")->Add<PropertyArea>();
    auto waypoint = World::Current().Create("Way")->Add<UIWaypoint>();
    waypoint->mark = World::Current().Create("Mark");
    Rectangle::Of(*waypoint->mark).SetSize({40, 20});
    waypoint->_text = World::Current().Create("Text", waypoint->mark.Get())->Add<TextBox>();
    auto showsAt = [&](int32_t index, Vector3 place) {
        PropertyArea::myIndex = index;
        area->Owner().SetPosition(place);
        app.Advance(40ms);
        return waypoint->mark->IsActive();
    };
    EXPECT_FALSE(showsAt(-1, {0, 0, 20}));
    EXPECT_FALSE(showsAt(1, {0, 0, 20}));  // there is no plot with this index
    EXPECT_FALSE(showsAt(0, {0, 0, 10.9f}));
    EXPECT_TRUE(showsAt(0, {0, 0, 11}));
    EXPECT_EQ(waypoint->_text->Text(), "<color=#aaa>[11m]</color>");
    auto width = Screen::Current().Size().x;
    EXPECT_NEAR(waypoint->mark->Position().x, width / 2, 1);
    // Behind the camera: the mark is at the edge towards which the player has to turn.
    EXPECT_TRUE(showsAt(0, {-5, 0, -20}));
    EXPECT_NEAR(waypoint->mark->Position().x, 20, 1);
    EXPECT_TRUE(showsAt(0, {5, 0, -20}));
    EXPECT_NEAR(waypoint->mark->Position().x, width - 20, 1);
}

using UICategoryTest = GameTest;

TEST_F(UICategoryTest, InASceneFileTheSessionAndTheBuildingSystemMayComeLast) {
    auto provide = [](const char* path, const char* text) { Resources::Current().Provide(path, text); };
    provide("Game/Multiplayer/pieces", R"({"placeables": [
        { "uniqueName": "Hut", "category": "House", "modelTemplate": "Hut" }]})");
    provide("Game/Multiplayer/items", R"({"items": [{ "uniqueName": "nail" }]})");
    provide("Game/Multiplayer/configuration", R"({ "itemDropTemplate": "Drop" })");
    provide("Drop", R"({ "name": "Drop", "active": false, "components": [{ "Game.ItemDrop": {} }] })");
    provide("Hut", R"({ "name": "Hut" })");
    provide("scenes/Order", R"({"objects": [
        { "name": "Option", "active": false },
        { "name": "List", "components": [{ "Game.UICategory": { "_categoryOptionTemplate": "/Option" } }] },
        { "name": "Menu", "components": [{ "Game.BSystemUI": { "_uICategory": "/List" } }] },
        { "name": "Placed", "components": [{ "Game.PlaceableObject": { "placeableSOUniqueName": "Hut" } }] },
        { "name": "Nail", "components": [{ "Game.ItemSpawner": { "itemSO": "nail" } }] },
        { "name": "Pieces", "components": [{ "Game.FirstPieces": {
            "objects": [{ "placeableSOUniqueName": "Hut" }] } }] },
        { "name": "Building", "components": [{ "Game.BSystem": { "placeableObjectTemplate": "Stencil" } }],
          "children": [{ "name": "Stencil", "active": false, "components": [{ "Game.PlaceableObject": {} }] }] },
        { "name": "Session", "components": [{ "Platform.Session": {} }, { "Game.RunLocalHostManager": {} }] }]})");
    ASSERT_TRUE(World::Current().LoadNow("Order"));
    app.Advance(100ms);
    EXPECT_EQ(World::Current().FindAny<UICategory>()->_options.size(), 1u);
    auto built = World::Current().FindAll<PlaceableObject>();
    EXPECT_EQ(built.size(), 2u);
    for (auto piece : built) EXPECT_TRUE(piece->placeableSO && piece->Owner().FindChild("Model"));
    EXPECT_EQ(World::Current().FindAll<ItemDrop>().size(), 1u);
}

TEST_F(UICategoryTest, ADraggedPictureLiesOverAllWindows) {
    auto canvas = World::Current().Create("Canvas")->Add<Canvas>();
    auto& screen = canvas->Owner();
    auto bag = World::Current().Create("Bag", World::Current().Create("Window", &screen));
    World::Current().Create("Another window", &screen);
    auto slot = World::Current().Create("4", bag)->Add<UIDragAndDrop>();
    slot->_template = World::Current().Create("Picture", &slot->Owner());
    Rectangle::Of(*slot->_template);
    PointerEvent event;
    event.button = slot->_button;
    slot->OnDragBegin(event);
    EXPECT_EQ(screen.Children().back()->Name(), "Picture(Clone)");
}

TEST_F(UICategoryTest, TheBuildingMenuLeadsDownToThePiecesAndBack) {
    Resources::Current().Provide("Game/Multiplayer/pieces", R"({"placeables": [
        { "uniqueName": "Hut", "category": "House" }, { "uniqueName": "Slab", "category": "House/Low" },
        { "uniqueName": "Secret", "category": " " }, { "uniqueName": "Palm", "category": "Garden" }]})");
    PlaceableSO::LoadAll();
    auto object = World::Current().CreateInactive("Menu");
    auto list = object->Add<UICategory>();
    list->_categoryOptionTemplate = list->_categoryItemTemplate = World::Current().CreateInactive("Option");
    list->headerText = World::Current().Create("Header")->Add<TextBox>();
    auto menu = object->Add<BSystemUI>();
    menu->_uICategory = list;
    object->SetActive(true);
    auto options = [&] {
        std::vector<std::string> names;
        for (auto& [name, option] : list->_options) names.push_back(name);
        return names;
    };
    using Names = std::vector<std::string>;
    EXPECT_EQ(options(), (Names{"Garden", "House"}));
    list->SelectOption("House");
    EXPECT_EQ(options(), (Names{"Hut", "Low"}));
    EXPECT_EQ(list->headerText->Text(), "House <color=#27ae60>(Category)</color>");
    list->SelectOption("Low");
    EXPECT_EQ(options(), (Names{"Slab"}));
    list->SelectOption("Slab");
    EXPECT_EQ(*BSystem::currentPlaceableSO, PlaceableSO::GetPlaceableSO("Slab"));
    PlaceableSO::LoadAll();
    EXPECT_EQ((*BSystem::currentPlaceableSO)->uniqueName, "Slab") << "a second load keeps what is in use";
    menu->PathReturn();
    EXPECT_EQ(options(), (Names{"Hut", "Low"}));
    menu->PathReturn();
    EXPECT_EQ(options(), (Names{"Garden", "House"}));
}

TEST_F(UICategoryTest, OnlyWhatIsInTheListCanBeChosen) {
    auto list = World::Current().Create("List")->Add<UICategory>();
    list->_categoryOptionTemplate = World::Current().CreateInactive("Option");
    list->_content = World::Current().Create("Content");
    std::vector<std::string> chosen;
    list->onOptionSelect.Add([&](const std::string& name) { chosen.push_back(name); });
    list->onItemSelect.Add(
        [&](const PlaceableSO* piece) { chosen.push_back(piece ? piece->uniqueName : "none"); });
    list->AddOption(MasterServer::InstanceInfo{"Harbour", 3, 20});
    for (auto name : {"Harbour", "Elsewhere", ""}) list->SelectOption(name);
    EXPECT_EQ(chosen, (std::vector<std::string>{"Harbour", "none"}));
    list->ClearOptions();
    app.Advance(40ms);
    EXPECT_TRUE(list->_content->Children().empty());
}

}  // namespace
}  // namespace Game
