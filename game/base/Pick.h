#pragma once

#include <iterator>

#include "game/base/Namespaces.h"
#include "platform/core/Random.h"

namespace Game {

/// A random element of the list, which must not be empty.
template <class List>
auto& Pick(List& list) {
    return list[static_cast<size_t>(platform::Random::Current().Range(0, static_cast<int>(std::size(list))))];
}

}  // namespace Game
