#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "sdk/data/ContainerKey.h"
#include "sdk/data/DataConfigNode.h"
#include "sdk/data/PropertyData.h"

namespace Veltrane::Data {

/// All save-data properties of the running program, by key. It persists nothing: containers load into it and
/// save from it. Main thread only.
class Properties {
public:
    using Map = OrderedMap<std::string, PropertyRecord>;
    using ConfigNode = Configuration::DataConfigNode;

    /// What the configuration says of a property.
    struct PropertyConfig {
        Configuration::ContainerConfiguration container;
        std::vector<std::string> converters;
    };

    static constexpr std::string_view DefaultPropertyTag = "";

    Signal<PropertyData&> PropertyCreated;  ///< on request; loading creates silently
    Signal<PropertyData&> PropertyRemoved;
    Signal<PropertyData&> ContainerChanged;  ///< it has got a container, or another one, by whatever way

    /// To be told again when the configuration has changed.
    void Initialize(std::shared_ptr<const ConfigNode> configuration);

    /// Made with the default value when it is new. A container that the configuration names wins over the one
    /// asked for. None, and a logged error, when the key has a value of another type.
    template <class T>
    std::shared_ptr<SmartProperty<T>> GetProperty(std::string_view key, T defaultValue,
                                                  const ContainerKey& dataContainerKey,
                                                  std::string_view tag = DefaultPropertyTag) {
        auto make = [&] { return std::make_shared<SmartProperty<T>>(std::move(defaultValue)); };
        return Typed<T>(*Request(key, TypeOf<SmartProperty<T>>(), make, dataContainerKey, tag));
    }
    /// For a type that is only known at run time. None when the default value is of another type.
    std::shared_ptr<ISmartProperty> GetProperty(std::string_view key, const Type& propertyType,
                                                const Value& defaultValue,
                                                const ContainerKey& dataContainerKey,
                                                std::string_view tag = DefaultPropertyTag);
    /// One that nobody saves, unless the key is a saved property already.
    template <class T>
    std::shared_ptr<SmartProperty<T>> GetTemporaryProperty(std::string_view key, T defaultValue) {
        auto record = GetPropertyData(key);
        if (!record) {
            record = Create(key, std::make_shared<SmartProperty<T>>(std::move(defaultValue)), {}, {}, 0);
        }
        return Typed<T>(*record);
    }

    const Map& All() const { return properties; }
    OrderedMap<std::string, std::shared_ptr<ISmartProperty>> GetProperties(
        std::string_view dataContainerKey) const;
    PropertyRecord GetPropertyData(std::string_view key) const;
    bool ContainsPropertyKey(std::string_view key) const { return properties.Contains(key); }
    bool RemoveProperty(std::string_view key);
    const Type* GetPropertyType(std::string_view key) const;       ///< of the property object
    const Type* GetPropertyValueType(std::string_view key) const;  ///< of its value

    /// Merges a record that its loading container has read. The property that code holds stays and takes the
    /// value, unless its own container has given it one already.
    void SetPropertyData(const PropertyRecord& loaded);

    const PropertyConfig* TryGetPropertyConfig(std::string_view key) const;
    Configuration::ContainerConfiguration GetDataContainerConfig(std::string_view dataContainerKey) const;
    ContainerKey GetDefaultDataContainerKey() const;

    /// Changes nothing, and logs it, when there is no such destination.
    void MoveProperties(std::string_view sourceDataContainerKey,
                        std::string_view destinationDataContainerKey);
    /// Those that some container still has from an earlier time.
    OrderedMap<const PropertyData*, PropertyRecord> MovedProperties;
    bool WasPropertyMovedToOrFromContainer(std::string_view dataContainerKey) const;
    /// The container has on the disk what it was to write, and nothing of those that had left it by then.
    void NoteSaved(std::string_view dataContainerKey, const std::vector<PropertyRecord>& written,
                   const std::vector<PropertyRecord>& left);

private:
    using Make = std::function<std::shared_ptr<ISmartProperty>()>;

    template <class T>
    static std::shared_ptr<SmartProperty<T>> Typed(const PropertyData& record) {
        static_assert(!std::is_same_v<T, std::string>, "saved texts are a NullableString: they can be none");
        auto typed = std::dynamic_pointer_cast<SmartProperty<T>>(record.Property);
        if (!typed) LogOtherType(record);
        return typed;
    }
    static void LogOtherType(const PropertyData& record);

    PropertyRecord Request(std::string_view key, const Type& type, const Make& make,
                           const ContainerKey& dataContainerKey, std::string_view tag);
    PropertyRecord Create(std::string_view key, std::shared_ptr<ISmartProperty> property,
                          std::string_view dataContainerKey, std::string_view tag, uint32_t version);
    std::string ChooseContainer(std::string_view key, const Type& type, const ContainerKey& requested) const;
    uint32_t LatestVersion(std::string_view key) const;
    void RequestContainer(PropertyData& record, std::string_view dataContainerKey);
    static void RequestTag(PropertyData& record, std::string_view tag);
    void NoteMoved(PropertyData& record);

    std::shared_ptr<const ConfigNode> configuration;
    OrderedMap<std::string, PropertyConfig> configured;  ///< properties that the configuration places
    OrderedMap<std::string, Configuration::ContainerConfiguration> containers;
    Map properties;
};

}  // namespace Veltrane::Data
