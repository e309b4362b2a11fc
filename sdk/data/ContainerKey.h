#pragma once

#include <string>
#include <string_view>

#include "platform/core/Text.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Data {

/// The key of a data container. An empty key means no container. This is a type of its own, and not a string,
/// because the default value that GetProperty() takes may be a string: the two could be confused.
struct ContainerKey {
    ContainerKey() = default;
    explicit ContainerKey(std::string_view name) : name(name) {}
    operator std::string_view() const { return name; }
    bool IsEmpty() const { return name.empty(); }
    const std::string& ToString() const { return name; }
    friend bool operator==(const ContainerKey&, const ContainerKey&) = default;

    std::string name;
};

}  // namespace Veltrane::Data
