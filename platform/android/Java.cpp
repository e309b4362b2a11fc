#include "platform/android/Java.h"

#include "platform/core/Text.h"

namespace platform {

std::string TextOf(const JavaValue& value) {
    auto write = [](const auto& held) -> std::string {
        using Held = std::decay_t<decltype(held)>;
        if constexpr (std::is_same_v<Held, std::monostate>) return "";
        if constexpr (std::is_same_v<Held, bool>) return held ? "true" : "false";
        if constexpr (std::is_same_v<Held, std::string>) return held;
        if constexpr (std::is_same_v<Held, JavaRef>) return held ? TextOf(held->Call("toString")) : "";
        if constexpr (std::is_arithmetic_v<Held>) return NumberText(held);
    };
    return std::visit(write, value);
}

std::vector<JavaValue> ItemsOf(const JavaValue& list) {
    std::vector<JavaValue> items;
    auto object = std::get_if<JavaRef>(&list);
    if (!object || !*object) return items;
    auto size = (*object)->Get<int32_t>("size");
    for (int32_t i = 0; i < size; ++i) items.push_back((*object)->Call("get", {i}));
    return items;
}

JavaRef JavaProxy::ListOf(std::vector<JavaValue> items) {
    auto size = static_cast<int32_t>(items.size());
    return std::make_shared<JavaProxy>(
        "java.util.List",
        Methods{{"size", [size](auto&) -> JavaValue { return size; }},
                {"get", [items = std::move(items)](const JavaArguments& arguments) -> JavaValue {
                     return items.at(static_cast<size_t>(std::get<int32_t>(arguments.at(0))));
                 }}});
}

JavaValue JavaProxy::Call(std::string_view method, const JavaArguments& arguments) {
    auto found = methods.Find(method);
    if (!found) throw JavaError(typeName + " has no method '" + std::string(method) + "'.");
    return (*found)(arguments);
}

JavaValue JavaProxy::Field(std::string_view name) {
    auto found = fields.Find(name);
    if (!found) throw JavaError(typeName + " has no field '" + std::string(name) + "'.");
    return *found;
}

}  // namespace platform
