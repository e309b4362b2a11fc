#pragma once

#include "sdk/core/TesterContract.h"

namespace Veltrane::TesterGUI {

/// Adds a slider that sets the target frame rate. After each change it calls `changed` and shows the new rate
/// in the status line.
std::shared_ptr<Slider> AddFrameRateSlider(IElementFactory& factory,
                                           std::function<void(int rate)> changed = nullptr);

}  // namespace Veltrane::TesterGUI
