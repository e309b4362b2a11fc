// Measures a frame with 200 animated people. The aim is at most 0.7 ms when each plays three animation
// layers, and almost no time when the camera sees none of them.

#include <benchmark/benchmark.h>

#include "platform/animation/Animator.h"
#include "platform/core/Clock.h"
#include "platform/models/ModelView.h"
#include "platform/render/Camera.h"
#include "platform/render/Scenery.h"
#include "platform/render/SkinnedView.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"

namespace platform {
namespace {

struct Crowd {
    explicit Crowd(float cameraTurn) {
        auto model = resources.LoadModel("models/man");
        auto plan = resources.LoadPlan("animation/person");
        for (int i = 0; i < 200; ++i) {
            auto person = world.CreateInactive("Person");
            person->SetPosition({static_cast<float>(i % 20) - 10, 0, static_cast<float>(i) / 20 + 12});
            person->Add<ModelView>()->model = model;
            auto animator = person->Add<Animator>();
            animator->plan = plan;
            person->SetActive(true);
            animator->Set("Speed", 0.01f * static_cast<float>(i));
            animator->Play("PistolAim");
            animator->Play("HandsUp");
            animator->SetLayerWeight(1, 1);
            animator->SetLayerWeight(2, 0.5f);
            views.push_back(person->FindBelow<SkinnedView>());
        }
        world.Create("Camera")->Add<Camera>()->Owner().SetLocalEuler({0, cameraTurn, 0});
    }
    void RunFrame() {
        time.Advance(std::chrono::milliseconds(16));
        clock.BeginFrame();
        world.BeginFrame();
        world.EndFrame();
    }

    ManualTime time;
    Clock clock{time};
    Resources resources{"assets"};
    Scenery scenery;
    World world{clock, nullptr};
    std::vector<SkinnedView*> views;
};

/// Measures people in front of the camera. This includes reading their bones, as the renderer does.
void Seen(benchmark::State& state) {
    Crowd crowd(0);
    for (auto _ : state) {
        crowd.RunFrame();
        for (auto view : crowd.views) {
            for (auto& bone : view->bones) benchmark::DoNotOptimize(bone->ToWorld().m[12]);
        }
    }
}

void Unseen(benchmark::State& state) {
    Crowd crowd(180);
    for (auto _ : state) crowd.RunFrame();
}

/// For comparison: only mixes the animation clips of 200 people, without an Animator, its states and events,
/// or a scene.
void ClipsAlone(benchmark::State& state) {
    Resources resources{"assets"};
    auto model = resources.LoadModel("models/clips");
    auto& motions = *model->motions;
    const MotionClip* clips[] = {motions.Find("idle"), motions.Find("walk"), motions.Find("aim"),
                                 motions.Find("hands_up")};
    auto at = 0.0f;
    for (auto _ : state) {
        for (int i = 0; i < 200; ++i) {
            auto poses = motions.rest;
            at = at < 0.99f ? at + 0.001f : 0;
            for (auto clip : clips) motions.Mix(poses, *clip, at, 0.5f, {});
            benchmark::DoNotOptimize(poses.turns.data());
        }
    }
}

BENCHMARK(Seen)->Name("Frame of 200 figures in three layers/ours");
BENCHMARK(ClipsAlone)->Name("Frame of 200 figures in three layers/mixing their clips alone");
BENCHMARK(Unseen)->Name("Frame of 200 figures out of sight/ours");
BENCHMARK(ClipsAlone)->Name("Frame of 200 figures out of sight/mixing their clips alone");

}  // namespace
}  // namespace platform
