#pragma once

#include <utility>

#include "sdk/tester/Buffer.h"

namespace Veltrane::TesterGUI {

/// Durations of the latest frames, in seconds.
class FrameTimeBuffer : public Buffer<float> {
public:
    using Buffer::Buffer;
    static constexpr float Marker = -1;  ///< stored between the durations to mark a moment in the graph

    /// The shortest and the longest duration in the buffer. If it contains no frames: 2^31 and -2^31.
    std::pair<float, float> GetMinMaxFromRange() const;
    float GetAverageFrameTimeInBuffer() const;
    float GetAverageOfLastFrameTimes(int frameCount) const;  ///< markers are left out
    float GetLastValue() const { return LastAddedValue(); }
};

}  // namespace Veltrane::TesterGUI
