#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "platform/physics/Physics.h"
#include "platform/physics/TouchListener.h"
#include "platform/render/Scenery.h"

namespace platform {

/// A world with physics, whose time only the test moves.
struct PhysicsBed {
    explicit PhysicsBed(int framesPerSecond = 50) : framesPerSecond(framesPerSecond) {
        world.SimulateWith(&physics);
    }

    void RunFrame() {
        ++frame;
        time.Advance(frame * Ticks(std::chrono::seconds(1)) / framesPerSecond - time.SinceStart());
        clock.BeginFrame();
        world.BeginFrame();
        world.EndFrame();
    }
    void Pass(float seconds) {
        for (auto left = static_cast<int>(std::round(seconds * framesPerSecond)); left > 0; --left)
            RunFrame();
    }

    /// Creates an inactive object, so that the test can add components before it becomes active.
    SceneObject* Make(const std::string& name, const Vector3& place, SceneObject* parent = nullptr) {
        auto object = world.CreateInactive(name, parent);
        object->SetLocalPosition(place);
        return object;
    }
    Collider* AddSolid(SceneObject& object, const Vector3& size = {1, 1, 1}, Form form = Form::Box) {
        auto collider = object.Add<Collider>();
        collider->size = size;
        collider->form = form;
        return collider;
    }
    Collider* Standing(const std::string& name, const Vector3& place, const Vector3& size) {
        auto object = Make(name, place);
        auto collider = AddSolid(*object, size);
        object->SetActive(true);
        return collider;
    }
    Collider* Floor() { return Standing("Floor", {0, -0.5f, 0}, {200, 1, 200}); }
    Collider* Zone(const std::string& name, const Vector3& place, const Vector3& size) {
        auto object = Make(name, place);
        auto collider = AddSolid(*object, size);
        collider->isZone = true;
        object->SetActive(true);
        return collider;
    }
    Body* Thing(const std::string& name, const Vector3& place, const Vector3& size = {1, 1, 1},
                Form form = Form::Box, float mass = 1) {
        auto object = Make(name, place);
        auto body = object->Add<Body>();
        body->SetMass(mass);
        AddSolid(*object, size, form);
        object->SetActive(true);
        return body;
    }

    int framesPerSecond;
    int64_t frame = 0;
    ManualTime time;
    Clock clock{time};
    Scenery scenery;
    Physics physics;
    World world{clock, nullptr};
};

/// Records the touches that it is told of, and runs the test's action with the other collider.
class Ear : public Component, public TouchListener {
public:
    void OnHit(const Hit& hit) override {
        hits.push_back(hit);
        Tell("hits", *hit.other);
    }
    void OnTouching(Collider&) override { ++touching; }
    void OnEnter(Collider& other) override { Tell("meets", other); }
    void OnInside(Collider&) override { ++inside; }
    void OnLeave(Collider& other) override { Tell("leaves", other); }

    static std::vector<std::string> Taken() { return std::exchange(events, {}); }

    std::function<void(Ear&, Collider& other)> act;
    std::vector<Hit> hits;
    int touching = 0, inside = 0;

private:
    void Tell(const std::string& what, Collider& other) {
        events.push_back(Owner().Name() + " " + what + " " + other.Owner().Name());
        if (act) act(*this, other);
    }
    static inline std::vector<std::string> events;
};

class PhysicsTest : public testing::Test, public PhysicsBed {
protected:
    ~PhysicsTest() override { Ear::Taken(); }
};

MATCHER_P2(IsNear, expected, tolerance, "") { return (arg - expected).Length() <= tolerance; }

}  // namespace platform
