#pragma once

#include <string>
#include <string_view>

#include "platform/core/Text.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Data {

/// The key of a data container; empty for none. It has its own type, so that GetProperty() can't take a
/// default value of a property for a container.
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
