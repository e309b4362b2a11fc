/*
 * Keeps a number between two limits and shows it through the anchors of a fill and a handle
 * rectangle. Values from code, pointer and arrow keys meet in Set, which clamps, stores, redraws
 * and then notifies. Set returns early if the value stays the same, so code that changes a limit
 * or the direction calls UpdateVisuals itself. A pointer position becomes a share from 0 to 1 and
 * goes through SetNormalizedValue; NormalizedValue turns the value back into the share that is
 * drawn.
 */
#include "sdk/controls/Slider.h"

#include <algorithm>
#include <cmath>

#include "platform/canvas/Image.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/controls/Approximately.h"
#include "sdk/controls/RaiseChange.h"
#include "sdk/controls/SetPropertyUtility.h"

namespace Veltrane::UI {

using platform::MoveDirection;
using platform::Rectangle;

namespace {

// Gives null if the rectangle is unset, has no parent or has a parent without a Rectangle. The
// callers also use it to test whether the rectangle can be placed at all.
Rectangle* ParentOf(const Ref<Rectangle>& rectangle) {
    auto parent = rectangle ? rectangle->Owner().Parent() : nullptr;
    return parent ? parent->Find<Rectangle>() : nullptr;
}

// The reference must not be empty. The callers make sure of this by testing ParentOf first.
Image* FilledImage(const Ref<Rectangle>& rectangle) {
    auto image = rectangle->Find<Image>();
    return image && image->ShownAs() == Image::Kind::Filled ? image : nullptr;
}

Vector2 Swapped(Vector2 value) { return {value.y, value.x}; }

/// Swaps the x and y values in the layout of a rectangle and of all rectangles below it. The outermost
/// rectangle keeps its position.
void SwapAxes(Rectangle& rectangle, bool isOutermost = true) {
    for (auto child : rectangle.Owner().Children()) {
        if (auto below = child->Find<Rectangle>()) SwapAxes(*below, false);
    }
    rectangle.SetPivot(Swapped(rectangle.Pivot()));
    // The outermost rectangle gets this swap too: a size of (160, 20) becomes (20, 160). Only its
    // anchors and position stay, so that the slider keeps its place in its parent.
    rectangle.SetSizeBeyondAnchors(Swapped(rectangle.SizeBeyondAnchors()));
    if (isOutermost) return;
    rectangle.SetAnchors(Swapped(rectangle.LowerAnchor()), Swapped(rectangle.UpperAnchor()));
    rectangle.SetAnchoredPosition(Swapped(rectangle.AnchoredPosition()));
}

// Reflects the layout along one axis, for the rectangles below as well. The outermost one changes
// only its pivot.
void Mirror(Rectangle& rectangle, float Vector2::* axis, bool isOutermost = true) {
    for (auto child : rectangle.Owner().Children()) {
        if (auto below = child->Find<Rectangle>()) Mirror(*below, axis, false);
    }
    auto pivot = rectangle.Pivot(), lower = rectangle.LowerAnchor(), upper = rectangle.UpperAnchor(),
         position = rectangle.AnchoredPosition();
    pivot.*axis = 1 - pivot.*axis;
    rectangle.SetPivot(pivot);
    if (isOutermost) return;
    // The two anchors trade places so that the lower one stays below the upper one: 0.25 and 0.5
    // become 0.5 and 0.75. Both are read from the rectangle again, because `lower` is already
    // overwritten when `upper` is computed.
    lower.*axis = 1 - rectangle.UpperAnchor().*axis;
    upper.*axis = 1 - rectangle.LowerAnchor().*axis;
    position.*axis *= -1;
    rectangle.SetAnchors(lower, upper);
    rectangle.SetAnchoredPosition(position);
}

}  // namespace

void DescribeType(TypeBuilder<Slider::Direction>& type) {
    type.Row("LeftToRight", Slider::Direction::LeftToRight)
        .Row("RightToLeft", Slider::Direction::RightToLeft)
        .Row("BottomToTop", Slider::Direction::BottomToTop)
        .Row("TopToBottom", Slider::Direction::TopToBottom);
}

// SetDirection is registered through lambdas because its name alone would be ambiguous between the
// two overloads.
void Slider::Describe(TypeBuilder<Slider>& type) {
    type.Field<&Slider::m_FillRect>()
        .Field<&Slider::m_HandleRect>()
        .Field<&Slider::m_Direction>()
        .Field<&Slider::m_MinValue>()
        .Field<&Slider::m_MaxValue>()
        .Field<&Slider::m_WholeNumbers>()
        .Field<&Slider::m_Value>()
        .Field<&Slider::m_OnValueChanged>()
        .Method("SetValue", &Slider::SetValue)
        .Method("SetNormalizedValue", &Slider::SetNormalizedValue)
        .Method("SetMinValue", &Slider::SetMinValue)
        .Method("SetMaxValue", &Slider::SetMaxValue)
        .Method("SetWholeNumbers", &Slider::SetWholeNumbers)
        .Method("SetDirection", [](Slider& slider, Direction value) { slider.SetDirection(value); })
        .Method("SetDirection", [](Slider& slider, Direction value, bool includeRectLayouts) {
            slider.SetDirection(value, includeRectLayouts);
        });
}

void Slider::OnEnable() {
    Selectable::OnEnable();
    // Brings a value from a scene file within the limits without telling the listeners. The
    // separate UpdateVisuals is needed because Set doesn't draw if the value was already valid.
    Set(m_Value, false);
    UpdateVisuals();
}

// Direction, limits and rectangles

Slider::Axis Slider::Along() const {
    return m_Direction == Direction::LeftToRight || m_Direction == Direction::RightToLeft ? Axis::Horizontal
                                                                                          : Axis::Vertical;
}

bool Slider::IsReversed() const {
    return m_Direction == Direction::RightToLeft || m_Direction == Direction::TopToBottom;
}

void Slider::SetFillRect(Rectangle* value) {
    if (SetPropertyUtility::SetClass(m_FillRect, value)) UpdateVisuals();
}

void Slider::SetHandleRect(Rectangle* value) {
    if (SetPropertyUtility::SetClass(m_HandleRect, value)) UpdateVisuals();
}

void Slider::SetDirection(Direction value) {
    if (SetPropertyUtility::SetStruct(m_Direction, value)) UpdateVisuals();
}

void Slider::SetDirection(Direction value, bool includeRectLayouts) {
    // The old axis and orientation must be read before SetDirection overwrites m_Direction.
    auto axis = Along();
    auto wasReversed = IsReversed();
    SetDirection(value);
    if (!includeRectLayouts) return;
    auto& own = Rectangle::Of(Owner());
    // Swapping comes before mirroring, which works along the new axis. From LeftToRight to
    // TopToBottom both steps run; from LeftToRight to BottomToTop only the swap does.
    if (Along() != axis) SwapAxes(own);
    if (IsReversed() != wasReversed) Mirror(own, Along() == Axis::Horizontal ? &Vector2::x : &Vector2::y);
    // The steps above have also changed the anchors of the fill and the handle if these lie below
    // the slider, so they are set again from the value.
    UpdateVisuals();
}

void Slider::SetMinValue(float value) {
    if (SetPropertyUtility::SetStruct(m_MinValue, value)) SettingChanged();
}

void Slider::SetMaxValue(float value) {
    if (SetPropertyUtility::SetStruct(m_MaxValue, value)) SettingChanged();
}

void Slider::SetWholeNumbers(bool value) {
    if (SetPropertyUtility::SetStruct(m_WholeNumbers, value)) SettingChanged();
}

void Slider::SettingChanged() {
    // Notifies only if the new setting forces another value. The visuals can change regardless:
    // with a value of 5 and a minimum of 0, raising the maximum from 10 to 20 moves the share from
    // 0.5 to 0.25.
    Set(m_Value, true);
    UpdateVisuals();
}

// The value

float Slider::Value() const { return m_WholeNumbers ? std::nearbyint(m_Value) : m_Value; }

float Slider::ClampValue(float input) const {
    // NaN fails both comparisons below and would pass through unclamped.
    if (std::isnan(input)) input = m_MinValue;
    auto clamped = input < m_MinValue ? m_MinValue : input > m_MaxValue ? m_MaxValue : input;
    // In the default rounding mode, halves go to the even number: 2.5 gives 2 and 3.5 gives 4.
    return m_WholeNumbers ? std::nearbyint(clamped) : clamped;
}

void Slider::Set(float input, bool sendCallback) {
    auto value = ClampValue(input);
    // Ends the chain if a listener sets the same value again.
    if (value == m_Value) return;
    m_Value = value;
    // Drawn before the callback, so that listeners find the rectangles in agreement with the
    // value.
    UpdateVisuals();
    if (sendCallback) RaiseValueChanged();
}

void Slider::RaiseValueChanged() {
    auto value = m_Value;  // a copy, because listeners may change m_Value
    RaiseChange(m_OnValueChanged, valueChanged, value);
}

float Slider::NormalizedValue() const {
    // Limits that are almost equal would make the division below meaningless, so the slider then
    // counts as being at its start.
    if (Approximately(m_MinValue, m_MaxValue)) return 0;
    auto share = (Value() - m_MinValue) / (m_MaxValue - m_MinValue);
    return share > 0 ? std::min(share, 1.0f) : 0;  // 0 for NaN, too, which infinite limits cause
}

void Slider::SetNormalizedValue(float share) {
    // With limits of 10 and 30, a share of 0.25 gives 10 + 0.25 * 20 = 15. SetValue then rounds if
    // only whole numbers are allowed, and notifies.
    SetValue(m_MinValue + std::clamp(share, 0.0f, 1.0f) * (m_MaxValue - m_MinValue));
}

// Showing the value

void Slider::UpdateVisuals() {
    auto part = Along() == Axis::Horizontal ? &Vector2::x : &Vector2::y;
    auto share = NormalizedValue();
    if (ParentOf(m_FillRect)) {
        // The anchors start out covering the whole parent, and only the part along the slider is
        // narrowed. A filled image keeps the full area and shows the share by its fill amount
        // instead. For a share of 0.3, LeftToRight sets upper.x to 0.3 and RightToLeft sets
        // lower.x to 0.7.
        Vector2 lower{0, 0}, upper{1, 1};
        if (auto image = FilledImage(m_FillRect)) {
            image->SetFillAmount(share);
        } else if (IsReversed()) {
            lower.*part = 1 - share;
        } else {
            upper.*part = share;
        }
        m_FillRect->SetAnchors(lower, upper);
    }
    if (ParentOf(m_HandleRect)) {
        Vector2 lower{0, 0}, upper{1, 1};
        // Equal anchors pin the handle to one point along the slider, while it still stretches
        // with its parent across it.
        lower.*part = upper.*part = IsReversed() ? 1 - share : share;
        m_HandleRect->SetAnchors(lower, upper);
    }
}

// Reads the share back from what UpdateVisuals sets, so a change in one needs the same change in
// the other. The fill takes precedence over the handle.
float Slider::ShownValue() const {
    auto turned = [this](float place) { return IsReversed() ? 1 - place : place; };
    if (ParentOf(m_FillRect)) {
        if (auto image = FilledImage(m_FillRect)) return image->FillAmount();
        return IsReversed() ? 1 - OnAxis(m_FillRect->LowerAnchor()) : OnAxis(m_FillRect->UpperAnchor());
    }
    if (ParentOf(m_HandleRect)) return turned(OnAxis(m_HandleRect->LowerAnchor()));
    // With nothing to read from, this equals the value's own share, and OnAnimationApplied finds
    // no difference.
    return NormalizedValue();
}

void Slider::OnAnimationApplied() {
    m_Value = ClampValue(m_Value);
    // Must be read before UpdateVisuals, which overwrites what the animation left in the
    // rectangles.
    auto shown = ShownValue();
    UpdateVisuals();
    if (shown != NormalizedValue()) RaiseValueChanged();
}

// Pointer and arrow keys

bool Slider::IsSeenReversed() const {
    auto moved = m_HandleRect ? HandleRect() : FillRect();
    // The two conditions cancel each other: a RightToLeft slider in a mirrored layout grows to the
    // right again. Mirroring doesn't affect vertical sliders.
    return IsReversed() != (Along() == Axis::Horizontal && moved && moved->IsMirrored());
}

bool Slider::MayDrag(const platform::PointerEvent& event) const {
    return Reacts() && event.button == platform::PointerButton::Primary;
}

void Slider::OnPress(platform::PointerEvent& event) {
    if (!MayDrag(event)) return;
    Selectable::OnPress(event);
    m_Offset = {};
    // A press on the handle only remembers where it was gripped, so the handle doesn't jump under
    // the pointer. A press elsewhere moves the value there at once, with no offset.
    if (ParentOf(m_HandleRect) && m_HandleRect->ContainsScreenPoint(event.position)) {
        m_Offset = m_HandleRect->FromScreen(event.position).value_or(Vector2());
    } else {
        UpdateDrag(event);
    }
}

void Slider::OnDrag(platform::PointerEvent& event) {
    if (MayDrag(event)) UpdateDrag(event);
}

void Slider::UpdateDrag(const platform::PointerEvent& event) {
    auto track = ParentOf(m_HandleRect);
    if (!track) track = ParentOf(m_FillRect);
    if (!track) return;
    auto area = track->Area();
    auto point = track->FromScreen(event.position);
    // Without a point on the track, or with a track of no length, there is no share to compute and
    // the value stays.
    if (!point || OnAxis(area.Size()) <= 0) return;
    // On a track that starts at -100 and is 200 long, a pointer at 50 with an offset of 10 gives
    // (50 + 100 - 10) / 200 = 0.7. Points beyond the ends count as the ends.
    auto share =
        std::clamp(OnAxis(*point - Vector2{area.x, area.y} - m_Offset) / OnAxis(area.Size()), 0.0f, 1.0f);
    SetNormalizedValue(IsSeenReversed() ? 1 - share : share);
}

void Slider::OnMove(MoveDirection direction) {
    // A neighbour in the key's direction comes first; the key changes the value only if there is
    // none.
    auto isFree = Reacts() && !Neighbour(direction);
    if (!isFree || !TakeArrow(direction)) Selectable::OnMove(direction);
}

bool Slider::TakeArrow(MoveDirection direction) {
    auto isHorizontal = direction == MoveDirection::Left || direction == MoveDirection::Right;
    if (isHorizontal != (Along() == Axis::Horizontal)) return false;
    constexpr float StepShare = 0.1f;
    // Limits of 0 and 50 give a step of 5, or 1 with whole numbers.
    auto step = m_WholeNumbers ? 1 : StepShare * (m_MaxValue - m_MinValue);
    auto isForward = direction == MoveDirection::Right || direction == MoveDirection::Up;
    // From 20 with a step of 5, the right key leads to 25, or to 15 if the slider is seen
    // reversed. At a limit Set changes nothing, but the key still counts as used.
    Set(isForward != IsSeenReversed() ? Value() + step : Value() - step, true);
    return true;
}

/// In automatic mode, arrow keys along the slider change its value, so they don't lead to another control.
Selectable* Slider::Neighbour(MoveDirection direction) {
    auto isHorizontal = direction == MoveDirection::Left || direction == MoveDirection::Right;
    // Both sides are false for the up and down keys on a vertical slider, so they match there too.
    if (navigation.mode == Navigation::Mode::Automatic && isHorizontal == (Along() == Axis::Horizontal)) {
        return nullptr;
    }
    return Selectable::Neighbour(direction);
}

void RegisterSlider(TypeRegistry& types) {
    types.Add<Slider::Direction>("Veltrane.UI.Slider.Direction");
    AddComponent<Slider, Selectable>(types, "Veltrane.UI.Slider");
}

}  // namespace Veltrane::UI
