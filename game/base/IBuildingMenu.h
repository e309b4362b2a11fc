#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// The menu of pieces to build on the island, for modules that have to close it.
class IBuildingMenu {
public:
    static inline Static<WeakRef<IBuildingMenu>> Instance;
    static inline Static<bool> inMenu{false};  ///< true while the menu is open

    virtual ~IBuildingMenu() = default;
    virtual bool Active() const = 0;
    virtual void SetActive(bool active) = 0;
};

}  // namespace Game
