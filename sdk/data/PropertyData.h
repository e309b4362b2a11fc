#pragma once

#include <memory>
#include <string>

#include "sdk/json/SmartProperty.h"

namespace Veltrane::Data {

/// One saved value: the property that everybody holds, and where it belongs. Only the property and the
/// version are stored; the key and the tag stand around them.
class PropertyData : public std::enable_shared_from_this<PropertyData> {
public:
    static void Describe(TypeBuilder<PropertyData>& type);

    std::shared_ptr<ISmartProperty> Property;
    uint32_t Version = 0;  ///< how many of the configured converters the value has passed
    std::string Key;

    std::string RequestDataContainerKey;  ///< that code, configuration or a move asked for; empty: nobody did
    std::string LoadingDataContainerKey;  ///< where the value was created or loaded from
    NullableString RequestTag;            ///< none until code asked for the property
    std::string LoadingTag;
    bool IsStored = false;  ///< its current container has a value on the disk

    /// Empty for a temporary property, which nobody saves.
    const std::string& CurrentDataContainerKey() const {
        return RequestDataContainerKey.empty() ? LoadingDataContainerKey : RequestDataContainerKey;
    }
    const std::string& Tag() const { return RequestTag && !RequestTag->empty() ? *RequestTag : LoadingTag; }
    /// Whether the container that it leaves or the one that it enters is still to be written.
    bool IsMoved() const {
        return !LoadingDataContainerKey.empty() && LoadingDataContainerKey != CurrentDataContainerKey();
    }

    void MoveTo(std::string_view dataContainerKey) {
        if (dataContainerKey != CurrentDataContainerKey()) IsStored = false;
        RequestDataContainerKey = dataContainerKey;
    }

    /// Calls with this record whenever the value changes.
    Connection WhenUpdated(Action<PropertyData&> handler);
};

using PropertyRecord = std::shared_ptr<PropertyData>;

}  // namespace Veltrane::Data
