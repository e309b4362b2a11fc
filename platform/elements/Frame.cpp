/*
 * Builds the object that surrounds an element's body and draws its frame. Make places it at the
 * upper edge of a room, across the full width. Show stores the frame and makes space for margin
 * and padding around the body. Paint reads the stored frame and draws a rounded rectangle from
 * flat pieces.
 */
#include "platform/elements/Frame.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/canvas/ClipArea.h"
#include "platform/canvas/Stack.h"
#include "platform/scene/World.h"

namespace platform::Elements {

FrameArea& FrameArea::Make(SceneObject& room) {
    auto object = World::Current().Create("Frame", &room);
    auto& place = Rectangle::Of(*object);
    place.SetPivot({0.5f, 1});
    place.SetAnchors({0, 1}, {1, 1});
    place.SetSizeBeyondAnchors({});
    place.SetAnchoredPosition({});
    object->Add<Stack>();
    auto area = object->Add<FrameArea>();
    area->SetFeelsTouches(false);
    return *area;
}

void FrameArea::Show(const Frame& newFrame, SceneObject& body) {
    frame = newFrame;
    Find<Stack>()->SetMargin(frame.margin + frame.padding.y);
    auto& inner = Rectangle::Of(body);
    // The stack's margin makes the vertical space, the body's width the horizontal one: a margin
    // of 4 and padding.x of 6 give -2 * 10 = -20.
    inner.SetSizeBeyondAnchors({-2 * (frame.margin + frame.padding.x), inner.SizeBeyondAnchors().y});
    auto clip = Find<ClipArea>();
    if (frame.isClipping && !clip) Owner().Add<ClipArea>();
    if (!frame.isClipping && clip) clip->DestroyNow();
    ChangeLook();
}

void FrameArea::Paint(Brush& brush) {
    constexpr int Steps = 8;  // straight lines per round corner
    auto area = Place().Area();
    auto half = Vector2{area.width, area.height} * 0.5f - Vector2{frame.margin, frame.margin};
    if (half.x <= 0 || half.y <= 0) return;
    Vector2 center{area.x + area.width / 2, area.y + area.height / 2};
    auto shortest = std::min(half.x, half.y);
    auto border = std::clamp(frame.border, 0.0f, shortest);

    // Returns point number `i` of the frame's outline, moved inwards by `inset`.
    auto point = [&](int i, float inset) {
        // Each quarter has 9 points: number 13 is step 4 of quarter 1, at 1.5 * 90 = 135 degrees.
        // The straight sides lie between the last point of a quarter and the first of the next.
        auto quarter = i / (Steps + 1), step = i % (Steps + 1);
        auto turn =
            (static_cast<float>(quarter) + static_cast<float>(step) / Steps) * std::numbers::pi_v<float> / 2;
        auto radius = std::clamp(frame.radius, 0.0f, shortest);
        Vector2 side{quarter == 0 || quarter == 3 ? 1.0f : -1.0f, quarter < 2 ? 1.0f : -1.0f};
        // With a radius of 10, an inset of 4 leaves an arc of 6 around the same centre, which
        // keeps the border equally wide. From an inset of 10 on, the corner is sharp.
        auto arc = std::max(radius - inset, 0.0f);
        auto corner = half - Vector2{1, 1} * (inset + arc);
        return center + side * corner + Vector2{std::cos(turn), std::sin(turn)} * arc;
    };
    constexpr int Points = 4 * (Steps + 1);
    for (int i = 0; i < Points; ++i) {
        auto next = (i + 1) % Points;
        auto from = point(i, border), to = point(next, border);
        if (frame.fill.alpha > 0) brush.Draw({center, from, to, center}, {}, frame.fill, nullptr);
        if (border > 0) brush.Draw({from, point(i, 0), point(next, 0), to}, {}, frame.borderColor, nullptr);
    }
}

}  // namespace platform::Elements
