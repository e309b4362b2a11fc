#pragma once

#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {

/// The scene's window of the type; none when it has none.
template <class T>
T* FindWindow() {
    return Core::UI ? Core::UI->GetWindow<T>() : nullptr;
}

}  // namespace Game
