#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Localization::Bidi {

/// What letters consist of and what they make together: the resource "Localization/bidi".
struct BidiData {
    static void Describe(TypeBuilder<BidiData>& type);

    OrderedMap<std::string, std::string> decomMapping;    ///< by the letter's number, one level deep
    OrderedMap<std::string, std::string> composeMapping;  ///< by two letters: the one that both make
};

/// One line of a text, without its end, and how it is drawn.
struct Paragraph {
    static constexpr char32_t NotAChar = 0xFFFF;

    std::string Text;
    char32_t ParagraphSeparator = NotAChar;  ///< what ended it; NotAChar: the text's own end
    uint8_t EmbeddingLevel = 0;              ///< 1: runs from right to left
    std::string BidiText;                    ///< in the order in which it is drawn, the separator behind it

    // For each character of BidiText before the separator: where in Text the first one begins that it stands
    // for, and how many bytes all those have.
    std::vector<uint32_t> BidiIndexes, BidiIndexLengths;
};

/// Brings texts from the order in which they are written and read into the one in which a renderer draws them
/// strictly from left to right, Arabic letters in their joined forms. Line breaks must be there before:
/// every line is ordered by itself. Main thread only.
///
/// The Unicode Bidirectional Algorithm (right-to-left) before it knew isolates and pairs of brackets.
class BidiEngine {
public:
    static std::string LogicalToVisual(std::string_view logicalString);
    /// Also tells for each character of the result at which byte of the text the one begins that it stands
    /// for.
    static std::string LogicalToVisual(std::string_view logicalString, std::vector<uint32_t>& origins);

    static std::vector<Paragraph> SplitStringToParagraphs(std::string_view logicalString);

    /// Which way a line of the text runs as a whole: as its first letter does.
    static bool IsRightToLeft(std::string_view text);

    /// Until then letters are neither taken apart nor put together.
    static void SetData(const BidiData& data);
    static void PreallocateBidi();  ///< so that the first label doesn't wait for it
};

}  // namespace Veltrane::Localization::Bidi
