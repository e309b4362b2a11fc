#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

/// The parts of a type's name in stored data:
///
///     Veltrane.SmartProperty`1[[System.Int32, mscorlib]][], Core
///     name                   arguments                 array  assembly
struct TypeName {
    std::string name;  ///< without the backquote and the number behind it
    std::vector<TypeName> arguments;
    std::vector<size_t> arrayRanks;  ///< number of dimensions of each array: "[,][]" gives {2, 1}
    std::string assembly;            ///< empty if the text has none

    /// Returns nothing if the text is malformed, for example when brackets don't match. Ignores what
    /// follows the assembly's name, such as ", Version=1.0.0.0".
    static std::optional<TypeName> Parse(std::string_view text);
    std::string FullName() const;       ///< without `assembly`, but with the assemblies of the arguments
    std::string QualifiedName() const;  ///< with `assembly`, unless that is empty
};

}  // namespace platform
