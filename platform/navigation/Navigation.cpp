#include "platform/navigation/Navigation.h"

namespace platform {

int Navigation::CellAt(float metres) { return static_cast<int>(std::floor(metres / CellSize)); }

int Navigation::CellOf(int x, int z) {
    constexpr int Side = 64;
    return (x & (Side - 1)) + (z & (Side - 1)) * Side;
}

void Navigation::Put(InTheWay& thing) {
    auto cell = CellOf(CellAt(thing.place.x), CellAt(thing.place.z));
    if (cell == thing.cell) return;
    Remove(thing);
    thing.cell = cell;
    thing.next = cells[cell];
    if (thing.next) thing.next->before = &thing;
    cells[cell] = &thing;
}

void Navigation::Remove(InTheWay& thing) {
    if (thing.cell < 0) return;
    (thing.before ? thing.before->next : cells[thing.cell]) = thing.next;
    if (thing.next) thing.next->before = thing.before;
    thing.next = thing.before = nullptr;
    thing.cell = -1;
}

Vector3 Navigation::KeepAside(const InTheWay& self, const Vector3& direction, float speed) const {
    constexpr float LeastAhead = 0.8f, MostAhead = 3, Margin = 0.15f, Storey = 2;
    // Largest change of the direction, whose length is 1: sideways to pass an obstacle ahead, and away from
    // an obstacle that is too close.
    constexpr float Aside = 1.4f, Apart = 2.5f;
    auto look = std::clamp(speed, LeastAhead, MostAhead);
    float x = direction.x, z = direction.z;
    auto avoid = [&](const InTheWay& other) {
        auto dx = other.place.x - self.place.x, dz = other.place.z - self.place.z;
        auto near = self.radius + other.radius + Margin;
        auto squared = dx * dx + dz * dz;
        if (squared > (near + look) * (near + look)) return;
        if (other.owner == self.owner || std::abs(other.place.y - self.place.y) > Storey) return;
        auto distance = std::sqrt(squared);
        if (distance < near && distance > 1e-4f) {
            auto push = Apart * (near - distance) / near / distance;
            x -= dx * push, z -= dz * push;
        }
        auto ahead = dx * direction.x + dz * direction.z;
        auto right = dx * direction.z - dz * direction.x;  // metres from the straight way to the obstacle
        if (ahead <= 0 || std::abs(right) >= near) return;
        // Pass on the nearer side. When two people meet head on, both go to their right.
        auto middle =
            (other.middle.x - self.place.x) * direction.z - (other.middle.z - self.place.z) * direction.x;
        auto side = middle > Margin ? -1.0f : 1.0f;
        auto strength = Aside * side * (1 - std::max(0.0f, distance - near) / look);
        x += direction.z * strength, z -= direction.x * strength;
    };
    auto left = CellAt(self.place.x - CellSize), back = CellAt(self.place.z - CellSize);
    for (int i = 0; i < 3; ++i) {
        for (int k = 0; k < 3; ++k) {
            for (auto other = cells[CellOf(left + i, back + k)]; other; other = other->next) avoid(*other);
        }
    }
    auto length = std::sqrt(x * x + z * z);
    auto most = std::max(1.0f, length);
    return {x / most, 0, z / most};
}

}  // namespace platform
