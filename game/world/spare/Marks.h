#pragma once

#include "game/world/people/PlayerInputState.h"

// Components that do nothing. They exist because scenes may contain them, and a scene with an unknown
// component can't be loaded.

namespace Game {

/// ExplosionRadius and RocketExplosion mark parts of an explosion.
class ExplosionRadius : public Component {
public:
    static void Describe(TypeBuilder<ExplosionRadius>&) {}
};

class RocketExplosion : public Component {
public:
    static void Describe(TypeBuilder<RocketExplosion>&) {}
};

/// Marks an object that plays sounds.
class SFXPlayer : public Component {
public:
    static void Describe(TypeBuilder<SFXPlayer>&) {}
};

class MaterialIdentifier : public Component {
public:
    static void Describe(TypeBuilder<MaterialIdentifier>&) {}
};

class FirstPersonCamera : public Component {
public:
    static void Describe(TypeBuilder<FirstPersonCamera>& type);
    Ref<PlayerInputState> starterAssetInput;
};

class MobileDisableAutoSwitchControls : public Component {
public:
    static void Describe(TypeBuilder<MobileDisableAutoSwitchControls>&) {}
};

}  // namespace Game
