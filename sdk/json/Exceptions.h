#pragma once

#include <exception>
#include <memory>

#include "platform/core/Errors.h"
#include "platform/core/Signal.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

class PropertyTree;

/// Reports programming errors. The configuration decides whether Throw() throws the error or only logs it. So
/// the code after a call of Throw() must go on with a neutral result, for example return null.
class Exceptions {
public:
    /// Reads the setting "throwExceptions" from this tree, now and whenever it changes. If the tree or the
    /// setting is missing, errors are thrown.
    static void Initialize(const std::shared_ptr<PropertyTree>& diagnostics);

    template <class Error>
    static void Throw(const Error& error) {
        if (ThrowsExceptions()) throw error;
        LogInstead(error);
    }
    static bool ThrowsExceptions();
    static Signal<const std::exception&>& WouldThrow();  ///< raised for errors that are logged instead

private:
    static void LogInstead(const std::exception& error);
};

}  // namespace Veltrane
