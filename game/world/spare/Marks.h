#pragma once

#include "game/world/people/PlayerInputState.h"

// Scenes may carry these; they do nothing.

namespace Game {

/// These two mark what belongs to an explosion.
class ExplosionRadius : public Component {
public:
    static void Describe(TypeBuilder<ExplosionRadius>&) {}
};

class RocketExplosion : public Component {
public:
    static void Describe(TypeBuilder<RocketExplosion>&) {}
};

/// Marks an object for sounds.
class SFXPlayer : public Component {
public:
    static void Describe(TypeBuilder<SFXPlayer>&) {}
};

/// Marks what something is made of.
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
