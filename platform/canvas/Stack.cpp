/*
 * Lays out the active children of an object in lines and then fits the object's own length to
 * them. Setters only report a change through ChangePlaces(); Arrange() does the work in one pass,
 * in which each line starts where the longest child of the line before it ended, plus the gap.
 */
#include "platform/canvas/Stack.h"

#include <algorithm>

#include "platform/canvas/GrowWithText.h"
#include "platform/core/TypeRegistry.h"

namespace platform {

void DescribeType(TypeBuilder<Stack::Direction>& type) {
    type.Row("Down", Stack::Direction::Down).Row("Across", Stack::Direction::Across);
}

void Stack::Describe(TypeBuilder<Stack>& type) {
    type.Field<&Stack::direction>().Field<&Stack::gap>().Field<&Stack::margin>().Field<&Stack::columns>();
}

void Stack::SetMargin(float value) {
    if (margin == value) return;
    margin = value;
    ChangePlaces();
}

void Stack::SetColumns(int value) {
    if (columns == value) return;
    columns = value;
    ChangePlaces();
}

void Stack::Arrange() {
    auto& own = Rectangle::Of(Owner());
    auto isDown = direction == Direction::Down;
    auto along = isDown ? Axis::Up : Axis::Across, beside = isDown ? Axis::Across : Axis::Up;
    // Places a child along an axis. `start` is its distance from the left or upper edge of the stack.
    auto place = [](Rectangle& child, Axis axis, float start, float length) {
        if (axis == Axis::Across) {
            child.SetOffsets(axis, 0, start, start + length);
        } else {
            // Measured from the upper edge with y pointing up, so distances are negative: start 10
            // and length 30 give the edges -40 and -10.
            child.SetOffsets(axis, 1, -start - length, -start);
        }
    };
    auto lengthOf = [](Rectangle& rectangle, Axis axis) {
        return axis == Axis::Across ? rectangle.Size().x : rectangle.Size().y;
    };

    auto perLine = std::max(columns, 1);
    // Adding one gap makes the last column end at the edge: 320 units, gap 10 and 3 columns give a
    // share of 110, so children 100 wide at 0, 110 and 220.
    auto share = (lengthOf(own, beside) + gap) / static_cast<float>(perLine);
    auto lineStart = margin, lineLength = 0.0f;
    auto column = 0;
    for (auto object : Owner().Children()) {
        auto child = object->IsActiveSelf() ? object->Find<Rectangle>() : nullptr;
        if (!child) continue;
        if (column == perLine) {
            lineStart += lineLength + gap;
            lineLength = 0;
            column = 0;
        }
        if (perLine > 1) place(*child, beside, share * static_cast<float>(column), share - gap);
        // Has to run after the child got its share of the line and before its length is read, so
        // that a size changed here counts.
        if (auto text = object->Find<GrowWithText>()) text->Grow();
        auto length = lengthOf(*child, along);
        place(*child, along, lineStart, length);
        lineLength = std::max(lineLength, length);
        ++column;
    }
    // Without active children, this is twice the margin.
    auto total = lineStart + lineLength + margin;
    own.SetSize(isDown ? Vector2{own.Size().x, total} : Vector2{total, own.Size().y});
}

void RegisterStack(TypeRegistry& types) {
    types.Add<Stack::Direction>("Platform.Stack.Direction");
    AddComponent<Stack>(types, "Platform.Stack");
}

}  // namespace platform
