#pragma once

#include <cstdint>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Audio {

enum class SoundType : int32_t { Sfx = 0, Music = 1, Voice = 2 };
void DescribeType(TypeBuilder<SoundType>& type);

using AudioType = SoundType;  ///< older name of SoundType

}  // namespace Veltrane::Audio
