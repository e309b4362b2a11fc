#pragma once

#include <cstddef>
#include <ranges>
#include <vector>

namespace Veltrane::TesterGUI {

/// Ring buffer with the latest values. Item 0 is the oldest. Slots that were never written hold T's default
/// value.
template <class T>
class Buffer {
public:
    explicit Buffer(int length) : buffer(static_cast<size_t>(length > 0 ? length : 1)) {}

    void Add(const T& value) {
        buffer[writeIndex] = lastAddedValue = value;
        if (++writeIndex == buffer.size()) writeIndex = 0;
        ++totalSamples;
    }
    void Clear() {
        buffer.assign(buffer.size(), T());
        writeIndex = totalSamples = 0;
    }

    int Length() const { return static_cast<int>(buffer.size()); }
    int Count() const { return totalSamples < buffer.size() ? static_cast<int>(totalSamples) : Length(); }
    const T& LastAddedValue() const { return lastAddedValue; }
    /// The index wraps around: item -1 is the last one, item Length() the first.
    const T& operator[](int item) const {
        auto length = Length();
        auto at = static_cast<size_t>((item % length + length) % length);
        if (totalSamples > buffer.size()) at = (at + writeIndex) % buffer.size();
        return buffer[at];
    }
    /// All slots, starting with item 0.
    auto Items() const {
        return std::views::iota(0, Length()) |
               std::views::transform([this](int item) -> const T& { return (*this)[item]; });
    }

private:
    std::vector<T> buffer;
    size_t writeIndex = 0, totalSamples = 0;
    T lastAddedValue{};
};

}  // namespace Veltrane::TesterGUI
