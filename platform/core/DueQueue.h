#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <vector>

namespace platform {

/// A queue of items that each become due at a given time, for example delayed calls. Items with the same time
/// are taken in the order in which they were added.
template <class T, class Time = double>
class DueQueue {
public:
    void Add(Time due, T item) { Push({due, added++, std::move(item)}); }

    /// Removes and returns the earliest item, or returns nothing if it isn't due yet.
    std::optional<T> TakeDue(Time now) {
        if (entries.empty() || entries.front().due > now) return std::nullopt;
        return Pop().item;
    }
    /// Removes and returns the earliest due item for which `mayGoOn` returns true. Call this until it returns
    /// nothing: only then are the refused items back in the queue.
    template <class Condition>
    std::optional<T> TakeDue(Time now, Condition mayGoOn) {
        std::optional<T> found;
        while (!found && !entries.empty() && entries.front().due <= now) {
            auto entry = Pop();
            if (mayGoOn(entry.item)) {
                found = std::move(entry.item);
            } else {
                passedOver.push_back(std::move(entry));
            }
        }
        if (!found) {
            for (auto& entry : passedOver) Push(std::move(entry));
            passedOver.clear();
        }
        return found;
    }

    template <class Condition>
    void RemoveIf(Condition condition) {
        std::erase_if(entries, [&](const Entry& entry) { return condition(entry.item); });
        std::make_heap(entries.begin(), entries.end());
    }
    size_t Size() const { return entries.size(); }

private:
    struct Entry {
        Time due;
        uint64_t order;
        T item;
        bool operator<(const Entry& other) const {
            return due != other.due ? due > other.due : order > other.order;
        }
    };
    void Push(Entry entry) {
        entries.push_back(std::move(entry));
        std::push_heap(entries.begin(), entries.end());
    }
    Entry Pop() {
        std::pop_heap(entries.begin(), entries.end());
        auto entry = std::move(entries.back());
        entries.pop_back();
        return entry;
    }

    std::vector<Entry> entries;     ///< a heap; the earliest item is in front
    std::vector<Entry> passedOver;  ///< due items that `mayGoOn` has refused
    uint64_t added = 0;
};

}  // namespace platform
