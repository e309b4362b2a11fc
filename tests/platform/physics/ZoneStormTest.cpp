#include <random>
#include <set>

#include "platform/physics/Walker.h"
#include "tests/platform/physics/PhysicsTest.h"

namespace platform {
namespace {

/// Records which colliders its object is told of.
class Witness : public Component, public TouchListener {
public:
    using Touch = std::pair<SceneObject*, Collider*>;
    void OnEnter(Collider& other) override { heard.insert({&Owner(), &other}); }
    void OnInside(Collider& other) override { heard.insert({&Owner(), &other}); }
    static inline std::set<Touch> heard;
};

/// Boxes are moved, scaled, switched and hung elsewhere at random; after each step everyone must have heard
/// of exactly what a plain comparison of all boxes finds.
class ZoneStormTest : public PhysicsTest {
protected:
    static constexpr int Solid = 3, Zone = 4, OtherZone = 5;

    int Below(size_t count) { return static_cast<int>(random() % count); }
    Collider& Any() { return *colliders[Below(colliders.size())]; }
    Vector3 AnyPlace() { return {static_cast<float>(Below(5)), 0, static_cast<float>(Below(5))}; }

    void Begin() {
        for (auto collider : colliders) collider->Owner().SetParent(nullptr);
        for (auto collider : colliders) collider->Owner().DestroyNow();
        colliders.clear();
        ignored.clear();
        for (int i = 0; i < 7; ++i) {
            auto object = Make(std::string(1, static_cast<char>('A' + i)), AnyPlace());
            auto collider = i < 6 ? object->Add<Collider>() : object->Add<Walker>();
            collider->form = Form::Box;
            collider->center = {};
            collider->size = {1.2f, 1, 1.2f};
            SetZone(*collider, i % 2);
            object->Add<Witness>();
            if (i < 5) object->Add<Body>()->hasWeight = false;
            if (i % 3 == 0 && i < 5) object->Find<Body>()->SetKinematic(true);
            object->SetActive(true);
            colliders.push_back(collider);
        }
    }

    static void SetZone(Collider& collider, bool isZone) {
        collider.isZone = isZone;
        collider.Owner().SetLayer(isZone ? Zone : Solid);
        collider.Reshape();
    }

    void Change() {
        auto& collider = Any();
        auto& object = collider.Owner();
        auto body = object.Find<Body>();
        switch (Below(12)) {
            case 0:
                return object.SetLocalScale(Vector3{1, 1, 1} * (Below(2) ? 1.0f : 1.5f));
            case 1:
                if (auto& to = Any().Owner(); !to.IsBelow(object)) object.SetParent(&to, Below(2));
                return;
            case 2:
                return object.SetParent(nullptr);
            case 3:
                return collider.SetEnabled(!collider.IsEnabled());
            case 4:
                return object.SetActive(!object.IsActiveSelf());
            case 5:
                return body ? body->SetEnabled(!body->IsEnabled()) : void();
            case 6:
                return body ? body->SetKinematic(!body->IsKinematic()) : void();
            case 7:
                return IsWalker(collider) ? void() : SetZone(collider, !collider.isZone);
            case 8:
                if (!collider.isZone) return;
                object.SetLayer(object.Layer() == Zone ? OtherZone : Zone);
                return collider.Reshape();
            case 9:
                physics.SetLayersTouch(Solid, OtherZone, !physics.DoLayersTouch(Solid, OtherZone));
                return;
            case 10:
                if (auto& other = Any(); &other != &collider) {
                    auto pair = PairOf(&collider, &other);
                    auto isNew = ignored.insert(pair).second;
                    if (!isNew) ignored.erase(pair);
                    physics.Ignore(collider, other, isNew);
                }
                return;
            default:
                return object.SetPosition(AnyPlace());
        }
    }

    using Pair = std::pair<Collider*, Collider*>;
    static Pair PairOf(Collider* a, Collider* b) { return std::minmax(a, b); }

    static bool IsWalker(const Collider& collider) { return dynamic_cast<const Walker*>(&collider); }
    static Body* BodyOf(const Collider& collider) {
        if (IsWalker(collider)) return nullptr;
        for (auto object = &collider.Owner(); object; object = object->Parent()) {
            if (auto body = object->Find<Body>(); body && body->IsActive()) return body;
        }
        return nullptr;
    }

    /// How deep two colliders overlap.
    static float Depth(const Collider& a, const Collider& b) {
        auto way = a.Owner().Position() - b.Owner().Position();
        auto reach = (a.size * a.Owner().Scale() + b.size * b.Owner().Scale()) * 0.5f;
        return std::min({reach.x - std::abs(way.x), reach.y - std::abs(way.y), reach.z - std::abs(way.z)});
    }

    void Compare() {
        std::set<Witness::Touch> expected, unclear;
        for (auto a : colliders) {
            for (auto b : colliders) {
                if (a == b || !a->IsActive() || !b->IsActive() || !(a->isZone || b->isZone)) continue;
                if (ignored.contains(PairOf(a, b))) continue;
                if (!physics.DoLayersTouch(a->Owner().Layer(), b->Owner().Layer())) continue;
                auto body = BodyOf(*a);
                auto depth = Depth(*a, *b);
                auto isOfOne = body == BodyOf(*b) && !IsWalker(*a) && !IsWalker(*b);
                if (isOfOne || depth < -0.03f) continue;
                auto& touches = depth < 0.03f ? unclear : expected;
                touches.insert({&a->Owner(), b});
                if (body) touches.insert({&body->Owner(), b});
            }
        }
        auto tell = [](auto& touch) { return touch.first->Name() + " and " + touch.second->Owner().Name(); };
        for (auto& touch : expected) EXPECT_TRUE(Witness::heard.contains(touch)) << tell(touch);
        for (auto& touch : Witness::heard)
            EXPECT_TRUE(expected.contains(touch) || unclear.contains(touch)) << tell(touch);
    }

    std::mt19937 random;
    std::vector<Collider*> colliders;
    std::set<Pair> ignored;
};

TEST_F(ZoneStormTest, EveryoneHearsOfExactlyWhoIsThere) {
    physics.SetLayersTouch(Solid, Solid, false);  // they would push each other away
    for (uint32_t seed = 0; seed < 40; ++seed) {
        random.seed(seed);
        Begin();
        for (int step = 0; step < 80; ++step) {
            for (auto changes = Below(3); changes > 0; --changes) Change();
            Witness::heard.clear();
            RunFrame();
            Compare();
            ASSERT_FALSE(HasFailure()) << "in step " << step << " of " << seed;
        }
    }
}

}  // namespace
}  // namespace platform
