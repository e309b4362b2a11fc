#include "platform/navigation/Obstacle.h"

#include "platform/core/TypeRegistry.h"

namespace platform {

void Obstacle::Describe(TypeBuilder<Obstacle>& type) {
    type.Field<&Obstacle::center>().Field<&Obstacle::size>();
}

void Obstacle::OnEnable() {
    auto narrow = std::max(0.2f, std::min(size.x, size.z)), along = std::max(size.x, size.z);
    parts.assign(static_cast<size_t>(std::ceil(along / narrow)), {});
    for (auto& part : parts) {
        part.radius = narrow / 2;
        part.owner = this;
    }
    Place();
}

void Obstacle::OnStep() {
    if (Owner().PoseVersion() != placedAt) Place();
}

void Obstacle::OnDisable() {
    for (auto& part : parts) Navigation::Current().Remove(part);
}

void Obstacle::Place() {
    auto& pose = Owner().ToWorld();
    placedAt = Owner().PoseVersion();
    auto isWide = size.x > size.z;
    auto spread = std::abs(size.x - size.z);
    for (size_t i = 0; i < parts.size(); ++i) {
        auto share =
            parts.size() > 1 ? static_cast<float>(i) / static_cast<float>(parts.size() - 1) - 0.5f : 0;
        auto along = Vector3{isWide ? 1.0f : 0, 0, isWide ? 0 : 1.0f} * (spread * share);
        parts[i].place = pose.Apply(center + along);
        parts[i].middle = pose.Apply(center);
        Navigation::Current().Put(parts[i]);
    }
}

void RegisterObstacle(TypeRegistry& types) { AddComponent<Obstacle>(types, "Platform.Obstacle"); }

}  // namespace platform
