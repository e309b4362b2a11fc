#pragma once

#include "platform/canvas/Brush.h"
#include "platform/canvas/CanvasPart.h"
#include "platform/canvas/Rectangle.h"

namespace platform {

/// Something to see on a canvas, within the rectangle of its object.
class Graphic : public CanvasPart {
public:
    static void Describe(TypeBuilder<Graphic>& type);

    const Color& OwnColor() const { return color; }
    void SetColor(const Color& value);
    bool FeelsTouches() const { return feelsTouches; }  ///< also where it is transparent
    void SetFeelsTouches(bool value);

    /// A second colour on top of its own, for what passes: a press, a fade. White and full at first.
    const Color& Tint() const { return tint; }
    void SetTint(const Color& value);
    /// Whether it reaches all that lies on this object's children: a key with its words.
    bool TintsInside() const { return tintsInside; }
    void FadeTint(const Color& to, float seconds);  ///< of unscaled time; at once while it is inactive
    void FadeAlpha(float to, float seconds);

    Rectangle& Place();

    virtual void Paint(Brush& brush) = 0;

    void OnCreate() override { Place(); }
    void OnDisable() override;

protected:
    Graphic() : CanvasPart(Role::Graphic) {}

private:
    void ShowTint(const Color& value);
    static Routine Fade(Graphic& graphic, float seconds);

    Color color, tint;
    Color fadeTarget;
    bool feelsTouches = true, tintsInside = false;
    Ref<Rectangle> rectangle;
    Routine fading;
};

}  // namespace platform
