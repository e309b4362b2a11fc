#include "sdk/tester/FrameTimeBuffer.h"

#include <algorithm>

namespace Veltrane::TesterGUI {

std::pair<float, float> FrameTimeBuffer::GetMinMaxFromRange() const {
    constexpr float None = 2147483648.0f;
    auto range = std::pair(None, -None);
    for (int i = 0; i < Length(); ++i) {
        auto time = (*this)[i];
        if (time <= 0) continue;
        range.first = std::min(range.first, time);
        range.second = std::max(range.second, time);
    }
    return range;
}

float FrameTimeBuffer::GetAverageFrameTimeInBuffer() const {
    float sum = 0;
    for (int i = 0; i < Count(); ++i) sum += std::max((*this)[i], 0.0f);
    return Count() > 0 ? sum / static_cast<float>(Count()) : 0;
}

float FrameTimeBuffer::GetAverageOfLastFrameTimes(int frameCount) const {
    float sum = 0;
    auto frames = 0;
    for (int i = std::max(Count() - frameCount, 0); i < Count(); ++i) {
        if ((*this)[i] <= 0) continue;
        sum += (*this)[i];
        ++frames;
    }
    return frames > 0 ? sum / static_cast<float>(frames) : 0;
}

}  // namespace Veltrane::TesterGUI
