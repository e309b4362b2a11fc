#include "game/RegisterTypes.h"

#include "game/base/RegisterTypes.h"
#include "game/demolition/RegisterTypes.h"
#include "game/missions/RegisterTypes.h"
#include "game/monetisation/RegisterTypes.h"
#include "game/money/RegisterTypes.h"
#include "game/multiplayer/RegisterTypes.h"
#include "game/shell/RegisterTypes.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Physics.h"
#include "platform/scene/Layers.h"

namespace Game {

// One function for each folder in game/world, defined in the folder's RegisterTypes.cpp
TypeSource RegisterCityTypes, RegisterPropsTypes, RegisterMotionTypes, RegisterEffectsTypes,
    RegisterSoundsTypes, RegisterPeopleTypes, RegisterWeaponsTypes, RegisterVehiclesTypes, RegisterBotsTypes,
    RegisterControlsTypes, RegisterItemsTypes, RegisterLootTypes, RegisterCompanionsTypes,
    RegisterPresenceTypes, RegisterWorldSpareTypes;

namespace {

void NameLayers() {
    Layers::SetName(1, "Passing");  // dropped money and diamonds, which pass through people
    Layers::SetName(6, "Player");
    Layers::SetName(7, "Bot");
    Layers::SetName(8, "Vehicle");
    Layers::SetName(9, "Enter zone");
    Layers::SetName(10, "Vehicles");
    Layers::SetName(11, "Rival");       // colliders on opponents, to which the triggers of missions react
    Layers::SetName(12, "Border");      // invisible walls, which cameras ignore
    Layers::SetName(13, "Loose");       // props that vehicles knock over
    Layers::SetName(14, "Demolition");  // parts of houses that can be demolished now
    Layers::SetName(15, "Loading zone");
    Layers::SetName(16, "Placeable");       // walls and other things that players have built
    Layers::SetName(17, "PlaceableFloor");  // floors that players have built
    Layers::SetName(18, "FloorTrigger");    // zones where a floor can be attached
    Layers::SetName(19, "WallTrigger");     // zones where a wall can be attached
    Layers::SetName(20, "Billboard");
    Layers::SetName(21, "Fallen");  // things on the ground that vehicles pass through
}

/// Lets dropped money pass through people: otherwise they would push each other. Vehicles still hit the
/// money: the hit makes it fly to the player at once, even if he drives past quickly.
void LetMoneyPassPeople() {
    for (auto people : {"Player", "Bot"})
        Physics::Current().SetLayersTouch(Layers::ByName("Passing"), Layers::ByName(people), false);
}

/// Makes the zones from which the player can get into vehicles ignore other people, vehicles and loose
/// things. Otherwise physics would spend more time on these zones than on all collisions.
void LetOnlyPlayerEnterVehicles() {
    for (auto other : {"Bot", "Vehicles", "Loose", "Enter zone"})
        Physics::Current().SetLayersTouch(Layers::ByName("Enter zone"), Layers::ByName(other), false);
}

}  // namespace

void RegisterGameTypes(TypeRegistry& types) {
    NameLayers();
    LetMoneyPassPeople();
    LetOnlyPlayerEnterVehicles();
    RegisterBaseTypes(types);
    RegisterMoneyTypes(types);
    RegisterPeopleTypes(types);
    RegisterVehiclesTypes(types);
    RegisterBotsTypes(types);
    RegisterControlsTypes(types);
    RegisterWeaponsTypes(types);
    RegisterPropsTypes(types);
    RegisterMotionTypes(types);
    RegisterEffectsTypes(types);
    RegisterSoundsTypes(types);
    RegisterLootTypes(types);
    RegisterCityTypes(types);
    RegisterItemsTypes(types);
    RegisterCompanionsTypes(types);
    RegisterPresenceTypes(types);
    RegisterWorldSpareTypes(types);
    RegisterMissionsTypes(types);
    RegisterStoresTypes(types);
    RegisterHudTypes(types);
    RegisterWindowsTypes(types);
    RegisterShellSpareTypes(types);
    RegisterDemolitionTypes(types);
    RegisterMultiplayerTypes(types);
    RegisterMultiplayerSpareTypes(types);
    RegisterMonetisationTypes(types);
}

}  // namespace Game
