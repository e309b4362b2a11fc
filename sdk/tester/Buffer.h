#pragma once

#include <cstddef>
#include <ranges>
#include <vector>

namespace Veltrane::TesterGUI {

/// The last values, in a fixed number of slots: item 0 is the oldest once they are full. Slots never written
/// read as T's default.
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
    /// One before the first is the last, and the other way round.
    const T& operator[](int item) const {
        auto length = Length();
        auto at = static_cast<size_t>((item % length + length) % length);
        if (totalSamples > buffer.size()) at = (at + writeIndex) % buffer.size();
        return buffer[at];
    }
    /// Each slot, in that order.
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
