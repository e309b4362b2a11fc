#pragma once

#include <cstdint>
#include <deque>
#include <random>

#include "platform/core/Reachable.h"

namespace platform {

/// The program's source of chance. Seeded, it repeats itself; scripted, it gives what a test wants.
class Random : public Reachable<Random> {
public:
    explicit Random(uint64_t seed = std::random_device()()) : engine(seed) {}
    void Seed(uint64_t seed) { engine.seed(seed); }

    float Range(float from, float to);  ///< both ends included
    int Range(int from, int to);        ///< without the upper end; `from` when the range is empty
    float Unit() { return Range(0.0f, 1.0f); }

    /// The next draws, as shares of their range in 0..1, before chance goes on.
    void Script(std::initializer_list<double> shares) { script.insert(script.end(), shares); }

private:
    double NextShare();
    std::mt19937_64 engine;
    std::deque<double> script;
};

}  // namespace platform
