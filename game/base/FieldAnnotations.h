#pragma once

#include <string>

namespace Game {

// Markers for fields, which a class adds in Describe(). They tell an editor of scenes how to show the
// fields. The game itself doesn't use them.

/// The fields up to the next FoldableAttributeEnd are a group that can be folded.
struct FoldableAttributeStart {
    std::string Name;
    bool IsFoldedOut = false;
};
struct FoldableAttributeEnd {};

/// The field is only visible while another field has the value `ShowWithValue`.
struct VisiblePropertyAttribute {
    std::string IsVisibleInInspector;  ///< name of the other field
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
