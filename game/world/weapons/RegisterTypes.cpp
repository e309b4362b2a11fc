#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterBlast, RegisterDecalDestroyer, RegisterExplosiveObject, RegisterGunAim, RegisterGunShoot,
    RegisterNetworkRocket, RegisterProjectile, RegisterProjectileImpact, RegisterWeapon,
    RegisterWeaponsController;

void RegisterWeaponsTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterBlast, RegisterDecalDestroyer, RegisterExplosiveObject, RegisterGunAim,
              RegisterGunShoot, RegisterNetworkRocket, RegisterProjectile, RegisterProjectileImpact,
              RegisterWeapon, RegisterWeaponsController});
}

}  // namespace Game
