#pragma once

#include <string>
#include <typeinfo>

namespace platform {

/// The type's name as C++ code writes it, for example "Game::City". Stored data uses other names: see
/// TypeName.h.
std::string CppNameOf(const std::type_info& type);

}  // namespace platform
