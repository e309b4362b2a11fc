/*
 * Walks the inheritance graph in the Itanium C++ ABI's type information: BasesOf reads one level,
 * DerivesFrom recurses through it.
 */
#include "platform/core/CppBases.h"

#include <algorithm>
#include <cxxabi.h>

namespace platform {

/// Reads the compiler's data for dynamic_cast.
std::vector<const std::type_info*> BasesOf(const std::type_info& cppType) {
    std::vector<const std::type_info*> bases;
    if (auto single = dynamic_cast<const abi::__si_class_type_info*>(&cppType)) {
        bases.push_back(single->__base_type);
    } else if (auto several = dynamic_cast<const abi::__vmi_class_type_info*>(&cppType)) {
        // Private and virtual bases are included, since their flags aren't checked.
        for (unsigned i = 0; i < several->__base_count; ++i)
            bases.push_back(several->__base_info[i].__base_type);
    }
    // Empty for a class without bases, which ends DerivesFrom's recursion.
    return bases;
}

bool DerivesFrom(const std::type_info& cppType, const std::type_info& base) {
    auto bases = BasesOf(cppType);
    return std::ranges::any_of(bases, [&](auto each) { return *each == base || DerivesFrom(*each, base); });
}

}  // namespace platform
