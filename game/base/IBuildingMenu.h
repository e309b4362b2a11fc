#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// The menu of things to build, for others that want the screen.
class IBuildingMenu {
public:
    static inline Static<WeakRef<IBuildingMenu>> Instance;
    static inline Static<bool> inMenu{false};  ///< it is open

    virtual ~IBuildingMenu() = default;
    virtual bool Active() const = 0;
    virtual void SetActive(bool active) = 0;
};

}  // namespace Game
