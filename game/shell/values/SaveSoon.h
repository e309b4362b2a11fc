#pragma once

namespace Game {

/// Brings the store to the disk within seconds: the player keeps what was earned and bought, even when the
/// program is killed. Many calls in a row make one.
void SaveSoon();

}  // namespace Game
