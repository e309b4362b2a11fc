#pragma once

#include <utility>

#include "sdk/tester/Buffer.h"

namespace Veltrane::TesterGUI {

/// How long the last frames took, in seconds.
class FrameTimeBuffer : public Buffer<float> {
public:
    using Buffer::Buffer;
    static constexpr float Marker = -1;  ///< is no frame's time: a tester has marked the place

    /// Of real frames; ±2^31 without any.
    std::pair<float, float> GetMinMaxFromRange() const;
    float GetAverageFrameTimeInBuffer() const;
    float GetAverageOfLastFrameTimes(int frameCount) const;  ///< of real frames among them
    float GetLastValue() const { return LastAddedValue(); }
};

}  // namespace Veltrane::TesterGUI
