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
/// What goes to Java and comes back: none, or a value of exactly its type there.
using JavaValue = std::variant<std::monostate, bool, int32_t, int64_t, float, double, std::string, JavaRef>;
using JavaArguments = std::vector<JavaValue>;

class JavaError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// An object or a class on the device's Java side, known by the names of its members. Everything throws
/// JavaError when Java does, or has no such member.
class JavaObject {
public:
    virtual ~JavaObject() = default;
    virtual JavaValue Call(std::string_view method, const JavaArguments& arguments = {}) = 0;
    virtual JavaValue Field(std::string_view name) = 0;

    /// What the method returns, as that type; throws JavaError when it is none.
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

/// As Java's own toString() writes it; none is empty.
std::string TextOf(const JavaValue& value);
/// The items of a Java list; none has none.
std::vector<JavaValue> ItemsOf(const JavaValue& list);

/// A Java object whose members are ours: a listener that Java calls, on threads of its own, or a stand-in
/// where there is no Java.
class JavaProxy : public JavaObject {
public:
    using Method = std::function<JavaValue(const JavaArguments& arguments)>;
    using Methods = OrderedMap<std::string, Method>;
    using Fields = OrderedMap<std::string, JavaValue>;

    explicit JavaProxy(std::string typeName, Methods methods = {}, Fields fields = {})
        : typeName(std::move(typeName)), methods(std::move(methods)), fields(std::move(fields)) {}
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
