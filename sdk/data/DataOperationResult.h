#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Data {

/// Why an operation on save data failed.
struct DataErrorCodes {
    static constexpr std::string_view SerializationError = "serialization_error";
    static constexpr std::string_view PropertyNotFound = "property_not_found";
    static constexpr std::string_view ContainerNotFound = "container_not_found";
    static constexpr std::string_view ProfileNotFound = "profile_not_found";
    static constexpr std::string_view CannotSaveData = "cannot_save_data";
    static constexpr std::string_view CombinedOperationFailed = "combined_operation_failed";
    static constexpr std::string_view InvalidOperation = "invalid_operation";
    static constexpr std::string_view OperationNotSupported = "operation_not_supported";
    static constexpr std::string_view InitializationFailed = "initialization_failed";
};

/// How an operation on save data ended. A success has neither code nor details.
class DataOperationResult {
public:
    static DataOperationResult Success() { return {}; }
    static DataOperationResult Failure(std::string_view code, NullableString details = std::nullopt) {
        DataOperationResult result;
        result.code = std::string(code);
        result.details = std::move(details);
        return result;
    }

    bool IsSuccess() const { return !code; }
    const NullableString& ErrorCode() const { return code; }
    const NullableString& ErrorDetails() const { return details; }
    std::string ToString() const {  ///< for the log
        return IsSuccess() ? "success" : *code + ": " + details.value_or("");
    }
    operator bool() const { return IsSuccess(); }  ///< for callbacks that take a bool

private:
    NullableString code, details;
};

// Instead of the result, a callback can also take a bool, which is true after a success.
using ResultCallback = std::function<void(const DataOperationResult&)>;
/// The key is that of the container or property for which the operation was requested.
using KeyResultCallback = std::function<void(const std::string& key, const DataOperationResult&)>;

/// Calls the callback unless it is empty.
template <class Callback, class... Args>
void Report(const Callback& callback, const Args&... args) {
    if (callback) callback(args...);
}

}  // namespace Veltrane::Data
