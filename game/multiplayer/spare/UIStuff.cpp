#include "game/multiplayer/spare/UIStuff.h"

#include <utility>

#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

/// Runs an animation on its object. If the object is hidden before the end, the property gets its end
/// value and `onComplete` is called at once.
class UITween : public Component {
public:
    static void Describe(TypeBuilder<UITween>&) {}

    using Set = std::function<void(float share)>;

    static void Run(SceneObject& object, float seconds, const Set& set,
                    const UIStuff::Done& onComplete = {}) {
        auto tween = object.Find<UITween>();
        if (!tween) tween = object.Add<UITween>();
        tween->StopAllRoutines();
        set(0);
        tween->finish = [set, onComplete] {
            set(1);
            if (onComplete) onComplete();
        };
        if (UIStuff::useTween && seconds > 0 && object.IsActive()) {
            tween->StartRoutine(Change(*tween, seconds, set));
        } else {
            tween->Finish();
        }
    }
    void OnDisable() override {
        StopAllRoutines();
        if (!Owner().IsEnding()) Finish();
    }

private:
    void Finish() {
        if (auto run = std::exchange(finish, {})) run();
    }
    static Routine Change(UITween& tween, float seconds, Set set) {
        for (float time = 0; time < seconds; time += tween.World().Time().Delta()) {
            auto left = 1 - time / seconds;
            set(1 - left * left);  // slows down towards the end
            co_yield NextFrame();
        }
        tween.Finish();
    }

    std::function<void()> finish;  ///< sets the end value; empty when no animation runs
};

float Between(float from, float to, float share) { return from + (to - from) * share; }

}  // namespace

void UIStuff::ModifyAlpha(Image& image, float from, float to, float time, const Done& onComplete) {
    auto set = [&image, color = image.OwnColor(), from, to](float share) mutable {
        color.alpha = Between(from, to, share);
        image.SetColor(color);
    };
    UITween::Run(image.Owner(), time, set, onComplete);
}

void UIStuff::ModifyColor(Image& image, const Color& from, const Color& to, float time) {
    UITween::Run(image.Owner(), time, [&image, from, to](float share) {
        image.SetColor({Between(from.red, to.red, share), Between(from.green, to.green, share),
                        Between(from.blue, to.blue, share), Between(from.alpha, to.alpha, share)});
    });
}

void UIStuff::ModifyLocalScale(SceneObject& object, float from, float to, float time) {
    UITween::Run(object, time, [&object, from, to](float share) {
        auto scale = Between(from, to, share);
        object.SetLocalScale({scale, scale, 0});
    });
}

void UIStuff::ModifyLocalEulerAnglesZ(SceneObject& object, float from, float to, float time) {
    UITween::Run(object, time, [&object, from, to](float share) {
        object.SetLocalEuler({0, 0, -Between(from, to, share)});
    });
}

void UIStuff::ModifyAnchoredPosX(Rectangle& place, float from, float to, float time) {
    UITween::Run(place.Owner(), time, [&place, from, to](float share) {
        place.SetAnchoredPosition({Between(from, to, share), place.AnchoredPosition().y});
    });
}

void RegisterUIStuff(TypeRegistry& types) { AddComponent<UITween>(types, "Game.UITween"); }

}  // namespace Game
