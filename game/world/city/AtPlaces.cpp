#include "game/world/city/AtPlaces.h"

#include "game/base/PlaceCopy.h"
#include "game/world/city/CityMap.h"
#include "platform/core/TypeSource.h"

namespace Game {

void AtPlaces::Describe(TypeBuilder<AtPlaces>& type) {
    type.Field<&AtPlaces::kind>().Field<&AtPlaces::original>();
}

void AtPlaces::OnCreate() {
    if (!original) return;
    for (auto place : CityMap::Current().Places(kind)) {
        CopyTo(*original, place->at, Quaternion::FromEuler({0, place->turn, 0}), &Owner())->SetActive(true);
    }
}

void RegisterAtPlaces(TypeRegistry& types) { AddComponent<AtPlaces>(types, "Game.AtPlaces"); }

}  // namespace Game
