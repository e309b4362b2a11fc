/*
 * Build() walks through the pattern from left to right and replaces each braced name with its
 * parameter. Text that only resembles a placeholder, such as an unclosed brace, is copied as it
 * is.
 */
#include "sdk/crosspromo/waterfall/Route.h"

#include <stdexcept>

namespace Veltrane::CrossPromo::WaterfallSource {
namespace {

bool IsWordLetter(char letter) {
    // std::isalnum() is undefined for negative values, so a signed char must be converted first.
    // Bytes from 0x80 count as letters, which admits UTF-8 names.
    auto byte = static_cast<unsigned char>(letter);
    return std::isalnum(byte) || letter == '_' || byte >= 0x80;
}

/// Returns the length of the placeholder at the start of the text, or 0 if there is none.
size_t LengthOfPlace(std::string_view text) {
    if (!text.starts_with('{')) return 0;
    auto end = std::find_if_not(text.begin() + 1, text.end(), IsWordLetter);
    auto length = static_cast<size_t>(end - text.begin());
    // For "{id}/x" the name ends at index 3, so the result is 4. For "{}" the length is 1 and the
    // result 0.
    return length > 1 && end != text.end() && *end == '}' ? length + 1 : 0;
}

}  // namespace

std::string Route::Build() const {
    std::string path;
    for (std::string_view rest = Pattern; !rest.empty();) {
        auto length = LengthOfPlace(rest);
        if (length == 0) {
            path += rest.front();
            rest.remove_prefix(1);
            continue;
        }
        auto value = Parameters.Find(rest.substr(0, length));
        if (!value) throw std::out_of_range("The route has no " + std::string(rest.substr(0, length)) + ".");
        // The value goes straight into the path and isn't searched again, so braces inside it stay
        // literal.
        path += *value;
        rest.remove_prefix(length);
    }
    return path;
}

}  // namespace Veltrane::CrossPromo::WaterfallSource
