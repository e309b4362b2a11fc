#pragma once

#include <string>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Serialization {

/// Helpers for JSON texts that don't care what the texts mean.
class JsonUtility {
public:
    static bool IsValidJsonNumber(std::string_view text);
    /// Line breaks and tabs for the writer's compact text, which is not checked.
    static std::string PrettyPrintJson(std::string_view json);

    /// Adds the text with everything escaped that JSON or a terminal could trip over.
    static void AppendEscaped(std::string& json, std::string_view text);
    static void AppendQuoted(std::string& json, std::string_view text) {
        json += '"';
        AppendEscaped(json, text);
        json += '"';
    }
};

}  // namespace Veltrane::Serialization
