#pragma once

#include <typeinfo>
#include <vector>

namespace platform {

/// The direct base classes of a C++ class, also of one that was registered without them.
std::vector<const std::type_info*> BasesOf(const std::type_info& cppType);
bool DerivesFrom(const std::type_info& cppType, const std::type_info& base);  ///< directly or indirectly

}  // namespace platform
