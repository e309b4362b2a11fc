/*
 * Builds readable type names and finds registered template instances by composing their full name.
 */
#include "sdk/ads/TypeLabel.h"

#include "platform/core/TypeRegistry.h"

namespace Veltrane::Advertisements {

std::string GetTypeLabel(const Type& type) {
    auto name = type.Name();
    // Cuts the name at the backtick, so that the argument count after it disappears. Without a
    // backtick, find() returns npos and the whole name stays.
    auto label = name.substr(0, name.find('`'));
    if (type.Arguments().empty()) return label;
    std::string arguments;
    for (auto argument : type.Arguments()) {
        if (!arguments.empty()) arguments += ", ";
        arguments += argument->Name();
    }
    return label + '<' + arguments + '>';
}

const Type* FindGenericType(std::string_view definition, const Type& argument) {
    return TypeRegistry::Instance().Find(std::string(definition) + "[[" + argument.QualifiedName() + "]]");
}

}  // namespace Veltrane::Advertisements
