#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/canvas/TextLayout.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Localization {

/// Reads texts with format tags, for example <b>, </b>, <i>, <size=20>, <color="#ff0000"> or <color=red>.
/// Tags can be in upper or lower case.
class RichText {
public:
    struct Look {
        int size;
        FontStyle style;
        Color color;
    };
    /// A part of the text in which the same tags are open.
    struct TagRun {
        uint32_t begin;                      ///< byte offset in the text without tags
        std::vector<std::string_view> open;  ///< the opening tags, such as "<size=20>"

        Look Apply(Look look, float scale) const;  ///< multiplies sizes in tags by `scale`
    };
    /// Appends the text without tags to `bare`. Returns at least one run, the first with `begin` 0. The
    /// runs refer to `text`, which must outlive them.
    static std::vector<TagRun> Split(std::string_view text, std::string& bare);
    static const TagRun& RunAt(const std::vector<TagRun>& runs, uint32_t place);

    struct Letter {
        char32_t character;
        Vector2 pen;
        Look look;
    };
    /// Places the letters, each with its own look. Lines are broken as if there were no tags. Sizes in tags
    /// are multiplied by `scale`. To shrink the text, reduce both `scale` and the font size in `settings`.
    static std::vector<Letter> Layout(std::string_view text, bool hasTags, Font& font,
                                      const TextLayout::Settings& settings, const Rect& area,
                                      const Color& color, float scale = 1);

    static std::string WithoutTags(std::string_view text);
    /// Converts right-to-left text to drawing order, see BidiEngine. Tags still apply to the same letters.
    static std::string LogicalToVisual(std::string_view text);
};

}  // namespace Veltrane::Localization
