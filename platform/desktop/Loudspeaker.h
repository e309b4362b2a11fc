#pragma once

#include <memory>

#include "platform/audio/Audio.h"

namespace platform {

/// Plays on the machine's sound device. None when it has none: sounds then run silently.
std::unique_ptr<AudioOutput> OpenLoudspeaker();

}  // namespace platform
