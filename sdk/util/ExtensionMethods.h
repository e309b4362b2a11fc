#pragma once

// Operations on lists and scene objects that the whole SDK shares.

#include <functional>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "platform/core/Random.h"
#include "platform/core/Text.h"
#include "platform/scene/SceneObject.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// Returns a random number from 0 to `end` - 1.
using Randomizer = std::function<int(int end)>;

inline int DrawBelow(int end) { return Random::Current().Range(0, end); }

/// Returns a random element, or T() if the list is empty.
template <class T>
T PickRandom(const std::vector<T>& list, const Randomizer& randomizer = DrawBelow) {
    return list.empty() ? T() : list[static_cast<size_t>(randomizer(static_cast<int>(list.size())))];
}

template <class List>
void Shuffle(List& list, const Randomizer& randomizer = DrawBelow) {
    for (auto left = static_cast<int>(std::size(list)); left > 1; --left) {
        auto drawn = static_cast<size_t>(randomizer(left));
        std::swap(list[drawn], list[static_cast<size_t>(left - 1)]);
    }
}

/// Returns the last element, or T() if the list is empty.
template <class T>
T Last(const std::vector<T>& list) {
    return list.empty() ? T() : list.back();
}

/// Swaps two elements. Does nothing if an index is out of range.
template <class List>
void Swap(List& list, int indexA, int indexB) {
    auto size = static_cast<int>(std::size(list));
    if (indexA < 0 || indexB < 0 || indexA >= size || indexB >= size) return;
    std::swap(list[static_cast<size_t>(indexA)], list[static_cast<size_t>(indexB)]);
}

/// Returns the first element for each key, in the order of the list.
template <class T, class KeySelector>
std::vector<T> DistinctBy(const std::vector<T>& source, KeySelector keySelector) {
    std::unordered_set<std::decay_t<std::invoke_result_t<KeySelector&, const T&>>> known;
    std::vector<T> distinct;
    for (auto& element : source) {
        if (known.insert(keySelector(element)).second) distinct.push_back(element);
    }
    return distinct;
}

/// Sorts items so that each one comes after its dependencies, and otherwise keeps their order:
///
///     A needs C, C needs B:  A B C  →  B C A
///
/// Dependencies that aren't in the source are added to the result. If items depend on each other in a cycle,
/// Visit() throws, or ignores the dependency that closes the cycle.
template <class T>
class TopologicalSorter {
public:
    using Dependencies = std::function<std::vector<T>(const T&)>;

    TopologicalSorter(const Dependencies& dependencies, bool throwOnCycle)
        : dependencies(dependencies), throwOnCycle(throwOnCycle) {}

    void Visit(const T& item) {
        auto [place, isNew] = isSorted.emplace(item, false);
        if (!isNew) {
            if (throwOnCycle && !place->second) {
                throw std::runtime_error(Format("Cyclic dependency found on item '{0}'", TextOf(item)));
            }
            return;
        }
        if (dependencies) {
            for (auto& dependency : dependencies(item)) Visit(dependency);
        }
        isSorted[item] = true;
        sorted.push_back(item);
    }

    std::vector<T> sorted;

private:
    static std::string TextOf(const T& item) {
        if constexpr (std::is_convertible_v<const T&, FormatArgument>) {
            return Format("{0}", item);
        } else {
            return item->ToString();
        }
    }

    const Dependencies& dependencies;
    bool throwOnCycle;
    std::unordered_map<T, bool> isSorted;  ///< visited items; false until their dependencies are sorted
};

template <class T>
std::vector<T> TopologicalSort(
    const std::vector<T>& source,
    const std::type_identity_t<std::function<std::vector<T>(const T&)>>& dependencies, bool throwOnCycle) {
    TopologicalSorter<T> sorter(dependencies, throwOnCycle);
    for (auto& item : source) sorter.Visit(item);
    return std::move(sorter.sorted);
}

/// Finds components of type T in the object's descendants, in hierarchy order. Doesn't search the children of
/// a descendant that has such a component.
template <class T>
void AddFirstComponents(const SceneObject& object, std::vector<T*>& found) {
    for (auto child : object.Children()) {
        if (auto component = child->Find<T>()) {
            found.push_back(component);
        } else {
            AddFirstComponents(*child, found);
        }
    }
}

template <class T>
std::vector<T*> GetFirstComponents(const Component& component) {
    std::vector<T*> found;
    AddFirstComponents(component.Owner(), found);
    return found;
}

}  // namespace Veltrane
