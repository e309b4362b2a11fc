#pragma once

#include <algorithm>
#include <cstddef>
#include <deque>

namespace Veltrane::TesterGUI {

/// A list that removes its oldest entries when it grows too long.
template <class T>
class LimitedList {
public:
    /// The list may exceed `capacity` by `removeOverlap` entries. When it grows longer than that, the oldest
    /// `removeOverlap` entries are removed at once. With a capacity of 0, the list is unlimited.
    explicit LimitedList(int capacity = 0, int removeOverlap = 0)
        : capacity(capacity), removeOverlap(std::max(removeOverlap, 1)) {}

    /// Returns how many old entries were removed.
    size_t Add(T item) {
        list.push_back(std::move(item));
        auto isTooLong = capacity > 0 && list.size() > static_cast<size_t>(capacity + removeOverlap);
        auto lost = isTooLong ? static_cast<size_t>(removeOverlap) : 0;
        RemoveOldest(lost);
        return lost;
    }
    void RemoveOldest(size_t number) {
        list.erase(list.begin(), list.begin() + static_cast<ptrdiff_t>(number));
    }
    void Clear() { list.clear(); }
    size_t Count() const { return list.size(); }
    const T& operator[](size_t index) const { return list[index]; }
    auto begin() const { return list.begin(); }
    auto end() const { return list.end(); }

private:
    int capacity, removeOverlap;
    std::deque<T> list;
};

}  // namespace Veltrane::TesterGUI
