#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterDecalDestroyer, RegisterGunAim, RegisterGunShoot, RegisterNetworkRocket,
    RegisterProjectile, RegisterWeapon, RegisterWeaponsController;

void RegisterWeaponsTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterDecalDestroyer, RegisterGunAim, RegisterGunShoot, RegisterNetworkRocket,
              RegisterProjectile, RegisterWeapon, RegisterWeaponsController});
}

}  // namespace Game
