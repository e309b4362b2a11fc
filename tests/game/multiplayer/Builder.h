#pragma once

#include "game/base/LocalizeString.h"
#include "game/multiplayer/BSystem.h"
#include "game/multiplayer/CustomNetworkManager.h"
#include "game/multiplayer/IslandPlayer.h"
#include "game/multiplayer/PlaceableObject.h"
#include "tests/game/GameTest.h"
#include "tests/support/network/OtherProgram.h"
#include "tests/support/network/SimulatedNetwork.h"

namespace Game {

/// One of the programs whose players build on the same island. Its player looks down at the ground in
/// front of him.
class Builder {
public:
    explicit Builder(const std::string& session = "Game.CustomNetworkManager") {
        StartSdk();
        auto provide = [](const char* path, const char* text) { Resources::Current().Provide(path, text); };
        provide("Game/Multiplayer/pieces", R"({"placeables": [
            { "uniqueName": "Floor", "category": "House/Low", "type": "Floor", "modelTemplate": "Slab" },
            { "uniqueName": "Wall", "category": "House", "type": "Wall", "modelTemplate": "Panel" },
            { "uniqueName": "Door", "type": "Wall", "modelTemplate": "Doorway" }]})");
        provide("Game/Multiplayer/items", R"({"items": [
            { "uniqueName": "nail", "stackSize": 9 },
            { "$type": "Game.UseableItemSO", "uniqueName": "lamp", "modelTemplate": "Lying/Lamp" },
            { "$type": "Game.OutfitItemSO", "uniqueName": "hat" },
            { "$type": "Game.CompanionItemSO", "uniqueName": "whistle" }]})");
        provide("Held/Lamp", R"({ "name": "Lamp in hand" })");
        provide("Game/Multiplayer/configuration", R"({ "itemDropTemplate": "Drop" })");
        provide("Slab",
                R"({ "name": "Slab", "components": [{ "Platform.Collider": { "size": [4, 0.16, 4] } }] })");
        provide("Panel",
                R"({ "name": "Panel", "components": [{ "Platform.Collider": { "size": [4, 4, 0.16] } }] })");
        provide("Doorway", R"({ "name": "Doorway", "components": [
            { "Game.DoorManager": { "door": "Leaf" } }, { "Platform.Animator": {} },
            { "Platform.Collider": { "size": [2, 4, 2.6], "isZone": true } }],
            "children": [{ "name": "Leaf", "components": [{ "Platform.Collider": { "size": [4, 4, 0.08] } }] }] })");
        provide("Drop", R"({ "name": "Drop", "active": false, "components": [{ "Game.ItemDrop": {} }] })");
        auto yard = R"({"objects": [
            { "name": "Session",
              "components": [{ "SESSION": { "port": 7777, "playerTemplate": "Player" } }],
              "children": [{ "name": "Player", "active": false, "tag": "Player", "layer": "Player", "components": [
                  { "Platform.Walker": {} }, { "Platform.NetworkPose": {} }, { "Game.PlayerInventoryModule": {} },
                  { "Game.IslandPlayer": {} },
                  { "Game.ItemInHand": { "templates": "Held/" } },
                  { "Game.OutfitManager": { "outfits": [{ "name": "hat", "outfitObject": "Hat" }] } },
                  { "Game.CompanionManager": { "companions": [{ "name": "whistle", "companionTemplate": "Dog" }] } }],
                "children": [{ "name": "Hat", "active": false },
                             { "name": "Dog", "active": false, "components": [{ "Game.Companion": {} }] }] }] },
            { "name": "Plots", "children": [
                { "name": "First", "position": [20, 0, 0],
                  "components": [{ "Platform.Collider": { "isZone": true, "size": [10, 9, 10] } }, { "Game.PropertyArea": {} }] },
                { "name": "Second", "position": [20, 0, 12],
                  "components": [{ "Platform.Collider": { "isZone": true, "size": [10, 9, 10] } }, { "Game.PropertyArea": {} }] },
                { "name": "Third", "position": [20, 0, -12],
                  "components": [{ "Platform.Collider": { "isZone": true, "size": [10, 9, 10] } }, { "Game.PropertyArea": {} }] }] },
            { "name": "Ground", "position": [0, -1, 0],
              "components": [{ "Platform.Collider": { "size": [99, 2, 99] } }] },
            { "name": "Eye", "position": [0, 4, -6], "rotation": [40, 0, 0], "components": [{ "Platform.Camera": {} }] },
            { "name": "Building", "components": [{ "Game.BSystem": { "placeableObjectTemplate": "Placed",
                "_defaultMask": 196609, "_objectMask": 196609, "_floorMask": 458753, "_wallMask": 720897,
                "_placeObstacleMask": 196609 } }],
              "children": [{ "name": "Placed", "active": false, "components": [{ "Game.PlaceableObject": {} }] }] }]})";
        provide("scenes/Yard", Replaced(yard, "SESSION", session).c_str());
        World::Current().LoadNow("Yard");
    }
    ~Builder() { Core::Reset(); }

    void Click() {
        Input::Current().PointerDown({5, 5});
        Input::Current().PointerUp({5, 5});
        app.Advance(60ms);
    }
    static std::vector<Vector3> Built(const std::string& name) {
        std::vector<Vector3> places;
        for (auto piece : World::Current().FindAll<PlaceableObject>()) {
            if (piece->placeableSOUniqueName == name) places.push_back(piece->Owner().Position());
        }
        return places;
    }
    /// Builds a piece at `place`, wherever the camera looks.
    void Build(const std::string& name, const Vector3& place) {
        BSystem::Choose(PlaceableSO::GetPlaceableSO(name));
        BSystem::position = place;
        BSystem::rotation = Quaternion();
        BSystem::OnPlaceRequestAction.Raise();
        BSystem::Choose(nullptr);
        app.Advance(300ms);
    }
    platform::Session& Session() { return *World::Current().FindAny<platform::Session>(); }
    Inventory& Bag() { return *IslandPlayer::Local->Get()->inventory; }

    TestFolder folder;
    TestApp app;
    SimulatedNetwork network{app.Time()};
};

}  // namespace Game
