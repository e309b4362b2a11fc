#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/scene/Component.h"

namespace platform {
class TextBox;
}

namespace Game {

/// Paints the world in fewer pixels when the game runs too slowly, down to 70 % of the screen's width and
/// height, and in more again when there is time for them.
class DynamicResolution : public Component {
public:
    static void Describe(TypeBuilder<DynamicResolution>& type);

    bool EnableText = true;  ///< writes what it measures into the text beside it
    bool DisableResolutionChangesAndEvaluation = false;
    float StartingRatioOverride = 1;  ///< of the screen's size, once
    bool StaticResolution = false;    ///< that, and no changes later
    bool BasedOnSceneAvg = true;
    int32_t InvokeRecursively = 1;  ///< how many changes may come; -1: any number
    bool OnlyOnSceneChange = true;  ///< changes wait until it is enabled again
    int32_t InferiorFpsLimit = 29, SuperiorFpsLimit = 49;
    int32_t targetFrameRate = 60;

    bool startAvg = false;  ///< the frame rate has fallen once
    float fpsMeasurePeriod = 0.5f;
    int32_t fpsAccumulator = 0;
    double fpsNextPeriod = 0;
    int32_t currentFps = 0;
    int32_t avgFpsAccumulator = 0;
    int32_t currentAvgFps = 0, lastSceneAvgFps = 0;
    WeakRef<TextBox> text;
    int32_t originalwidth = 0, originalheight = 0;
    int32_t currentwidth = 0, currentheight = 0;
    int32_t minimalwidth = 0, minimalheight = 0;
    bool resized = false;

    void Initialize();  ///< begins to measure anew

    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;

private:
    void ForgetMeasurements();
    void FindLimits();
    void Measure();
    void Evaluate();
    bool Reduce(int32_t fps);
    bool Raise(int32_t fps);
    void ChangeTo(int32_t width, int32_t height);
    void Apply(int32_t width, int32_t height);
    void FollowScreen();
    void ScheduleEvaluation();
    void ShowText();

    float ratio = 1;
    Vector2 painted{1, 1};  ///< share of the screen's size that was last decided on
    double loadedAt = 0;
};

}  // namespace Game
