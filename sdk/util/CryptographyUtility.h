#pragma once

#include <string>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Utility {

class CryptographyUtility {
public:
    /// As 32 lower-case hexadecimal digits. Identifies content; no protection against forgery.
    static std::string MD5(std::string_view data);
};

}  // namespace Veltrane::Utility
