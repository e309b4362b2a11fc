#pragma once

#include <string>

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// Gives its scene missions, money, machines and upgrades of its own, beside the city's. Characters, weapons,
/// achievements and diamonds are the player's everywhere. It has to be the first object of the scene: the
/// others read what is stored as they are created.
class OwnProgress : public Component {
public:
    static void Describe(TypeBuilder<OwnProgress>& type);

    static inline Static<std::string> Current;  ///< of the loaded scene; empty: the city's

    std::string name;

    void OnCreate() override { Current = name + ' '; }
    void OnDestroy() override { Current = std::string(); }
};

}  // namespace Game
