#pragma once

#include <exception>
#include <memory>

#include "platform/core/Errors.h"
#include "platform/core/Signal.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

class PropertyTree;

/// Where SDK code raises a programming error. The configuration's "diagnostics" switch decides whether it is
/// thrown or only logged, so every caller goes on behind the call with a neutral result.
class Exceptions {
public:
    /// Follows the value "throwExceptions" of the subtree from now on; without one, errors are thrown.
    static void Initialize(const std::shared_ptr<PropertyTree>& diagnostics);

    template <class Error>
    static void Throw(const Error& error) {
        if (ThrowsExceptions()) throw error;
        LogInstead(error);
    }
    static bool ThrowsExceptions();
    static Signal<const std::exception&>& WouldThrow();  ///< for each one that is logged instead

private:
    static void LogInstead(const std::exception& error);
};

}  // namespace Veltrane
