#pragma once

#include <string>
#include <string_view>

#include "game/base/Namespaces.h"
#include "platform/canvas/TextBox.h"

namespace Game {

/// Puts a value into a text: a localized label has the words around it in its own translation, a plain text
/// box gets those that are given.
class SetTextParameter {
public:
    static void ClearValueTxt(TextBox* text);
    static void SetValueTxt(TextBox* text, int32_t value, std::string_view defaultPrefix = "",
                            std::string_view defaultSuffix = "");
    static void SetValueTxt(TextBox* text, std::string_view value, std::string_view defaultPrefix = "",
                            std::string_view defaultSuffix = "");
};

std::string WithThousands(int64_t value);  ///< 1,234,567

}  // namespace Game
