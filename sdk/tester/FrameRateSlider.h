#pragma once

#include "sdk/core/TesterContract.h"

namespace Veltrane::TesterGUI {

/// Sets how many frames a second the program aims at, and says so. The call comes behind each change.
std::shared_ptr<Slider> AddFrameRateSlider(IElementFactory& factory,
                                           std::function<void(int rate)> changed = nullptr);

}  // namespace Veltrane::TesterGUI
