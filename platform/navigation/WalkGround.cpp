#include "platform/navigation/WalkGround.h"

#include <algorithm>

#include "platform/physics/Collider.h"
#include "platform/physics/Walker.h"
#include "platform/render/Mesh.h"
#include "platform/render/MeshView.h"
#include "platform/scene/World.h"

namespace platform {

void WalkGround::AddMesh(const Mesh& mesh, const Matrix4& pose) {
    auto first = static_cast<int32_t>(points.size());
    for (auto& vertex : mesh.vertices) points.push_back(pose.Apply(vertex.position));
    for (auto index : mesh.indices) corners.push_back(first + static_cast<int32_t>(index));
}

void WalkGround::AddBlock(const Matrix4& pose) {
    // Blocks are upright. The block for a leaning box is wider than the box, so that it contains all of it.
    Vector3 middle = pose.Apply({});
    Vector3 along = pose.Apply({0.5f, 0, 0}) - middle, up = pose.Apply({0, 0.5f, 0}) - middle,
            across = pose.Apply({0, 0, 0.5f}) - middle;
    auto height = std::abs(along.y) + std::abs(up.y) + std::abs(across.y);
    // Metres from the middle to each side. Thinner boxes, such as fences, are widened to this, because they
    // could lie between the cells of the map and be missed.
    constexpr float Thinnest = 0.22f;
    auto reach = [&](const Vector3& side) {
        auto length = std::hypot(side.x, side.z);
        auto more = length > 1e-4f ? std::abs(side.x * up.x + side.z * up.z) / (length * length) : 0;
        return Vector2{side.x, side.z} * std::max(1 + more, length > 1e-4f ? Thinnest / length : 1);
    };
    auto a = reach(along), b = reach(across);
    Vector2 center{middle.x, middle.z};
    blocks.push_back({{center - a - b, center - a + b, center + a + b, center + a - b},
                      middle.y - height,
                      middle.y + height});
}

void WalkGround::AddBox(const Matrix4& pose) {
    AddMesh(*Mesh::Of(Shape::Box), pose);
    constexpr float Level = 1e-3f, BelowTop = 0.25f;
    auto up = pose.Apply({0, 1, 0}) - pose.Apply({});
    if (std::abs(up.x) + std::abs(up.z) > Level * std::abs(up.y)) return;
    // The block keeps people out of the box. It ends below the top, so that they can walk there.
    AddBlock(pose);
    blocks.back().upper -= BelowTop;
}

void WalkGround::AddStanding(const World& world) {
    for (auto collider : world.FindAll<Collider>()) {
        auto isWalker = dynamic_cast<Walker*>(collider) != nullptr;
        if (!collider->IsActive() || collider->isZone || isWalker || collider->AttachedTo()) continue;
        auto& object = collider->Owner();
        if (collider->form == Form::Mesh) {
            auto view = object.Find<MeshView>();
            auto mesh = collider->mesh ? collider->mesh : view ? view->Shown() : nullptr;
            if (mesh) AddMesh(*mesh, object.ToWorld());
            continue;
        }
        auto& size = collider->size;
        auto isRound = collider->form != Form::Box;
        auto height = collider->form == Form::Ball ? size.x : size.y;
        Vector3 measures{size.x, height, isRound ? size.x : size.z};
        auto pose = object.ToWorld() * Matrix4::FromPose(collider->center, {}, measures);
        isRound ? AddBlock(pose) : AddBox(pose);
    }
}

}  // namespace platform
