// Measures a frame with 10,000 objects. The aims: idle objects take no time, OnFrame() callbacks take at most
// 1.5 times as long as virtual calls in a plain loop, and routines at most twice as long as functions in a
// queue.

#include <benchmark/benchmark.h>
#include <deque>
#include <functional>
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

/// A world without physics, whose frames are run by RunFrame().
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

/// For comparison with routines: a queue of functions, each of which is called once per frame.
class FunctionQueue {
public:
    void Add(std::function<void()> function) { waiting.push_back(std::move(function)); }
    void RunFrame() {
        for (auto count = waiting.size(); count > 0; --count) {
            auto function = std::move(waiting.front());
            waiting.pop_front();
            function();
            waiting.push_back(std::move(function));
        }
    }

private:
    std::deque<std::function<void()>> waiting;
};

/// Calls each function once before adding it to the queue, because a routine also runs at once when it is
/// started.
void StartFunctions(benchmark::State& state) {
    int count = 0;
    for (auto _ : state) {
        FunctionQueue queue;
        for (int i = 0; i < Count; ++i) {
            std::function<void()> function = [&count] { ++count; };
            function();
            queue.Add(std::move(function));
        }
        state.PauseTiming();
        queue = {};
        state.ResumeTiming();
    }
}

void CallFunctions(benchmark::State& state) {
    FunctionQueue queue;
    int count = 0;
    for (int i = 0; i < Count; ++i) queue.Add([&count] { ++count; });
    for (auto _ : state) queue.RunFrame();
}

BENCHMARK(FrameOfIdleObjects)->Name("Frame of 10,000 idle objects/ours");
BENCHMARK(FrameOfNothing)->Name("Frame of 10,000 idle objects/frame of an empty world");
BENCHMARK(FrameCallbacks)->Name("Frame of 10,000 frame callbacks/ours");
BENCHMARK(PlainVirtualCalls)->Name("Frame of 10,000 frame callbacks/plain virtual calls");
BENCHMARK(StartRoutines)->Name("Start 10,000 routines/ours");
BENCHMARK(StartFunctions)->Name("Start 10,000 routines/functions in a queue");
BENCHMARK(ResumeRoutines)->Name("Resume 10,000 routines/ours");
BENCHMARK(CallFunctions)->Name("Resume 10,000 routines/functions in a queue");

}  // namespace
}  // namespace platform
