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

/// The least that a coroutine costs: one allocation, and a jump for each step.
struct PlainCoroutine {
    struct promise_type {
        PlainCoroutine get_return_object() {
            return {std::coroutine_handle<promise_type>::from_promise(*this)};
        }
        std::suspend_never initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() {}
    };
    std::coroutine_handle<promise_type> steps;
};

PlainCoroutine CountPlainly(int& count) {
    while (true) {
        ++count;
        co_await std::suspend_always();
    }
}

void StartCoroutines(benchmark::State& state) {
    std::vector<PlainCoroutine> all;
    int count = 0;
    for (auto _ : state) {
        for (int i = 0; i < Count; ++i) all.push_back(CountPlainly(count));
        state.PauseTiming();
        for (auto coroutine : all) coroutine.steps.destroy();
        all.clear();
        state.ResumeTiming();
    }
}

void ResumeCoroutines(benchmark::State& state) {
    std::vector<PlainCoroutine> all;
    int count = 0;
    for (int i = 0; i < Count; ++i) all.push_back(CountPlainly(count));
    for (auto _ : state) {
        for (auto coroutine : all) coroutine.steps.resume();
    }
    for (auto coroutine : all) coroutine.steps.destroy();
}

BENCHMARK(FrameOfIdleObjects)->Name("Frame of 10,000 idle objects/ours");
BENCHMARK(FrameOfNothing)->Name("Frame of 10,000 idle objects/frame of an empty world");
BENCHMARK(FrameCallbacks)->Name("Frame of 10,000 frame callbacks/ours");
BENCHMARK(PlainVirtualCalls)->Name("Frame of 10,000 frame callbacks/plain virtual calls");
BENCHMARK(StartRoutines)->Name("Start 10,000 routines/ours");
BENCHMARK(StartCoroutines)->Name("Start 10,000 routines/plain coroutines");
BENCHMARK(ResumeRoutines)->Name("Resume 10,000 routines/ours");
BENCHMARK(ResumeCoroutines)->Name("Resume 10,000 routines/plain coroutines");

}  // namespace
}  // namespace platform
