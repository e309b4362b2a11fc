#pragma once

// Lets all code in the namespace Game use the names of `platform` directly.

namespace platform {}
namespace Veltrane {}

namespace Game {

using namespace platform;

}  // namespace Game
