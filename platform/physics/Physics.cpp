#include "platform/physics/Physics.h"

#include "platform/core/Clock.h"
#include "platform/physics/PhysicsWorld.h"
#include "platform/physics/Ragdoll.h"
#include "platform/physics/Walker.h"
#include "platform/physics/Wheel.h"

namespace platform {

Physics::Physics() : inside(std::make_unique<PhysicsWorld>()) {}
Physics::~Physics() = default;

void Physics::Ignore(Collider& a, Collider& b, bool ignore) {
    if (ignore) {
        a.hasIgnored = b.hasIgnored = true;
        inside->ignored.insert(PhysicsWorld::PairOf(a, b));
    } else {
        inside->ignored.erase(PhysicsWorld::PairOf(a, b));
    }
    inside->ApplyChanges(Zones::Count);
    auto first = a.InWorld(), second = b.InWorld();
    if (!first || !second) return;
    inside->ForgetPair(*first, *second);
    inside->UpdateContacts(*first);
}

void Physics::SetLayersTouch(int a, int b, bool touch) {
    Layers::NameOf(a), Layers::NameOf(b);  // throws for an invalid layer
    for (auto [one, other] : {std::pair(a, b), std::pair(b, a)}) {
        auto bit = LayerMask(1) << other;
        auto& mask = inside->layersTouched[one];
        mask = touch ? mask | bit : mask & ~bit;
    }
    auto& near = *inside->broadphase.getOverlappingPairCache();
    for (int i = 0; i < near.getNumOverlappingPairs(); ++i) {
        auto& pair = near.getOverlappingPairArray()[i];
        near.cleanOverlappingPair(pair, &inside->dispatcher);
        for (auto proxy : {pair.m_pProxy0, pair.m_pProxy1})
            inside->UpdateContacts(*static_cast<btCollisionObject*>(proxy->m_clientObject));
    }
}

bool Physics::DoLayersTouch(int a, int b) const { return inside->layersTouched[a] >> b & 1; }

/// Shows the exact poses of the last step instead of interpolated ones, because step callbacks read them.
void Physics::BeginSteps() {
    inside->isShowing = true;
    for (auto body : inside->moving) {
        if (body && body->isSmooth && body->changeIndex == ~0u) body->Show(1);
    }
    inside->isShowing = false;
}

void Physics::Step() {
    inside->ApplyChanges(Zones::Count);
    auto& bodies = inside->bodies;
    if (inside->gaps * 4 > bodies.size()) {
        std::erase(bodies, nullptr);
        for (size_t i = 0; i < bodies.size(); ++i) bodies[i]->index = static_cast<uint32_t>(i);
        inside->gaps = 0;
    }
    for (auto wheel : inside->wheels) wheel->Follow();
    for (auto body : bodies) {
        if (!body) continue;
        if (!body->wheels.empty()) Wheel::Step(*body, *inside);
        if (body->parts->solid.isActive()) body->BeginStep();
    }
    for (auto walker : inside->walkers) walker->BeginStep();

    inside->touches.LookAroundWalkers(*inside);
    inside->bullet.stepSimulation(Clock::FixedStep(), 0);
    inside->touches.Look(inside->dispatcher);
    for (auto thing : inside->activatedOnce) thing->forceActivationState(ISLAND_SLEEPING);
    inside->activatedOnce.clear();

    inside->isShowing = true;
    for (auto body : inside->moving) {
        if (body) body->movingAt = ~0u;
    }
    inside->moving.clear();
    for (auto body : bodies) {
        if (!body || body->isKinematic || !body->parts->solid.isActive()) continue;
        body->movingAt = static_cast<uint32_t>(inside->moving.size());
        inside->moving.push_back(body);
    }
    for (auto body : inside->moving) body->EndStep();
    inside->isShowing = false;
    for (auto walker : inside->walkers) walker->EndStep();
    for (auto ragdoll : inside->fallen) {
        ragdoll->Rest();
        ragdoll->StayOutside();
    }
    inside->touches.NotifyListeners();
}

void Physics::EndSteps(float share) {
    inside->isShowing = true;
    for (auto body : inside->moving) {
        if (body && body->isSmooth && body->changeIndex == ~0u) body->Show(share);
    }
    inside->isShowing = false;
    inside->stepShare = share;
}

}  // namespace platform
