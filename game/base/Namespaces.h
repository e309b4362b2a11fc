#pragma once

// The game speaks of the engine's and the SDK's things by their short names.

namespace platform {}
namespace Veltrane {}

namespace Game {

using namespace platform;

}  // namespace Game
