#pragma once

#include <string>
#include <string_view>

#include "platform/core/Text.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Data {

/// Names a data container. A type of its own, so that no default value is taken for one; empty names none.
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
