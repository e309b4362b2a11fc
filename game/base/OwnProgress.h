#pragma once

#include <string>

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// Gives its scene a progress of its own: the missions, money, machines and upgrades there are stored
/// separately from those of the city. Characters, weapons, achievements and diamonds are the same
/// everywhere. Put it on the scene's first object, because the objects after it may read stored values
/// when they are created.
class OwnProgress : public Component {
public:
    static void Describe(TypeBuilder<OwnProgress>& type);

    static inline Static<std::string> Current;  ///< prefix of the scene's keys; empty in the city

    std::string name;

    void OnCreate() override { Current = name + ' '; }
    void OnDestroy() override { Current = std::string(); }
};

}  // namespace Game
