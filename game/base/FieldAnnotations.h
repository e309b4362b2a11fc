#pragma once

#include <string>

namespace Game {

// What fields tell the editor of scenes, as markers of their description. The running game only carries them.

/// The fields from here to the next end fold together.
struct FoldableAttributeStart {
    std::string Name;
    bool IsFoldedOut = false;
};
struct FoldableAttributeEnd {};

/// Seen only while another field has the value.
struct VisiblePropertyAttribute {
    std::string IsVisibleInInspector;  ///< the other field
    bool ShowWithValue = true;
};

struct DisablePropertyAttribute {};

struct LabelPropertyAttribute {
    std::string Name;
};

enum class HelpBoxMessageType { None = 0, Info = 1, Warning = 2, Error = 3 };
struct HelpBoxAttribute {
    std::string Text;
    bool Selectable = false;
    HelpBoxMessageType MessageType = HelpBoxMessageType::None;
};

}  // namespace Game
