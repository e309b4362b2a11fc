#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Localization::Bidi {

/// How letters are split into parts, for example a base letter and an accent, and combined again. Read from
/// the resource "Localization/bidi".
struct BidiData {
    static void Describe(TypeBuilder<BidiData>& type);

    /// The parts of a letter, by its code point in decimal. Parts can have parts themselves.
    OrderedMap<std::string, std::string> decomMapping;
    /// Key: two letters; value: the letter that replaces them.
    OrderedMap<std::string, std::string> composeMapping;
};

/// One line of a text, in reading order and in drawing order.
struct Paragraph {
    static constexpr char32_t NotAChar = 0xFFFF;

    std::string Text;
    char32_t ParagraphSeparator = NotAChar;  ///< character after the line; NotAChar at the text's end
    uint8_t EmbeddingLevel = 0;              ///< 0: left to right, 1: right to left
    std::string BidiText;                    ///< the line in drawing order, followed by the separator

    // For each character of BidiText before the separator: which characters of Text it replaces, as the byte
    // offset of the first one and the length of all of them in bytes.
    std::vector<uint32_t> BidiIndexes, BidiIndexLengths;
};

/// Converts texts from reading order ("logical") to drawing order ("visual"), for renderers that draw all
/// letters from left to right. Also replaces Arabic letters by their joined forms. Break the text into lines
/// first, because each line is reordered separately. Main thread only.
///
/// Implements the Unicode Bidirectional Algorithm, but without isolates and without the rule for pairs of
/// brackets.
class BidiEngine {
public:
    static std::string LogicalToVisual(std::string_view logicalString);
    /// Also sets `origins`: for each character of the result, the byte offset in `logicalString` of the
    /// character that it replaces.
    static std::string LogicalToVisual(std::string_view logicalString, std::vector<uint32_t>& origins);

    static std::vector<Paragraph> SplitStringToParagraphs(std::string_view logicalString);

    /// The direction of a whole line, which is that of its first letter.
    static bool IsRightToLeft(std::string_view text);

    /// Sets the data for splitting and combining letters. Without it, letters stay as they are.
    static void SetData(const BidiData& data);
    static void PreallocateBidi();  ///< allocates buffers before the first text needs them
};

}  // namespace Veltrane::Localization::Bidi
