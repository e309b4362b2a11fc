#pragma once

#include "platform/audio/Audio.h"

#include <memory>

namespace platform {

/// Plays on the machine's sound device. None when it has none: sounds then run silently.
std::unique_ptr<AudioOutput> OpenLoudspeaker();

}  // namespace platform
