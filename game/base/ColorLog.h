#pragma once

#include <string>
#include <string_view>

#include "game/base/Namespaces.h"
#include "platform/core/Text.h"

namespace Game {

/// Adds colour tags to log messages, for programs that show logs and understand the tags.
struct ColorLog {
    static constexpr std::string_view ColorPattern = "<color={0}>{1}</color>";
    static constexpr std::string_view RedText = "red", OrangeText = "orange", YellowText = "yellow",
                                      GreenText = "#47FF00", BlueText = "blue";

    static std::string ColorMessage(std::string_view colour, std::string_view message) {
        return platform::Format(ColorPattern, colour, message);
    }
    static std::string RedMessage(std::string_view message) { return ColorMessage(RedText, message); }
    static std::string OrangeMessage(std::string_view message) { return ColorMessage(OrangeText, message); }
    static std::string YellowMessage(std::string_view message) { return ColorMessage(YellowText, message); }
    static std::string GreenMessage(std::string_view message) { return ColorMessage(GreenText, message); }
    static std::string BlueMessage(std::string_view message) { return ColorMessage(BlueText, message); }
};

}  // namespace Game
