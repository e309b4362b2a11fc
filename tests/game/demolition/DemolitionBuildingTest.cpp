#include "platform/physics/Physics.h"
#include "tests/game/demolition/DemolitionTest.h"

namespace Game {
namespace {

class DemolitionBuildingTest : public DemolitionTest {
protected:
    /// Breaks parts from the top down, so that the remaining ones keep standing.
    static void Break(DemolitionBuilding& house, size_t slice, float damage) {
        auto& parts = house.demolitionChunks[slice]->demolitionParts;
        auto top =
            std::ranges::find_if(parts.rbegin(), parts.rend(), [](auto& part) { return part->IsStanding(); });
        (*top)->Hit(nullptr, damage);
    }
    /// Loads the scene again in the same application.
    DemolitionBuilding& Reload(DemolitionBuilding& house) {
        for (auto& part : house.demolitionParts) {
            if (part) part->Owner().DestroyNow();
        }
        house.Owner().DestroyNow();
        auto& again = MakeHouse();
        Start(again);
        return again;
    }
};

TEST_F(DemolitionBuildingTest, HitsFreeAsManyPartsAsTheyAreWorth) {
    auto& house = MakeHouse();
    house.IsDemolitionEnabled = false;
    Start(house);
    Break(house, 0, 0.5f);
    EXPECT_EQ(Standing(house), 20);
    house.EnableDemolition();
    Break(house, 0, 0.35f);
    // Each hit breaks a tenth of the parts, and those that had begun to break.
    EXPECT_EQ(Standing(house), 16);
    auto& slice = *house.demolitionChunks[0];
    auto before = slice.currentDurability;
    slice.demolitionParts[9]->Hit(nullptr, 0.35f);  // this part has already fallen
    EXPECT_EQ(slice.currentDurability, before);
    EXPECT_NEAR(house.GetMissionProgress("demolition"), 0.2f, 1e-5f);
    EXPECT_EQ(house.GetMissionProgress("roadroller"), 0);
}

TEST_F(DemolitionBuildingTest, LeadsToTheNearestPartThatMachinesReach) {
    auto& house = MakeHouse();
    Start(house);
    EXPECT_EQ(house.NearestLeft({1, 9, 0}), Vector3(0, 2.5f, 0));
    for (auto& part : house.demolitionChunks[0]->demolitionParts) part->Free();
    EXPECT_EQ(house.NearestLeft({1, 0, 0}), Vector3(5, 0.5f, 0));
}

TEST_F(DemolitionBuildingTest, WhatLosesItsGroundFallsByItself) {
    auto& house = MakeHouse(1);
    Start(house);
    house.demolitionParts[0]->Free();
    EXPECT_EQ(Standing(house), 9);
    app.Advance(6s);
    EXPECT_TRUE(house.isDemolished);
    EXPECT_EQ(Standing(house), 0);
    app.Advance(12s);
    // Parts that have been set down have no active body, so they cost no time.
    for (auto& part : house.demolitionParts)
        EXPECT_FALSE(part->Rigid().IsEnabled()) << part->Owner().Position().y;
}

TEST_F(DemolitionBuildingTest, TheHouseNextDoorHoldsNothing) {
    auto &house = MakeHouse(1, 3), &neighbour = MakeHouse(1, 3, "Neighbour");
    neighbour.Owner().SetPosition({1, 0, 0});
    house.Owner().SetActive(true);
    Start(neighbour);
    house.demolitionParts[1]->Free();
    app.Advance(6s);
    EXPECT_EQ(Standing(house), 1);
    EXPECT_EQ(Standing(neighbour), 3);
}

TEST_F(DemolitionBuildingTest, TheMoreIsGoneTheMoreDust) {
    auto& house = MakeHouse();
    for (int i = 0; i < 4; ++i) house.demolishedParticles.emplace_back(Make("dust"));
    Start(house);
    auto freed = 0;
    for (auto [gone, shown] : {std::pair{0, 0}, {3, 1}, {7, 1}, {8, 2}, {12, 2}}) {
        for (; freed < gone; ++freed)
            house.demolitionParts[static_cast<size_t>(freed < 9 ? 9 - freed : 28 - freed)]->Free();
        app.Advance(1020ms);
        EXPECT_EQ(std::ranges::count_if(house.demolishedParticles, &SceneObject::IsActive), shown) << gone;
    }
}

TEST_F(DemolitionBuildingTest, IsDownWhenEverySliceIsBroken) {
    auto& house = MakeHouse();
    auto down = Mark(house.OnBuildingDemolishedEvent);
    Start(house);
    Break(house, 0, 1);
    app.Advance(6s);
    EXPECT_FALSE(HasHappened(down));
    Break(house, 1, 0.89f);
    app.Advance(1100ms);
    EXPECT_FALSE(house.isDemolished);
    Break(house, 1, 0.02f);
    app.Advance(1100ms);
    EXPECT_TRUE(HasHappened(down));
    EXPECT_EQ(house.GetMissionProgress("bulldozer"), 1);
}

TEST_F(DemolitionBuildingTest, ALastCornerFallsWithTheRest) {
    auto& house = MakeHouse();
    house.lastCorner = 0.16f;
    Start(house);
    auto leave = [&](size_t slice, size_t stones) {
        auto& parts = house.demolitionChunks[slice]->demolitionParts;
        for (auto i = parts.size(); i-- > stones;) parts[i]->Free();
        app.Advance(6s);
        return house.isDemolished;
    };
    EXPECT_FALSE(leave(0, 2));
    EXPECT_FALSE(leave(1, 2));
    EXPECT_TRUE(leave(1, 1));
}

TEST_F(DemolitionBuildingTest, ASliceWithoutPartsIsBroken) {
    auto& house = MakeHouse();
    house.demolitionChunks.emplace_back(
        World::Current().Create("nothing", &house.Owner())->Add<DemolitionBuildingChunk>());
    Start(house);
    Break(house, 0, 1);
    Break(house, 1, 1);
    app.Advance(7s);
    EXPECT_TRUE(house.isDemolished);
}

TEST_F(DemolitionBuildingTest, RubbleGoesInPortionsAndTheHeapWithIt) {
    auto& house = MakeHouse();
    Start(house);
    EXPECT_EQ(house.GetRubble(1), 0);
    house.DestroyAll();
    EXPECT_EQ(house.GetRubble(100), 2);  // at most a fifth of all rubble at once
    EXPECT_FLOAT_EQ(house.GetRubble(0.2f), 0.2f);
    EXPECT_EQ(house.demolitionParts.size(), 16u);
    while (house.GetRubble(2) > 0) {
    }
    EXPECT_TRUE(house.AllRubbleTaken());
    EXPECT_EQ(house.GetMissionProgress("transport_rubble"), 0);
    auto gone = Mark(house.OnAllRubbleDestroyedEvent);
    house.DestroyingRubble(9.8f);
    EXPECT_TRUE(HasHappened(gone));
    EXPECT_TRUE(house.IsDemolishedAndRubblesTaken());
    EXPECT_EQ(house.GetMissionProgress("transport_rubble"), 1);
    house.DestroyingRubble(0.2f);  // what was too little to wait for
    EXPECT_FALSE(HasHappened(gone));
}

/// Also holds for the parts of a ruin that was loaded from the store.
TEST_F(DemolitionBuildingTest, PartsTouchEachOtherButNoLoadingZone) {
    auto zones = Layers::ByName("Loading zone");
    auto& house = MakeHouse();
    house.IsDemolitionEnabled = false;
    for (auto& slice : house.demolitionChunks) {
        for (auto stone : slice->Owner().Children())
            stone->SetLayer(zones);  // models set the layer of their parts in the same way
    }
    Start(house);
    auto look = [&] {
        auto layer = house.demolitionParts[0]->Owner().Layer();
        EXPECT_TRUE(Physics::Current().DoLayersTouch(layer, layer));
        EXPECT_FALSE(Physics::Current().DoLayersTouch(layer, zones));
    };
    look();
    house.EnableDemolition();
    look();
}

TEST_F(DemolitionBuildingTest, ADamagedSaveLeavesItStanding) {
    auto& house = MakeHouse();
    house.DemolitionCurrentStep() = "?";
    EXPECT_EQ(house.GetMissionProgress("demolition"), 0);
    Start(house);
    EXPECT_EQ(Standing(house), 20);
}

TEST_F(DemolitionBuildingTest, ComesBackAsItWasLeft) {
    auto& house = MakeHouse();
    Start(house);
    house.DestroyAll();
    house.GetRubble(2);
    auto& ruin = Reload(house);
    EXPECT_TRUE(ruin.isDemolished);
    EXPECT_EQ(ruin.LeftRubbleSize, 10);
    ruin.DestroyingRubble(10);
    auto& plot = Reload(ruin);
    EXPECT_FALSE(plot.Owner().IsActive());
    EXPECT_EQ(plot.GetMissionProgress("transport_rubble"), 1);
    MakeHouse().DestroyAll();  // as a mission does before the house has started
    EXPECT_EQ(plot.DemolitionCurrentStep().Get(), "all_rubble_taken");
    plot.ResetPrefs();
    EXPECT_EQ(Standing(Reload(plot)), 20);
}

TEST_F(DemolitionBuildingTest, KeepsOnlySoManyFreedParts) {
    auto& house = MakeHouse(1);
    house.numberActivedRigidBodies2 = 9;
    Start(house);
    house.DestroyAll();
    app.Advance(9s);
    auto gone = [](auto& part) { return !part->Owner().IsActive(); };
    EXPECT_EQ(std::ranges::count_if(house.demolitionParts, gone), 1);
}

}  // namespace
}  // namespace Game
