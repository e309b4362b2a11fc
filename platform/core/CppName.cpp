/*
 * Demangles a type's name through the C++ ABI library, whose result must be released with
 * std::free; if that fails, returns the raw name.
 */
#include "platform/core/CppName.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>

namespace platform {

std::string CppNameOf(const std::type_info& type) {
    int status = 0;
    std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                std::free);
    return name ? name.get() : type.name();
}

}  // namespace platform
