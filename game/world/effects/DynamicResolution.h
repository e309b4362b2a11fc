#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/scene/Component.h"

namespace platform {
class TextBox;
}

namespace Game {

/// Lowers the resolution of the 3D picture when the frame rate is too low, down to 70 % of the screen's width
/// and height, and raises it again when the frame rate allows.
class DynamicResolution : public Component {
public:
    static void Describe(TypeBuilder<DynamicResolution>& type);

    bool EnableText = true;  ///< shows the measurements in the TextBox on the same object
    bool DisableResolutionChangesAndEvaluation = false;
    float StartingRatioOverride = 1;  ///< initial resolution, as a share of the screen's width and height
    bool StaticResolution = false;    ///< keeps the resolution at StartingRatioOverride
    bool BasedOnSceneAvg = true;      ///< uses the average frame rate since the scene was loaded
    int32_t InvokeRecursively = 1;    ///< how often the resolution may still change; -1: without limit
    bool OnlyOnSceneChange = true;    ///< a new resolution is used only when the component is enabled again
    /// Frames per second: below the first limit the resolution falls, from the second on it rises.
    int32_t InferiorFpsLimit = 29, SuperiorFpsLimit = 49;
    int32_t targetFrameRate = 60;

    /// Whether the frame rate has fallen since the measurements began. Until then the current frame rate is
    /// used as the average, so that a slow start doesn't lower the average.
    bool startAvg = false;
    float fpsMeasurePeriod = 0.5f;  ///< seconds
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

    void Initialize();  ///< discards the measurements and begins again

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
    Vector2 painted{1, 1};  ///< the last resolution, as shares of the screen's width and height
    double loadedAt = 0;
};

}  // namespace Game
