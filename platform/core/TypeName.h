#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

/// A type's name as it stands in stored data, taken apart:
///
///     Veltrane.SmartProperty`1[[System.Int32, mscorlib]][], Core
///     name                   arguments                 array  assembly
struct TypeName {
    std::string name;  ///< without the backquote and the count
    std::vector<TypeName> arguments;
    std::vector<size_t> arrayRanks;  ///< dimensions of each array, the innermost first: "[,][]" is {2, 1}
    std::string assembly;            ///< empty when the text named none

    /// None when the brackets don't match. Version, culture and public key token are dropped.
    static std::optional<TypeName> Parse(std::string_view text);
    std::string FullName() const;       ///< without the type's own assembly; arguments keep theirs
    std::string QualifiedName() const;  ///< with it, when there is one
};

}  // namespace platform
