#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/canvas/TextLayout.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Localization {

/// Texts with tags in them: <b>, </b>, <size=20>, <color="#ff0000">, <color=red>. Letter case doesn't matter.
class RichText {
public:
    struct Look {
        int size;
        FontStyle style;
        Color color;
    };
    /// The tags that are open from some byte of the bare text on.
    struct Stage {
        uint32_t begin;
        std::vector<std::string_view> open;

        Look Apply(Look look, float scale) const;  ///< sizes in tags are those at full scale
    };
    /// At least one stage, the first from the beginning. They refer to the text.
    static std::vector<Stage> Split(std::string_view text, std::string& bare);
    static const Stage& StageAt(const std::vector<Stage>& stages, uint32_t place);

    struct Letter {
        char32_t character;
        Vector2 pen;
        Look look;
    };
    /// Each with a look of its own, in the lines of the bare text. The manner's size is the scale times the
    /// full one.
    static std::vector<Letter> Lay(std::string_view text, bool hasTags, Font& font,
                                   const TextLayout::Manner& manner, const Rect& area, const Color& color,
                                   float scale = 1);

    static std::string WithoutTags(std::string_view text);
    /// Brings the letters into the order in which they are drawn, and the tags around the same letters.
    static std::string LogicalToVisual(std::string_view text);
};

}  // namespace Veltrane::Localization
