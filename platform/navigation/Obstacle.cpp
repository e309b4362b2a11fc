#include "platform/navigation/Obstacle.h"

#include "platform/core/TypeRegistry.h"

namespace platform {

void Obstacle::Describe(TypeBuilder<Obstacle>& type) {
    type.Field<&Obstacle::center>().Field<&Obstacle::size>();
}

void Obstacle::OnEnable() { Place(); }

void Obstacle::OnStep() {
    if (Owner().PoseVersion() != placedAt) Place();
}

void Obstacle::OnDisable() {
    for (auto& part : parts) Navigation::Current().Remove(part);
    parts.clear();
}

void Obstacle::Place() {
    auto& object = Owner();
    auto middle = object.ToWorld().Apply(center);
    placedAt = object.PoseVersion();
    auto scaled = size * object.Scale();
    auto width = std::abs(scaled.x), depth = std::abs(scaled.z);
    auto narrow = std::max(0.2f, std::min(width, depth)), wide = std::max(width, depth);
    auto count = static_cast<size_t>(std::max(1.0f, std::ceil(wide / narrow)));
    if (count != parts.size()) {
        OnDisable();
        parts.resize(count);
    }
    auto along = object.Rotation() * (width > depth ? Vector3{1, 0, 0} : Vector3{0, 0, 1});
    for (size_t i = 0; i < count; ++i) {
        auto share = count > 1 ? static_cast<float>(i) / static_cast<float>(count - 1) - 0.5f : 0;
        auto& part = parts[i];
        part.radius = narrow / 2;
        part.owner = this;
        part.place = middle + along * (std::abs(width - depth) * share);
        part.middle = middle;
        Navigation::Current().Put(part);
    }
}

void RegisterObstacle(TypeRegistry& types) { AddComponent<Obstacle>(types, "Platform.Obstacle"); }

}  // namespace platform
