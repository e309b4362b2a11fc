#pragma once

namespace Game {

/// The state of people's animators to which all others return: who is in it stands, walks or runs.
inline constexpr const char* OnFoot = "Idle Walk Run Blend";

}  // namespace Game
