#include "platform/physics/Ragdoll.h"

#include <algorithm>

#include "platform/physics/PhysicsWorld.h"

namespace platform {
namespace {

struct Joint {
    enum Kind { None, Cone, Hinge } kind = None;
    /// Limits in radians. Cone: `first` and `second` are the largest swings about two axes, `twist` is the
    /// largest twist. Hinge: `first` is the smallest angle, `second` the largest.
    float first = 0, second = 0, twist = 0;
};

/// A limb: its bone, and the body that it gets when the figure falls.
struct Part {
    const char* bone;
    int parent;       ///< index in Parts of the limb to which this one is joined; -1 for the hips
    const char* end;  ///< name of the bone at which the limb ends; if null, `from` and `to` are used
    /// Ends of the capsule's axis in metres from the bone, for a figure whose head bone is 1.5 m above its
    /// feet. They are scaled for figures of other sizes.
    Vector3 from, to;
    float radius, mass;
    Joint joint;
};

constexpr Joint Shoulder{Joint::Cone, 1.5f, 1.5f, 0.8f}, Elbow{Joint::Hinge, -2.3f, 0.05f};
constexpr Joint Hip{Joint::Cone, 1.0f, 0.6f, 0.4f}, Knee{Joint::Hinge, -0.05f, 2.3f};
constexpr float HeadHeight = 1.5f;
const Part Parts[] = {
    {"hips", -1, nullptr, {-0.1f, 0.04f, 0}, {0.1f, 0.04f, 0}, 0.13f, 15, {}},
    {"spine", 0, nullptr, {0, 0.13f, 0}, {0, 0.32f, 0}, 0.15f, 22, {Joint::Cone, 0.4f, 0.5f, 0.4f}},
    {"head", 1, nullptr, {0, 0.12f, 0.01f}, {0, 0.17f, 0.01f}, 0.1f, 5, {Joint::Cone, 0.6f, 0.6f, 0.8f}},
    {"arm_l", 1, "forearm_l", {}, {}, 0.05f, 2.5f, Shoulder},
    {"forearm_l", 3, "hand_l", {}, {}, 0.045f, 2, Elbow},
    {"arm_r", 1, "forearm_r", {}, {}, 0.05f, 2.5f, Shoulder},
    {"forearm_r", 5, "hand_r", {}, {}, 0.045f, 2, Elbow},
    {"thigh_l", 0, "shin_l", {}, {}, 0.08f, 6.5f, Hip},
    {"shin_l", 7, "foot_l", {}, {}, 0.06f, 3.5f, Knee},
    {"thigh_r", 0, "shin_r", {}, {}, 0.08f, 6.5f, Hip},
    {"shin_r", 9, "foot_r", {}, {}, 0.06f, 3.5f, Knee},
};

// Iterations of Bullet's solver. With its default of 10, limbs drift apart by 6 to 13 cm.
constexpr int JointRounds = 30;
// Limbs that are slower than CalmSpeed (m/s) for CalmSteps are put to sleep, because joints never come quite
// to rest.
constexpr float CalmSpeed = 0.5f;
constexpr int CalmSteps = 50;

constexpr const char* SolidName = "Solid";  // name of the child objects that have the limbs' colliders

SceneObject* FindBone(const SceneObject& below, std::string_view name) {
    for (auto child : below.Children()) {
        if (child->Name() == name) return child;
        if (auto found = FindBone(*child, name)) return found;
    }
    return nullptr;
}

}  // namespace

/// A limb of this figure. Poses and positions are in the figure's space, and were measured while it stood.
struct Ragdoll::Bone {
    const Part* part;
    Ref<SceneObject> object;
    Pose rest;
    float radius;      ///< metres
    Vector3 from, to;  ///< the ends of its capsule's axis
    Ref<Collider> solid;
};

Ragdoll::Ragdoll() = default;
Ragdoll::~Ragdoll() = default;

void Ragdoll::OnCreate() {
    Measure();
    // A copy of a fallen figure also has copies of its bodies and colliders. Remove them: it creates its own
    // when it falls.
    for (auto& bone : bones) {
        auto solid = bone.object->FindChild(SolidName);
        if (!solid) continue;
        solid->DestroyNow();
        if (auto body = bone.object->Find<Body>()) body->DestroyNow();
    }
}

void Ragdoll::Measure() {
    auto back = Owner().Rotation().Inverse();
    auto placeOf = [&](const SceneObject& bone) { return back * (bone.Position() - Owner().Position()); };
    auto head = FindBone(Owner(), "head");
    auto scale = head ? placeOf(*head).y / HeadHeight : 1;
    bones.clear();
    for (auto& part : Parts) {
        auto object = FindBone(Owner(), part.bone);
        if (!object) {
            bones.clear();
            return;
        }
        auto radius = part.radius * scale;
        Bone bone{&part, object, {placeOf(*object), back * object->Rotation()}, radius, {}, {}, {}};
        if (part.end) {
            auto end = FindBone(Owner(), part.end);
            auto way = (end ? placeOf(*end) : bone.rest.position - Vector3{0, 0.25f, 0}) - bone.rest.position;
            auto inward = Normalized(way) * radius;
            bone.from = bone.rest.position + inward;
            bone.to = bone.rest.position + way - inward * 0.5f;
        } else {
            bone.from = bone.rest.position + part.from * scale;
            bone.to = bone.rest.position + part.to * scale;
        }
        bones.push_back(bone);
    }
}

void Ragdoll::MakeBodies() {
    if (bones.empty()) Measure();
    if (std::ranges::any_of(bones, [](auto& bone) { return !bone.object; })) return;
    family = ++Physics::Current().inside->families;
    for (auto& bone : bones) {
        auto way = bone.to - bone.from;
        auto back = bone.rest.rotation.Inverse();
        auto along = shortestArcQuat(btVector3(0, 1, 0), ToBullet(Normalized(way)));
        auto solid = World().CreateInactive(SolidName, bone.object);
        solid->SetLayer(bone.object->Layer());
        solid->SetTag(bone.object->Tag());
        auto unit = 1 / bone.object->Scale().y;  // length of a metre in the bone's space
        solid->SetLocalPosition(back * ((bone.from + bone.to) * 0.5f - bone.rest.position) * unit);
        solid->SetLocalRotation(back * FromBullet(along));
        bone.solid = solid->Add<Collider>();
        bone.solid->form = Form::Capsule;
        auto width = 2 * bone.radius;
        bone.solid->size = Vector3{width, way.Length() + width, width} * unit;
        auto body = bone.object->Add<Body>();
        body->SetMass(bone.part->mass);
        body->family = family;
        bodies.push_back(body);
    }
}

void Ragdoll::Fall(const Vector3& velocity) {
    if (isFallen || !IsActive()) return;
    if (bodies.empty()) MakeBodies();
    if (bodies.empty()) return;
    if (std::ranges::any_of(bodies, [](auto& body) { return !body; })) return;
    if (std::ranges::any_of(bones, [](auto& bone) { return !bone.solid; })) return;
    isFallen = true;
    calmSteps = 0;
    for (size_t i = 0; i < bones.size(); ++i) {
        bones[i].solid->Owner().SetActive(true);
        bodies[i]->SetEnabled(true);
        bodies[i]->SetVelocity(velocity);
        bodies[i]->SetTurning({});
    }
    Join();
    Physics::Current().inside->fallen.push_back(this);
}

void Ragdoll::Stand() {
    if (!std::exchange(isFallen, false)) return;
    std::erase(Physics::Current().inside->fallen, this);
    Unjoin();
    for (size_t i = 0; i < bones.size(); ++i) {
        if (bodies[i]) bodies[i]->SetEnabled(false);
        if (bones[i].solid) bones[i].solid->Owner().SetActive(false);
    }
}

void Ragdoll::OnDisable() { Stand(); }

btTransform Ragdoll::CenterAtRest(size_t bone) const {
    auto& rest = bones[bone].rest;
    btTransform pose(ToBullet(rest.rotation), ToBullet(rest.position));
    pose.setOrigin(pose * bodies[bone]->Live()->center);
    return pose;
}

void Ragdoll::Join() {
    auto& bullet = Physics::Current().inside->bullet;
    for (size_t i = 1; i < bones.size(); ++i) {
        auto& joint = bones[i].part->joint;
        auto parent = static_cast<size_t>(bones[i].part->parent);
        if (!bodies[parent]->Live() || !bodies[i]->Live()) continue;  // inactive bodies can't be joined
        auto &upper = bodies[parent]->Live()->solid, &lower = bodies[i]->Live()->solid;
        // Both bodies get the joint's axes as they were when the figure stood, so the limits are measured
        // from that pose.
        auto axis = joint.kind == Joint::Hinge ? btVector3(0, 1, 0) : btVector3(0, 0, 1);
        btTransform frame(btQuaternion(axis, SIMD_HALF_PI), ToBullet(bones[i].rest.position));
        auto inUpper = CenterAtRest(parent).inverse() * frame, inLower = CenterAtRest(i).inverse() * frame;
        if (joint.kind == Joint::Hinge) {
            auto hinge = std::make_unique<btHingeConstraint>(upper, lower, inUpper, inLower);
            hinge->setLimit(joint.first, joint.second);
            joints.push_back(std::move(hinge));
        } else {
            auto cone = std::make_unique<btConeTwistConstraint>(upper, lower, inUpper, inLower);
            cone->setLimit(joint.first, joint.second, joint.twist);
            joints.push_back(std::move(cone));
        }
        joints.back()->setOverrideNumSolverIterations(JointRounds);
        bullet.addConstraint(joints.back().get(), true);
    }
}

void Ragdoll::Unjoin() {
    auto& bullet = Physics::Current().inside->bullet;
    for (auto& joint : joints) {
        // Only remove joints that Bullet still has: Body::OnDisable() has removed those of disabled bodies.
        for (int i = 0; i < bullet.getNumConstraints(); ++i) {
            if (bullet.getConstraint(i) == joint.get()) {
                bullet.removeConstraint(joint.get());
                break;
            }
        }
    }
    joints.clear();
}

bool Ragdoll::IsSlowerThan(float speed) const {
    return std::ranges::all_of(bodies, [speed](auto& body) {
        return !body || body->IsAsleep() || body->Velocity().Length() < speed;
    });
}

void Ragdoll::StayOutside() {
    // Share of a limb's radius that must stay outside. The rest is left to Bullet, so that limbs can lie on
    // the ground and slide.
    constexpr float Core = 0.8f;
    constexpr float Least = 1e-4f;  // metres; limbs that moved less are skipped
    auto& physics = Physics::Current();
    for (size_t i = 0; i < bones.size(); ++i) {
        auto parts = bodies[i] ? bodies[i]->Live() : nullptr;
        if (!parts || !parts->solid.isActive() || !bones[i].solid) continue;
        auto& last = parts->last;
        auto from = last.position + last.rotation * FromBullet(parts->center);
        auto way = FromBullet(parts->solid.getWorldTransform().getOrigin()) - from;
        auto length = way.Length();
        if (length < Least) continue;
        auto layers = physics.inside->layersTouched[bones[i].solid->Owner().Layer()];
        auto wall =
            physics.CastBall({from, Normalized(way), length}, bones[i].radius * Core, layers, Movers::Skip);
        if (!wall) continue;
        auto out = wall->normal * (Dot(way, wall->normal) * (wall->distance / length - 1));
        parts->now.position = parts->now.position + out;
        parts->solid.setWorldTransform(parts->CenterPose());
    }
}

void Ragdoll::Rest() {
    if (bodies.front() && bodies.front()->IsAsleep()) {
        calmSteps = 0;
        return;
    }
    calmSteps = IsSlowerThan(CalmSpeed) ? calmSteps + 1 : 0;
    if (calmSteps < CalmSteps) return;
    for (auto& body : bodies) {
        if (body) body->Sleep();
    }
}

void RegisterRagdoll(TypeRegistry& types) { AddComponent<Ragdoll>(types, "Platform.Ragdoll"); }

}  // namespace platform
