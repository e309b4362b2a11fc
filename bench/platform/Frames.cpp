// What a frame costs. The aim: nothing for idle objects, and for frame callbacks at most 1.5 times the plain
// loop.

#include <benchmark/benchmark.h>
#include <memory>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/scene/World.h"

namespace platform {
namespace {

constexpr int Count = 10'000;

class Idle : public Component {};
class Counter : public Component {
public:
    void OnFrame() override { ++count; }
    int count = 0;
};

/// A world in which only frames pass.
struct Running {
    ManualTime time;
    Clock clock{time};
    World world{clock, nullptr};

    template <class T>
    std::vector<T*> Fill() {
        std::vector<T*> all;
        for (int i = 0; i < Count; ++i) all.push_back(world.Create("Object")->template Add<T>());
        return all;
    }
    void RunFrame() {
        time.Advance(std::chrono::milliseconds(16));
        clock.BeginFrame();
        world.BeginFrame();
        world.EndFrame();
    }
};

void FrameOfNothing(benchmark::State& state) {
    Running running;
    for (auto _ : state) running.RunFrame();
}

void FrameOfIdleObjects(benchmark::State& state) {
    Running running;
    running.Fill<Idle>();
    for (auto _ : state) running.RunFrame();
}

void FrameCallbacks(benchmark::State& state) {
    Running running;
    running.Fill<Counter>();
    for (auto _ : state) running.RunFrame();
}

void PlainVirtualCalls(benchmark::State& state) {
    Running running;
    std::vector<Component*> all;
    for (auto counter : running.Fill<Counter>()) all.push_back(counter);
    for (auto _ : state) {
        for (auto component : all) component->OnFrame();
        benchmark::ClobberMemory();
    }
}

Routine CountFrames(int& count) {
    while (true) {
        ++count;
        co_yield NextFrame();
    }
}

void StartRoutines(benchmark::State& state) {
    Running running;
    auto components = running.Fill<Idle>();
    int count = 0;
    for (auto _ : state) {
        for (auto component : components) component->StartRoutine(CountFrames(count));
        state.PauseTiming();
        for (auto component : components) component->StopAllRoutines();
        running.RunFrame();
        state.ResumeTiming();
    }
}

void ResumeRoutines(benchmark::State& state) {
    Running running;
    int count = 0;
    for (auto component : running.Fill<Idle>()) component->StartRoutine(CountFrames(count));
    for (auto _ : state) running.RunFrame();
}

BENCHMARK(FrameOfNothing);
BENCHMARK(FrameOfIdleObjects);
BENCHMARK(FrameCallbacks);
BENCHMARK(PlainVirtualCalls);
BENCHMARK(StartRoutines);
BENCHMARK(ResumeRoutines);

}  // namespace
}  // namespace platform
