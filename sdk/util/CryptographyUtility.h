#pragma once

#include <string>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Utility {

class CryptographyUtility {
public:
    /// Returns the MD5 hash as 32 lower-case hexadecimal digits. Use it to identify content, not to protect
    /// against forgery.
    static std::string MD5(std::string_view data);
};

}  // namespace Veltrane::Utility
