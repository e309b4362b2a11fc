#include "platform/canvas/InputNames.h"

#include "platform/core/TypeSource.h"

namespace platform {

void DescribeType(TypeBuilder<Key>& type) {
    constexpr const char* Named[] = {"None",     "Back",  "Enter",   "Tab",  "Space",   "Backspace", "Delete",
                                     "Left",     "Right", "Up",      "Down", "Home",    "End",       "PageUp",
                                     "PageDown", "Shift", "Control", "Alt",  "Command", "RightMouse"};
    static_assert(std::size(Named) == static_cast<size_t>(Key::A));
    auto add = [&type, next = 0](std::string name) mutable {
        type.Row(std::move(name), static_cast<Key>(next++));
    };
    for (auto name : Named) add(name);
    for (char letter = 'A'; letter <= 'Z'; ++letter) add(std::string(1, letter));
    for (char digit = '0'; digit <= '9'; ++digit) add(std::string("Digit") + digit);
}

void DescribeType(TypeBuilder<PointerButton>& type) {
    type.Row("Primary", PointerButton::Primary)
        .Row("Secondary", PointerButton::Secondary)
        .Row("Middle", PointerButton::Middle);
}

const std::string& NameOf(Key key) { return TypeOf<Key>().Rows()[static_cast<size_t>(key)].name; }

void RegisterInputNames(TypeRegistry& types) {
    types.Add<Key>("Platform.Key");
    types.Add<PointerButton>("Platform.PointerButton");
}

}  // namespace platform
