// Measures a step of 200 people who walk through a town, and get a new goal when they arrive. It is compared
// with DetourCrowd, with the same map and people. The aim is to be faster than DetourCrowd, which also keeps
// people from walking into each other.

#include <DetourCrowd.h>
#include <benchmark/benchmark.h>
#include <cmath>
#include <memory>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/navigation/Navigator.h"
#include "platform/scene/World.h"

namespace platform {
namespace {

constexpr int People = 200, Blocks = 8, SettlingSteps = 200;
constexpr float Block = 44, Building = 24, Step = 0.02f;

std::shared_ptr<WalkMap> Town() {
    static auto map = [] {
        WalkGround ground;
        ground.AddBox(Matrix4::FromPose({0, -0.5f, 0}, {}, {Blocks * Block, 1, Blocks * Block}));
        for (int i = 0; i < Blocks * Blocks; ++i) {
            auto x = static_cast<float>(i % Blocks) - Blocks / 2 + 0.5f;
            auto z = static_cast<float>(i / Blocks) - Blocks / 2 + 0.5f;
            ground.AddBlock(Matrix4::FromPose({x * Block, 10, z * Block}, {}, {Building, 20, Building}));
        }
        return WalkMap::Bake(ground);
    }();
    return map;
}

/// Random positions in the streets. They are the same in each run.
class Goals {
public:
    Vector3 Next() { return {Street(), 0, Pick(Blocks * Block) - Blocks * Block / 2}; }

private:
    float Pick(float below) {
        state = state * 1664525 + 1013904223;
        return static_cast<float>(state >> 8) / 16777216.0f * below;
    }
    float Street() { return (std::floor(Pick(Blocks - 1)) - Blocks / 2 + 1) * Block + Pick(6) - 3; }
    uint32_t state = 1;
};

void StepOfWalkers(benchmark::State& state) {
    ManualTime time;
    Clock clock(time);
    Navigation navigation;
    World world(clock, nullptr);
    navigation.map = Town();
    Goals goals;
    std::vector<Navigator*> people;
    for (int i = 0; i < People; ++i) {
        auto person = world.Create("Person");
        person->SetPosition(goals.Next());
        people.push_back(person->Add<Navigator>());
        people.back()->speed = 2;
        people.back()->GoTo(goals.Next());
    }
    auto step = [&] {
        time.Advance(std::chrono::milliseconds(20));
        clock.BeginFrame();
        world.BeginFrame();
        world.EndFrame();
        for (auto person : people) {
            if (person->RemainingDistance() < 1.5f) person->GoTo(goals.Next());
        }
    };
    for (int i = 0; i < SettlingSteps; ++i) step();
    for (auto _ : state) step();
}

void StepOfCrowd(benchmark::State& state) {
    auto map = Town();
    std::unique_ptr<dtCrowd, decltype(&dtFreeCrowd)> crowd(dtAllocCrowd(), dtFreeCrowd);
    crowd->init(People, 0.6f, &map->InDetour());
    Goals goals;
    dtQueryFilter filter;
    auto pick = [&](float* place) {
        dtPolyRef area = 0;
        const float around[3] = {3, 3, 3};
        while (!area) {
            auto goal = goals.Next();
            crowd->getNavMeshQuery()->findNearestPoly(&goal.x, around, &filter, &area, place);
        }
        return area;
    };
    std::vector<Vector3> goalOf(People);
    auto send = [&](int i) {
        auto area = pick(&goalOf[i].x);
        crowd->requestMoveTarget(i, area, &goalOf[i].x);
    };
    for (int i = 0; i < People; ++i) {
        dtCrowdAgentParams person{};
        person.radius = 0.35f, person.height = 1.8f;
        person.maxAcceleration = 8, person.maxSpeed = 2;
        person.collisionQueryRange = 4, person.pathOptimizationRange = 10, person.separationWeight = 1;
        person.updateFlags = DT_CROWD_ANTICIPATE_TURNS | DT_CROWD_OPTIMIZE_VIS | DT_CROWD_OPTIMIZE_TOPO |
                             DT_CROWD_OBSTACLE_AVOIDANCE | DT_CROWD_SEPARATION;
        float place[3];
        pick(place);
        crowd->addAgent(place, &person);
        send(i);
    }
    auto step = [&] {
        crowd->update(Step, nullptr);
        for (int i = 0; i < People; ++i) {
            auto place = crowd->getAgent(i)->npos;
            if (std::hypot(place[0] - goalOf[i].x, place[2] - goalOf[i].z) < 1.5f) send(i);
        }
    };
    for (int i = 0; i < SettlingSteps; ++i) step();
    for (auto _ : state) step();
}

BENCHMARK(StepOfWalkers)->Name("Step 200 walkers/ours");
BENCHMARK(StepOfCrowd)->Name("Step 200 walkers/detour crowd");

}  // namespace
}  // namespace platform
