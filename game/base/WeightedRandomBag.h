#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Random.h"

namespace Game {

/// Items of which one is drawn, the heavier the more often.
template <class T>
class WeightedRandomBag {
public:
    void AddEntry(T item, float weight) {
        accumulatedWeight += weight;
        entries.push_back({accumulatedWeight, std::move(item)});
    }

    T GetRandom() const {  ///< T's default from an empty bag
        auto drawn = Random::Current().Unit() * accumulatedWeight;
        for (auto& entry : entries) {
            if (entry.accumulatedWeight >= drawn) return entry.item;
        }
        return {};
    }

private:
    struct Entry {
        float accumulatedWeight;  ///< up to and including this one
        T item;
    };
    std::vector<Entry> entries;
    float accumulatedWeight = 0;
};

}  // namespace Game
