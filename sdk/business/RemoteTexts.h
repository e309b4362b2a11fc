#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Text.h"
#include "sdk/services/IFirebaseRemoteConfigService.h"
#include "sdk/util/ParseAmount.h"

namespace Veltrane::BusinessLogic {

using Utility::ParseAmount;

/// True for "true", in upper or lower case.
inline bool IsTrue(const std::string* text) { return text && ToLower(*text) == "true"; }

/// Splits a text at its commas. Removes blanks around the pieces, and empty pieces.
inline std::vector<std::string> PiecesOf(std::string_view text) {
    std::vector<std::string> pieces;
    while (!text.empty()) {
        auto end = std::min(text.find(','), text.size());
        if (auto piece = Trim(text.substr(0, end)); !piece.empty()) pieces.emplace_back(piece);
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return pieces;
}

}  // namespace Veltrane::BusinessLogic
