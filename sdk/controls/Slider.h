#pragma once

#include "platform/canvas/Rectangle.h"
#include "sdk/controls/Selectable.h"
#include "sdk/events/Event.h"
#include "sdk/json/ContentContainer.h"
#include "sdk/ui/MainKey.h"

namespace Veltrane::UI {

/// A slider for a value between two limits. The fill rectangle ends at the value's position, and the handle
/// is placed at this position, each within its parent rectangle. Either of the two may be null.
class Slider : public Selectable,
               public platform::DragHandler,
               public ITakesArrows,
               public IContentContainer<float>,
               public IContentUpdateNotifier<float> {
public:
    enum class Direction : int32_t { LeftToRight = 0, RightToLeft = 1, BottomToTop = 2, TopToBottom = 3 };
    enum class Axis : int32_t { Horizontal = 0, Vertical = 1 };
    using SliderEvent = Events::Event<float>;
    static void Describe(TypeBuilder<Slider>& type);

    platform::Rectangle* FillRect() const { return m_FillRect; }
    void SetFillRect(platform::Rectangle* value);
    platform::Rectangle* HandleRect() const { return m_HandleRect; }
    void SetHandleRect(platform::Rectangle* value);
    Direction SlideDirection() const { return m_Direction; }
    void SetDirection(Direction value);
    /// If `includeRectLayouts` is set, also adapts the layout of the slider and of all rectangles below it: a
    /// horizontal slider becomes vertical, for example.
    void SetDirection(Direction value, bool includeRectLayouts);
    float MinValue() const { return m_MinValue; }
    void SetMinValue(float value);
    float MaxValue() const { return m_MaxValue; }
    void SetMaxValue(float value);
    bool WholeNumbers() const { return m_WholeNumbers; }
    void SetWholeNumbers(bool value);

    virtual float Value() const;
    virtual void SetValue(float value) { Set(value, true); }
    float NormalizedValue() const;  ///< 0 at MinValue(), 1 at MaxValue()
    void SetNormalizedValue(float share);
    float Content() const override { return Value(); }
    void SetContent(const float& content) override { SetValue(content); }
    Signal<const float&>& ValueChanged() override { return valueChanged; }

    SliderEvent m_OnValueChanged;

    void OnPress(platform::PointerEvent& event) override;
    void OnDragPrepare(platform::PointerEvent& event) override { event.needsDragStart = false; }
    void OnDrag(platform::PointerEvent& event) override;
    void OnMove(platform::MoveDirection direction) override;
    /// Changes the value by one step if the direction is along the slider.
    bool TakeArrow(platform::MoveDirection direction) override;
    /// Call it after an animation has changed the fields or rectangles directly. If the rectangles don't show
    /// the value, corrects them and notifies the listeners.
    void OnAnimationApplied();

    void OnCreate() override { m_OnValueChanged.Initialize(); }
    void OnEnable() override;

protected:
    virtual void Set(float input, bool sendCallback);
    Selectable* Neighbour(platform::MoveDirection direction) override;

private:
    Slider::Axis Along() const;
    bool IsReversed() const;
    /// Whether the value grows to the left or downwards on the screen. Unlike IsReversed(), this also depends
    /// on whether the layout is mirrored.
    bool IsSeenReversed() const;
    float OnAxis(Vector2 value) const { return Along() == Axis::Horizontal ? value.x : value.y; }
    float ClampValue(float input) const;
    float ShownValue() const;
    void SettingChanged();
    void UpdateVisuals();
    void RaiseValueChanged();
    bool MayDrag(const platform::PointerEvent& event) const;
    void UpdateDrag(const platform::PointerEvent& event);

    Ref<platform::Rectangle> m_FillRect, m_HandleRect;
    Direction m_Direction = Direction::LeftToRight;
    float m_MinValue = 0, m_MaxValue = 1;
    bool m_WholeNumbers = false;
    float m_Value = 0;
    Vector2 m_Offset;  ///< from the handle's pivot to the point where it was pressed
    Signal<const float&> valueChanged;
};
void DescribeType(TypeBuilder<Slider::Direction>& type);

}  // namespace Veltrane::UI
