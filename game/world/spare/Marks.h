#pragma once

#include "game/world/people/PlayerInputState.h"

// Components that scenes may contain, but that do nothing.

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

/// Marks an object's material.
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
