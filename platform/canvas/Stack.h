#pragma once

#include "platform/canvas/Rectangle.h"

namespace platform {

/// Lays the children of its object out one after the other, before the canvas is drawn. Inactive ones take no
/// room. Its rectangle becomes as long as they need together.
class Stack : public CanvasPart {
public:
    enum class Direction { Down, Across };

    Stack() : CanvasPart(Role::Stack) {}
    static void Describe(TypeBuilder<Stack>& type);

    Direction Way() const { return direction; }
    float Gap() const { return gap; }  ///< between neighbours
    void SetMargin(float value);       ///< before the first and behind the last
    /// How many lie side by side; each is then as broad as its share, and each line as long as its longest.
    void SetColumns(int value);

    void Arrange();  ///< at once, for who needs to know its length

private:
    Direction direction = Direction::Down;
    float gap = 0;
    float margin = 0;
    int columns = 1;
};
void DescribeType(TypeBuilder<Stack::Direction>& type);

}  // namespace platform
