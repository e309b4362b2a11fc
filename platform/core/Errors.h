/*
 * Exception classes that let callers tell failures apart by type. A handler for ArgumentError, or
 * for std::invalid_argument, also gets the null and out-of-range errors, whereas the other classes
 * are independent of each other.
 */
#pragma once

#include <stdexcept>
#include <string>

namespace platform {

/// Thrown when a value doesn't have the type that the caller asks for.
class InvalidCast : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

class ArgumentError : public std::invalid_argument {
    using std::invalid_argument::invalid_argument;
};

class ArgumentNullError : public ArgumentError {
public:
    explicit ArgumentNullError(const std::string& argument)
        : ArgumentError("Value cannot be null. Parameter name: " + argument) {}
};

class ArgumentOutOfRangeError : public ArgumentError {
public:
    // An empty message selects the default text: for "index" alone, what() ends with "valid
    // values. Parameter name: index".
    explicit ArgumentOutOfRangeError(const std::string& argument, const std::string& message = "")
        : ArgumentError(
              (message.empty() ? "Specified argument was out of the range of valid values." : message) +
              " Parameter name: " + argument) {}
};

class NotSupportedError : public std::logic_error {
    using std::logic_error::logic_error;
};

class FormatError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

}  // namespace platform
