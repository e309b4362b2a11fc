#pragma once

#include <cstdint>
#include <deque>
#include <random>

#include "platform/core/Reachable.h"

namespace platform {

/// The program's random number generator. The same seed gives the same numbers. Tests can set results by
/// Script().
class Random : public Reachable<Random> {
public:
    explicit Random(uint64_t seed = std::random_device()()) : engine(seed) {}
    void Seed(uint64_t seed) { engine.seed(seed); }

    float Range(float from, float to);  ///< both ends included
    int Range(int from, int to);        ///< `to` is excluded; returns `from` if the range is empty
    float Unit() { return Range(0.0f, 1.0f); }

    /// For tests: sets the next results, one for each number. 0 gives the lowest value of the range that is
    /// asked for, 1 the highest, 0.5 the middle. When all numbers are used up, results are random again.
    void Script(std::initializer_list<double> shares) { script.insert(script.end(), shares); }

private:
    double NextShare();
    std::mt19937_64 engine;
    std::deque<double> script;
};

}  // namespace platform
