#pragma once

#include <array>
#include <cstddef>
#include <initializer_list>
#include <vector>

#include "platform/core/Errors.h"

namespace platform {

/// An array with one or more dimensions, whose lengths are fixed at construction. The last index changes
/// fastest in memory.
template <class T, size_t Rank = 1>
class Array {
public:
    static constexpr size_t Dimensions = Rank;
    using value_type = T;

    Array() = default;
    explicit Array(std::array<size_t, Rank> lengths) : lengths(lengths), items(Count(lengths)) {}
    Array(std::initializer_list<T> values)
        requires(Rank == 1)
        : lengths{values.size()}, items(values) {}

    size_t size() const { return items.size(); }
    size_t Length(size_t dimension) const { return lengths[dimension]; }
    const std::array<size_t, Rank>& Lengths() const { return lengths; }

    template <class... Index>
        requires(sizeof...(Index) == Rank)
    T& operator()(Index... index) {
        return items[PositionOf(index...)];
    }
    template <class... Index>
        requires(sizeof...(Index) == Rank)
    const T& operator()(Index... index) const {
        return items[PositionOf(index...)];
    }
    /// `at` counts all elements in the order of memory, even if the array has several dimensions.
    T& operator[](size_t at) { return items[at]; }
    const T& operator[](size_t at) const { return items[at]; }
    auto begin() { return items.begin(); }
    auto end() { return items.end(); }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }

    friend bool operator==(const Array&, const Array&) = default;

private:
    /// The number of elements. Throws if it overflows: lengths may come from damaged stored data, and after
    /// an overflow a huge array would look like a small one.
    static size_t Count(const std::array<size_t, Rank>& lengths) {
        size_t count = 1;
        for (auto length : lengths) {
            if (__builtin_mul_overflow(count, length, &count)) throw ArgumentOutOfRangeError("lengths");
        }
        return count;
    }
    template <class... Index>
    size_t PositionOf(Index... index) const {
        size_t at = 0, dimension = 0;
        ((at = at * lengths[dimension++] + index), ...);
        return at;
    }

    std::array<size_t, Rank> lengths{};
    std::vector<T> items;
};

}  // namespace platform
