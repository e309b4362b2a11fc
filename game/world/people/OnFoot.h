#pragma once

namespace Game {

/// The state of a person's Animator in which he stands, walks or runs. All other states return to it.
inline constexpr const char* OnFoot = "Idle Walk Run Blend";

}  // namespace Game
