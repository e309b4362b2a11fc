#pragma once

#include "platform/canvas/Rectangle.h"

namespace platform {

/// Arranges the children of its object one after the other, before the canvas is drawn. Inactive children
/// take no room. The object's own rectangle becomes as long as all children together.
class Stack : public CanvasPart {
public:
    enum class Direction { Down, Across };

    Stack() : CanvasPart(Role::Stack) {}
    static void Describe(TypeBuilder<Stack>& type);

    Direction Way() const { return direction; }
    float Gap() const { return gap; }  ///< between neighbouring children, in the canvas's units
    void SetMargin(float value);       ///< free space before the first child and after the last
    /// How many children lie side by side in a line (for Direction::Across: one above the other). If there
    /// are several, each gets an equal share of the line. A line is as high as its highest child.
    void SetColumns(int value);

    void Arrange();  ///< arranges the children now, for callers that need the new size at once

private:
    Direction direction = Direction::Down;
    float gap = 0;
    float margin = 0;
    int columns = 1;
};
void DescribeType(TypeBuilder<Stack::Direction>& type);

}  // namespace platform
