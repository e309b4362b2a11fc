#pragma once

#include <string>
#include <string_view>

#include "game/base/Namespaces.h"
#include "platform/canvas/TextBox.h"

namespace Game {

/// Shows a value in a text box. A Label of the SDK puts the value into its translated text. Other text
/// boxes show it between `defaultPrefix` and `defaultSuffix`.
class SetTextParameter {
public:
    static void ClearValueTxt(TextBox* text);
    static void SetValueTxt(TextBox* text, int32_t value, std::string_view defaultPrefix = "",
                            std::string_view defaultSuffix = "");
    static void SetValueTxt(TextBox* text, std::string_view value, std::string_view defaultPrefix = "",
                            std::string_view defaultSuffix = "");
};

std::string WithThousands(int64_t value);  ///< for example "1,234,567"

}  // namespace Game
