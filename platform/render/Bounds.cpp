#include "platform/render/Bounds.h"

namespace platform {

Bounds Bounds::Transformed(const Matrix4& pose) const {
    auto& m = pose.m;
    auto stretch = [&](int column) {
        Vector3 axis{m[column * 4], m[column * 4 + 1], m[column * 4 + 2]};
        return Dot(axis, axis);
    };
    return {pose.Apply(center), radius * std::sqrt(std::max({stretch(0), stretch(1), stretch(2)}))};
}

Frustum::Frustum(const Matrix4& toScreen, const Vector3& eye) : eye(eye) {
    auto& m = toScreen.m;
    for (int axis = 0; axis < 3; ++axis) {
        for (int side = 0; side < 2; ++side) {
            auto part = [&](int column) {
                auto value = m[column * 4 + axis];
                return m[column * 4 + 3] + (side == 0 ? value : -value);
            };
            Vector3 inwards{part(0), part(1), part(2)};
            auto length = inwards.Length();
            planes[axis * 2 + side] = {inwards * (1 / length), part(3) / length};
        }
    }
}

bool Frustum::Intersects(const Bounds& bounds) const {
    return std::ranges::all_of(planes, [&](auto& plane) {
        return Dot(plane.inwards, bounds.center) + plane.offset > -bounds.radius;
    });
}

}  // namespace platform
