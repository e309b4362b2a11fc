#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <vector>

namespace platform {

/// What waits for its time. Equal times end in the order in which they were added.
template <class T>
class DueQueue {
public:
    void Add(double due, T item) {
        entries.push_back({due, added++, std::move(item)});
        std::push_heap(entries.begin(), entries.end());
    }
    std::optional<T> TakeDue(double now) {
        if (entries.empty() || entries.front().due > now) return std::nullopt;
        std::pop_heap(entries.begin(), entries.end());
        std::optional<T> item = std::move(entries.back().item);
        entries.pop_back();
        return item;
    }
    template <class Condition>
    void RemoveIf(Condition condition) {
        std::erase_if(entries, [&](const Entry& entry) { return condition(entry.item); });
        std::make_heap(entries.begin(), entries.end());
    }
    size_t Size() const { return entries.size(); }

private:
    struct Entry {
        double due;
        uint64_t order;
        T item;
        bool operator<(const Entry& other) const {
            return due != other.due ? due > other.due : order > other.order;
        }
    };
    std::vector<Entry> entries;  ///< a heap, the next one due first
    uint64_t added = 0;
};

}  // namespace platform
