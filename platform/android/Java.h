#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "platform/core/OrderedMap.h"

namespace platform {

class JavaObject;
using JavaRef = std::shared_ptr<JavaObject>;
/// An argument or a result of a Java method. Its type has to match Java's exactly, for example int64_t for
/// long. std::monostate is null, or the result of a void method.
using JavaValue = std::variant<std::monostate, bool, int32_t, int64_t, float, double, std::string, JavaRef>;
using JavaArguments = std::vector<JavaValue>;

class JavaError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// A Java object or class, whose methods and fields are found by name. All functions throw JavaError if Java
/// throws an exception or if there is no such member.
class JavaObject {
public:
    virtual ~JavaObject() = default;
    virtual JavaValue Call(std::string_view method, const JavaArguments& arguments = {}) = 0;
    virtual JavaValue Field(std::string_view name) = 0;

    /// Calls a method and returns its result as a T. Throws JavaError if the result has another type.
    template <class T>
    T Get(std::string_view method, const JavaArguments& arguments = {}) {
        return As<T>(Call(method, arguments), method);
    }
    template <class T>
    T GetField(std::string_view name) {
        return As<T>(Field(name), name);
    }

private:
    template <class T>
    static T As(JavaValue value, std::string_view member) {
        if (auto found = std::get_if<T>(&value)) return std::move(*found);
        throw JavaError("'" + std::string(member) + "' gives another type than is expected.");
    }
};

/// The value as text, like Java's toString(). Empty for null.
std::string TextOf(const JavaValue& value);
/// The items of a Java list. Empty for null.
std::vector<JavaValue> ItemsOf(const JavaValue& list);

/// A Java object whose methods are C++ functions. It serves as a listener, which Java calls on its own
/// threads, or replaces a Java object where there is no Java.
class JavaProxy : public JavaObject {
public:
    using Method = std::function<JavaValue(const JavaArguments& arguments)>;
    using Methods = OrderedMap<std::string, Method>;
    using Fields = OrderedMap<std::string, JavaValue>;

    explicit JavaProxy(std::string typeName, Methods methods = {}, Fields fields = {})
        : typeName(std::move(typeName)), methods(std::move(methods)), fields(std::move(fields)) {}
    /// Creates a java.util.List, see ItemsOf().
    static JavaRef ListOf(std::vector<JavaValue> items);

    const std::string& TypeName() const { return typeName; }  ///< the Java interface or class
    JavaValue Call(std::string_view method, const JavaArguments& arguments = {}) override;
    JavaValue Field(std::string_view name) override;

private:
    std::string typeName;
    Methods methods;
    Fields fields;
};

}  // namespace platform
