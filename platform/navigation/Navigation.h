#pragma once

#include <array>
#include <memory>
#include <vector>

#include "platform/core/Math.h"
#include "platform/core/Reachable.h"
#include "platform/navigation/WalkMap.h"

namespace platform {

/// A round thing that walkers keep aside of.
struct InTheWay {
    Vector3 place;
    float radius = 0.35f;
    Vector3 middle;  ///< of the whole thing that it is part of: they pass it on the side that is nearer
    const void* owner = nullptr;

private:
    friend class Navigation;
    InTheWay *next = nullptr, *before = nullptr;
    int cell = -1;
};

/// The map that all navigators walk on, and who is where. Without a map they walk straight ahead.
class Navigation : public Reachable<Navigation> {
public:
    Navigation() = default;

    std::shared_ptr<WalkMap> map;

    /// A direction of length 1 or less, changed so that it leads aside of what is in the way ahead.
    Vector3 KeepAside(const InTheWay& self, const Vector3& direction, float speed) const;

    void Put(InTheWay& thing);  ///< where it is now
    void Remove(InTheWay& thing);

private:
    static constexpr float CellSize = 4;  ///< metres: more than anybody looks ahead
    static constexpr int Cells = 4096;    ///< far places share them
    static int CellOf(int x, int z);
    static int CellAt(float metres);

    std::array<InTheWay*, Cells> cells{};
};

}  // namespace platform
