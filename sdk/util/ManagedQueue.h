#pragma once

#include <algorithm>
#include <list>
#include <utility>

#include "platform/core/Errors.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// A first-in, first-out queue. Elements can also be removed from its middle.
template <class T>
class ManagedQueue {
public:
    const std::list<T>& List() const { return list; }
    size_t Count() const { return list.size(); }
    auto begin() const { return list.begin(); }
    auto end() const { return list.end(); }

    void Enqueue(T element) { list.push_back(std::move(element)); }
    T Dequeue() {  ///< throws NotSupportedError if the queue is empty
        T front = Peek();
        list.pop_front();
        return front;
    }
    const T& Peek() const {  ///< throws NotSupportedError if the queue is empty
        if (list.empty()) throw NotSupportedError("The queue is empty.");
        return list.front();
    }

    bool Remove(const T& element) {  ///< removes only the first equal element; returns false if there is none
        auto place = std::find(list.begin(), list.end(), element);
        if (place == list.end()) return false;
        list.erase(place);
        return true;
    }
    template <class Predicate>
    void RemoveAllMatching(Predicate predicate) {
        list.remove_if(std::move(predicate));
    }
    bool Contains(const T& element) const {
        return std::find(list.begin(), list.end(), element) != list.end();
    }
    void Clear() { list.clear(); }

private:
    std::list<T> list;
};

}  // namespace Veltrane
