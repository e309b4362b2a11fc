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

/// Brings texts from the order in which they are written and read into the one in which a renderer draws them
/// strictly from left to right, Arabic letters in their joined forms. Line breaks must be there before:
/// every line is ordered by itself. Main thread only.
///
/// It follows the Unicode Bidirectional Algorithm before it knew isolates and pairs of brackets.
class BidiEngine {
public:
    static std::string LogicalToVisual(std::string_view logicalString);
    /// Also tells for each character of the result at which byte of the text the one begins that it stands
    /// for.
    static std::string LogicalToVisual(std::string_view logicalString, std::vector<uint32_t>& origins);

    /// Which way a line of the text runs as a whole: as its first letter does.
    static bool IsRightToLeft(std::string_view text);

    /// Until then letters are neither taken apart nor put together.
    static void SetData(const BidiData& data);
};

}  // namespace Veltrane::Localization::Bidi
