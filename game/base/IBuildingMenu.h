#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

struct BSystem {
    static inline Static<bool> inMenu{false};  ///< the building menu is open
};

/// The menu of things to build, for others that want the screen.
class IBuildingMenu {
public:
    static inline Static<WeakRef<IBuildingMenu>> Instance;

    virtual ~IBuildingMenu() = default;
    virtual bool Active() const = 0;
    virtual void SetActive(bool active) = 0;
};

}  // namespace Game
