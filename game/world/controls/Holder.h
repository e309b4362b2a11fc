#pragma once

#include <optional>

namespace Game {

/// Remembers whether a finger or the keyboard holds a control. Nothing else can take it until it is let go.
class Holder {
public:
    static constexpr int Keyboard = -2;  ///< an id that no pointer has

    explicit operator bool() const { return id.has_value(); }
    bool Is(int who) const { return id == who; }
    bool Take(int who) {  ///< returns false if something already holds the control
        if (!id) return id = who, true;
        return false;
    }
    bool LetGo() {  ///< returns false if nothing held the control
        auto wasHeld = id.has_value();
        id.reset();
        return wasHeld;
    }

private:
    std::optional<int> id;
};

}  // namespace Game
