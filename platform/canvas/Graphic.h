#pragma once

#include "platform/canvas/Brush.h"
#include "platform/canvas/CanvasPart.h"
#include "platform/canvas/Rectangle.h"

namespace platform {

/// Base class of everything visible on a canvas, for example Image and TextBox. It fills the Rectangle of its
/// object.
class Graphic : public CanvasPart {
public:
    static void Describe(TypeBuilder<Graphic>& type);

    const Color& OwnColor() const { return color; }
    void SetColor(const Color& value);
    /// Whether touches hit this graphic, even where it is transparent, instead of what lies behind it.
    bool FeelsTouches() const { return feelsTouches; }
    void SetFeelsTouches(bool value);

    /// A second colour that is multiplied with the graphic's own colour, for temporary effects: a pressed
    /// button, or fading in and out. Opaque white by default, which changes nothing.
    const Color& Tint() const { return tint; }
    void SetTint(const Color& value);
    /// Whether the tint also applies to all graphics below this object, for example to the text of a button.
    bool TintsInside() const { return tintsInside; }
    /// Changes the tint gradually, also while the game is paused. An inactive graphic changes at once.
    void FadeTint(const Color& to, float seconds);
    void FadeAlpha(float to, float seconds);

    Rectangle& Place();

    /// Draws the graphic. Called again whenever something on its canvas has changed, not in every frame.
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
