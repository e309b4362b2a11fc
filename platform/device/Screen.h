#pragma once

#include "platform/core/Math.h"
#include "platform/core/Reachable.h"
#include "platform/core/Signal.h"

namespace platform {

enum class Orientation { Portrait, Landscape };

/// The display area that the program draws into, in pixels.
class Screen : public Reachable<Screen> {
public:
    static constexpr int SleepNever = -1, SleepAsSystemSays = -2;

    Screen(int width, int height)
        : width(width), height(height), safeArea{0, 0, float(width), float(height)} {}

    int Width() const { return width; }
    int Height() const { return height; }
    Vector2 Size() const { return {float(width), float(height)}; }
    Orientation CurrentOrientation() const {
        return height > width ? Orientation::Portrait : Orientation::Landscape;
    }
    const Rect& SafeArea() const { return safeArea; }  ///< free of notches and round corners

    /// By the window, or by a test. Without a safe area the whole display is safe.
    void Resize(int newWidth, int newHeight) {
        Resize(newWidth, newHeight, {0, 0, float(newWidth), float(newHeight)});
    }
    void Resize(int newWidth, int newHeight, const Rect& newSafeArea);

    /// For languages that are read from right to left: what lies on canvases changes sides.
    bool IsMirrored() const { return isMirrored; }
    void SetMirrored(bool value);

    int sleepTimeout = SleepAsSystemSays;  ///< seconds, or one of the two above
    float dotsPerInch = 160;
    Signal<> Changed;

private:
    int width, height;
    Rect safeArea;
    bool isMirrored = false;
};

}  // namespace platform
