#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// The menu in which the player chooses what to build on the island. Modules that can't include its class use
/// this interface to close it.
class IBuildingMenu {
public:
    static inline Static<WeakRef<IBuildingMenu>> Instance;
    static inline Static<bool> inMenu{false};  ///< true while the menu is open

    virtual ~IBuildingMenu() = default;
    virtual bool Active() const = 0;
    virtual void SetActive(bool active) = 0;
};

}  // namespace Game
