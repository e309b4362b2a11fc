#pragma once

#include <string>

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// Gives its scene a progress of its own: the scene's missions, money, machines and upgrades are stored
/// separately from those of the city. All scenes share characters, weapons, achievements and diamonds. Put
/// this component on the scene's first object, because later objects may read stored values when they are
/// created.
class OwnProgress : public Component {
public:
    static void Describe(TypeBuilder<OwnProgress>& type);

    static inline Static<std::string> Current;  ///< prefix of the scene's keys; empty in the city

    std::string name;

    void OnCreate() override { Current = name + ' '; }
    void OnDestroy() override { Current = std::string(); }
};

}  // namespace Game
