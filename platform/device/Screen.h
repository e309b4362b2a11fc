#pragma once

#include "platform/core/Math.h"
#include "platform/core/Reachable.h"
#include "platform/core/Signal.h"

namespace platform {

enum class Orientation { Portrait, Landscape };

/// The display area that the program draws into, in pixels.
class Screen : public Reachable<Screen> {
public:
    static constexpr int SleepNever = -1, SleepAsSystemSays = -2;  ///< values for sleepTimeout

    Screen(int width, int height)
        : width(width), height(height), safeArea{0, 0, float(width), float(height)} {}

    int Width() const { return width; }
    int Height() const { return height; }
    Vector2 Size() const { return {float(width), float(height)}; }
    Orientation CurrentOrientation() const {
        return height > width ? Orientation::Portrait : Orientation::Landscape;
    }
    const Rect& SafeArea() const { return safeArea; }  ///< the part without notches and round corners

    /// Sets the size in pixels; for the window and tests. Without `newSafeArea`, SafeArea() is the whole
    /// display.
    void Resize(int newWidth, int newHeight) {
        Resize(newWidth, newHeight, {0, 0, float(newWidth), float(newHeight)});
    }
    void Resize(int newWidth, int newHeight, const Rect& newSafeArea);

    /// Whether canvases swap left and right, for languages that are read from right to left.
    bool IsMirrored() const { return isMirrored; }
    void SetMirrored(bool value);

    /// Seconds without input until the display turns off, or SleepNever or SleepAsSystemSays.
    int sleepTimeout = SleepAsSystemSays;
    float dotsPerInch = 160;
    Signal<> Changed;  ///< raised after a change of size, safe area or mirroring

private:
    int width, height;
    Rect safeArea;
    bool isMirrored = false;
};

}  // namespace platform
