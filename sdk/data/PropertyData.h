#pragma once

#include <memory>
#include <set>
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
    bool IsStored = false;                              ///< its current container has a value on the disk
    std::set<std::string, std::less<>> LeftContainers;  ///< these may still have one, of an earlier time
    int Deletions = 0;                                  ///< under way; no save writes it meanwhile

    /// Empty for a temporary property, which nobody saves.
    const std::string& CurrentDataContainerKey() const {
        return RequestDataContainerKey.empty() ? LoadingDataContainerKey : RequestDataContainerKey;
    }
    const std::string& Tag() const { return RequestTag && !RequestTag->empty() ? *RequestTag : LoadingTag; }
    /// Whether a container that it has left is still to be written without it.
    bool IsMoved() const { return !LeftContainers.empty(); }
    bool IsToBeWrittenTo(std::string_view dataContainerKey) const {
        return Deletions == 0 && (CurrentDataContainerKey() == dataContainerKey ||
                                  (!IsStored && LeftContainers.contains(dataContainerKey)));
    }

    /// False when it is there already.
    bool MoveTo(std::string_view dataContainerKey) {
        auto left = CurrentDataContainerKey();
        RequestDataContainerKey = dataContainerKey;
        if (left == dataContainerKey) return false;
        if (!left.empty()) LeftContainers.insert(left);
        LeftContainers.erase(RequestDataContainerKey);
        IsStored = false;
        return true;
    }

    /// Calls with this record whenever the value changes.
    Connection WhenUpdated(Action<PropertyData&> handler);
};

using PropertyRecord = std::shared_ptr<PropertyData>;

}  // namespace Veltrane::Data
