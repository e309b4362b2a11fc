#include "sdk/ui/SafeArea.h"

#include <algorithm>
#include <cmath>

#include "platform/device/Device.h"
#include "platform/device/Screen.h"
#include "sdk/log/Log.h"

namespace Veltrane::UI {
namespace {

/// The shorter side of a screen divided by its longer side. Long screens (16:9 and longer) are below this
/// value, squarer ones (16:10, 4:3) above.
constexpr float LongScreenAspect = 0.59f;

float AspectOf(Vector2 size) { return std::min(size.x, size.y) / std::max(size.x, size.y); }

struct ScreenState {
    Vector2 size = Screen::Current().Size();
    Rect safe = Screen::Current().SafeArea();
    bool isPortrait = size.y / size.x > 1;
    float aspect = AspectOf(size);

    ScreenState() {
        safe.width = std::abs(safe.width) < 1 ? size.x : std::abs(safe.width);
        safe.height = std::abs(safe.height) < 1 ? size.y : std::abs(safe.height);
    }
    /// Sets the fit's insets to those that the display reports. `scale` is in canvas units per pixel.
    void InsetTo(SafeAreaFit& fit, float scale) const {
        fit.isShrunk = true;
        fit.vertical = Vector2{size.y - safe.y - safe.height, safe.y} * scale;
        fit.horizontal = Vector2{safe.x, size.x - safe.x - safe.width} * scale;
    }
    /// True if the screen is in portrait orientation and the design in landscape, or the reverse.
    bool IsTurned(Vector2 design) const {
        return design.x != design.y && isPortrait != (design.y > design.x);
    }
    /// True if the safe area is smaller than the screen along the longer side.
    bool IsSmaller() const { return isPortrait ? safe.height < size.y : safe.width < size.x; }
};

/// SafeAreaMode::ScreenSafeArea: uses the insets that the display reports. The reference resolution is the
/// size of the safe area in pixels.
void FitToScreen(SafeAreaFit& fit, const ScreenState& screen) {
    fit.referenceResolution = screen.safe.Size();
    if (screen.IsSmaller()) screen.InsetTo(fit, 1);
}

/// SafeAreaMode::Hybrid: uses the insets that the display reports. On long portrait screens, the canvas is as
/// wide as the design. On all other screens, it is as high as the design.
void FitBoth(SafeAreaFit& fit, const ScreenState& screen, const CanvasConfiguration& canvas) {
    auto byHeight = screen.aspect > LongScreenAspect || !screen.isPortrait;
    auto span = byHeight ? screen.safe.height - screen.safe.y : screen.safe.width - screen.safe.x;
    if (span <= 0) return;
    auto scale = (byHeight ? canvas.referenceResolutionHeight : canvas.referenceResolutionWidth) / span;
    fit.referenceResolution = screen.safe.Size() * scale;
    if (!screen.IsSmaller()) return;
    screen.InsetTo(fit, scale);
    if (screen.isPortrait) {
        fit.matchWidthOrHeight = 0;
    } else if (screen.aspect < LongScreenAspect) {
        fit.matchWidthOrHeight = 1;
    }
}

/// SafeAreaMode::CanvasConfiguration: if the screen is longer than the design, the extra length becomes the
/// insets, whatever the display reports.
void FitToDesign(SafeAreaFit& fit, const ScreenState& screen, const UIConfigNode& config) {
    auto design = fit.referenceResolution;
    if (AspectOf(design) - screen.aspect > config.safeAreaTriggerThreshold) {
        auto extra =
            screen.isPortrait ? design.x / screen.aspect - design.y : design.y / screen.aspect - design.x;
        Vector2 insets{extra * config.safeAreaProportions, extra * (1 - config.safeAreaProportions)};
        if (config.maximumCanvasSafeAreaOffset >= 1) {
            auto most = static_cast<float>(config.maximumCanvasSafeAreaOffset);
            insets = {std::min(insets.x, most), std::min(insets.y, most)};
        }
        fit.isShrunk = true;
        (screen.isPortrait ? fit.vertical : fit.horizontal) = insets;
        (screen.isPortrait ? fit.scalerPadding.y : fit.scalerPadding.x) = extra;
        if (screen.aspect < LongScreenAspect && config.matchShorterDimensionForSafeArea) {
            fit.matchWidthOrHeight = screen.isPortrait ? 0 : 1;
        }
    }
    auto& listed = config.safeAreaHorizontalBottomOffsetDevices;
    auto isListed = std::find(listed.begin(), listed.end(), Device::Current().facts.model) != listed.end();
    if (design.x > design.y && isListed) {
        fit.vertical.y = config.safeAreaHorizontalBottomOffset;
        fit.scalerPadding.y += config.safeAreaHorizontalBottomOffset;
    }
}

CanvasScaling::Mode ModeOf(ScreenMatchMode mode) {
    switch (mode) {
        case ScreenMatchMode::Expand:
            return CanvasScaling::Mode::Contain;
        case ScreenMatchMode::Shrink:
            return CanvasScaling::Mode::Cover;
        default:
            return CanvasScaling::Mode::Match;
    }
}

/// Windows need at least the room that they have on a 4:3 screen. Scales the canvas so that they get it if
/// the screen is squarer than 4:3, or if it is upright and the design is for landscape, or the reverse.
void KeepRoomForDesign(SafeAreaFit& fit, const ScreenState& screen, Vector2 design) {
    constexpr float SquarestDesign = 4 / 3.0f;
    auto isTurned = screen.IsTurned(design);
    if (!isTurned && screen.aspect * SquarestDesign <= 1) return;

    auto shorter = std::min(design.x, design.y);
    auto longer = std::min(std::max(design.x, design.y), shorter * SquarestDesign);
    auto least = design.x > design.y ? Vector2{longer, shorter} : Vector2{shorter, longer};

    auto scale = fit.scaling.PixelsPerUnit(screen.size);
    auto across = screen.size.x - (fit.horizontal.x + fit.horizontal.y) * scale;
    auto up = screen.size.y - (fit.vertical.x + fit.vertical.y) * scale;
    auto largest = std::min(across / least.x, up / least.y);
    if (largest <= 0 || (scale <= largest && !isTurned)) return;
    fit.scaling = {CanvasScaling::Mode::Fixed, largest};
    fit.horizontal = fit.horizontal * (scale / largest);
    fit.vertical = fit.vertical * (scale / largest);
}

void FitToMode(SafeAreaFit& fit, const ScreenState& screen, const CanvasConfiguration& canvas,
               const UIConfigNode& config) {
    switch (config.safeAreaMode) {
        case SafeAreaMode::Disabled:
            break;
        case SafeAreaMode::ScreenSafeArea:
            FitToScreen(fit, screen);
            break;
        case SafeAreaMode::Hybrid:
            FitBoth(fit, screen, canvas);
            break;
        default:
            if (!screen.IsTurned(fit.referenceResolution)) FitToDesign(fit, screen, config);
            break;
    }
}

}  // namespace

SafeAreaFit CalculateSafeArea(const CanvasConfiguration& canvas, const UIConfigNode& config) {
    SafeAreaFit fit;
    fit.referenceResolution = {canvas.referenceResolutionWidth, canvas.referenceResolutionHeight};
    fit.matchWidthOrHeight = canvas.matchWidthOrHeight;
    ScreenState screen;
    auto design = fit.referenceResolution;
    auto isDegenerate = screen.size.x < 1 || screen.size.y < 1 || design.x <= 0 || design.y <= 0;
    if (!isDegenerate && !canvas.ignoreSafeArea) FitToMode(fit, screen, canvas, config);

    fit.scaling.mode = ModeOf(canvas.screenMatchMode);
    fit.scaling.reference = fit.referenceResolution + fit.scalerPadding;
    fit.scaling.match = fit.matchWidthOrHeight;
    auto measuresInPixels = config.safeAreaMode == SafeAreaMode::ScreenSafeArea && !canvas.ignoreSafeArea;
    if (!isDegenerate && !measuresInPixels) KeepRoomForDesign(fit, screen, design);
    return fit;
}

SafeAreaFit CalculateSafeArea(const std::string& canvasId, UIConfigNode& config) {
    if (canvasId.empty() || canvasId == "main") return CalculateSafeArea(config.mainCanvas, config);
    if (auto canvas = config.FindAlternativeCanvas(canvasId)) return CalculateSafeArea(*canvas, config);
    Log::WarningFormat("The canvas {0} is not defined in config. Using main canvas.", canvasId);
    return CalculateSafeArea(config.mainCanvas, config);
}

}  // namespace Veltrane::UI
