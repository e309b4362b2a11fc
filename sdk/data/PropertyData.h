#pragma once

#include <memory>
#include <set>
#include <string>

#include "sdk/json/SmartProperty.h"

namespace Veltrane::Data {

/// A property and the container to which it belongs. Only the members `Property` and `Version` are stored
/// with the record, because the container stores the key and the tag separately.
class PropertyData : public std::enable_shared_from_this<PropertyData> {
public:
    static void Describe(TypeBuilder<PropertyData>& type);

    std::shared_ptr<ISmartProperty> Property;
    uint32_t Version = 0;  ///< how many of the configured converters the value has passed
    std::string Key;

    /// Container that code or the configuration requested; may be empty.
    std::string RequestDataContainerKey;
    /// Container in which the property was created, or from which it was loaded.
    std::string LoadingDataContainerKey;
    NullableString RequestTag;  ///< null until code requests the property
    std::string LoadingTag;
    bool IsStored = false;  ///< the current container has stored the property
    /// Earlier containers of the property, which may still store an old value.
    std::set<std::string, std::less<>> LeftContainers;
    /// Number of running deletions of the property. Until all of them have ended, saves don't include the
    /// property.
    int Deletions = 0;

    /// The container to which the property belongs. Empty for a temporary property, which isn't saved.
    const std::string& CurrentDataContainerKey() const {
        return RequestDataContainerKey.empty() ? LoadingDataContainerKey : RequestDataContainerKey;
    }
    const std::string& Tag() const { return RequestTag && !RequestTag->empty() ? *RequestTag : LoadingTag; }
    /// Whether an earlier container may still store an old value of the property.
    bool IsMoved() const { return !LeftContainers.empty(); }
    /// Whether a save of the container includes the property. So that the property can't get lost, its
    /// earlier containers include it until the current one has stored it.
    bool IsToBeWrittenTo(std::string_view dataContainerKey) const {
        return Deletions == 0 && (CurrentDataContainerKey() == dataContainerKey ||
                                  (!IsStored && LeftContainers.contains(dataContainerKey)));
    }

    /// Returns false if the property already belongs to the container.
    bool MoveTo(std::string_view dataContainerKey) {
        auto left = CurrentDataContainerKey();
        RequestDataContainerKey = dataContainerKey;
        if (left == dataContainerKey) return false;
        if (!left.empty()) LeftContainers.insert(left);
        LeftContainers.erase(RequestDataContainerKey);
        IsStored = false;
        return true;
    }

    /// Calls the handler with this record whenever the value changes. The connection ends when `Property` is
    /// replaced, because code has requested it with another type. Properties::RecordChanged is raised then:
    /// if `Property` has changed, call this again.
    Connection WhenUpdated(Action<PropertyData&> handler);
};

using PropertyRecord = std::shared_ptr<PropertyData>;

}  // namespace Veltrane::Data
