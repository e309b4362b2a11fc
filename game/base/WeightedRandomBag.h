#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Random.h"

namespace Game {

/// Chooses random items. An item with a higher weight is chosen more often.
template <class T>
class WeightedRandomBag {
public:
    void AddEntry(T item, float weight) {
        accumulatedWeight += weight;
        entries.push_back({accumulatedWeight, std::move(item)});
    }

    T GetRandom() const {  ///< returns T() if there are no entries
        auto drawn = Random::Current().Unit() * accumulatedWeight;
        for (auto& entry : entries) {
            if (entry.accumulatedWeight >= drawn) return entry.item;
        }
        return {};
    }

private:
    struct Entry {
        float accumulatedWeight;  ///< sum of the weights up to and including this entry
        T item;
    };
    std::vector<Entry> entries;
    float accumulatedWeight = 0;
};

}  // namespace Game
