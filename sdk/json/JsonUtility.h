#pragma once

#include <string>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Serialization {

/// Helpers that work on JSON text without parsing it.
class JsonUtility {
public:
    static bool IsValidJsonNumber(std::string_view text);
    /// Adds line breaks and tabs to compact JSON text. Doesn't check whether the text is valid.
    static std::string PrettyPrintJson(std::string_view json);

    /// Appends the text and escapes quotes, backslashes, control characters and invisible characters.
    static void AppendEscaped(std::string& json, std::string_view text);
    static void AppendQuoted(std::string& json, std::string_view text) {
        json += '"';
        AppendEscaped(json, text);
        json += '"';
    }
};

}  // namespace Veltrane::Serialization
