#pragma once

#include <optional>

namespace Game {

/// Who has hold of a control: a finger or the keyboard. Nobody takes it from him.
class Holder {
public:
    static constexpr int Keyboard = -2;  ///< among the ids of pointers

    explicit operator bool() const { return id.has_value(); }
    bool Is(int who) const { return id == who; }
    bool Take(int who) {  ///< false when it isn't free
        if (!id) return id = who, true;
        return false;
    }
    bool LetGo() {  ///< false when nobody held it
        auto wasHeld = id.has_value();
        id.reset();
        return wasHeld;
    }

private:
    std::optional<int> id;
};

}  // namespace Game
