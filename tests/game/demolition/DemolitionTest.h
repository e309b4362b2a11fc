#pragma once

#include <map>
#include <string>

#include "game/demolition/DemolitionBuilding.h"
#include "game/demolition/TransportingVehicleController.h"
#include "tests/game/GameTest.h"

namespace Game {

/// A plot with a small house of stones, each 1 m wide, and trucks to stand beside it.
class DemolitionTest : public GameTest {
protected:
    DemolitionTest() {
        auto ground = Make("Ground", {0, -0.5f, 0});
        ground->Add<Collider>()->size = {400, 1, 400};
        ground->SetActive(true);
    }

    /// Creates an inactive object, so that components added later are there when it starts.
    static SceneObject* Make(const std::string& name, const Vector3& place = {},
                             SceneObject* parent = nullptr) {
        auto object = World::Current().CreateInactive(name, parent);
        object->SetLocalPosition(place);
        return object;
    }

    /// Creates a house of `slices` towers of stones, 5 m apart.
    static DemolitionBuilding& MakeHouse(int slices = 2, int high = 10, const std::string& name = "House") {
        auto object = Make(name);
        auto house = object->Add<DemolitionBuilding>();
        house->totalBuildingDurability = static_cast<float>(slices);
        house->IsDemolitionEnabled = true;
        for (int i = 0; i < slices; ++i) {
            auto slice = World::Current().Create("slice", object);
            house->demolitionChunks.emplace_back(slice->Add<DemolitionBuildingChunk>());
            for (int k = 0; k < high; ++k) {
                auto stone =
                    Make("stone", {static_cast<float>(i) * 5, static_cast<float>(k) + 0.5f, 0}, slice);
                stone->Add<Collider>();
                stone->Add<Body>()->SetKinematic(true);
                stone->Add<DemolitionBuildingPart>();
                stone->SetActive(true);
            }
        }
        return *house;
    }
    void Start(Component& component) {
        component.Owner().SetActive(true);
        app.Advance(20ms);
    }
    static int Standing(const DemolitionBuilding& house) {
        return static_cast<int>(std::ranges::count_if(house.demolitionParts,
                                                      [](auto& part) { return part && part->IsStanding(); }));
    }

    /// Creates a truck that stays where it is.
    static TransportingVehicleController& MakeTruck(const Vector3& place = {}) {
        auto object = Make("Truck", place);
        object->Add<Body>()->SetKinematic(true);
        object->Add<Collider>();
        auto truck = object->Add<TransportingVehicleController>();
        object->SetActive(true);
        return *truck;
    }
    template <class T>
    static T& MakeStation(const std::string& name, const Vector3& place) {
        auto object = Make(name, place);
        auto zone = object->Add<Collider>();
        zone->isZone = true;
        zone->size = {6, 6, 6};
        return *object->Add<T>();
    }

    /// Counts what an event calls: a copy of a mark is switched on, so only the last raise shows.
    static Ref<SceneObject> Mark(AuthoredCalls& event) {
        Ref<SceneObject> mark = Make("Mark");
        event.calls.push_back({mark, {}, std::string(AuthoredCalls::SetActive), {true}});
        return mark;
    }
    static bool HasHappened(const Ref<SceneObject>& mark) {
        auto isOn = mark->IsActiveSelf();
        mark->SetActive(false);
        return isOn;
    }
};

}  // namespace Game
