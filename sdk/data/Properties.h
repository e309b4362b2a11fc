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

/// All properties of the save data in memory, by key. This class doesn't load or save: that is done by the
/// container controllers. Main thread only.
class Properties {
public:
    using Map = OrderedMap<std::string, PropertyRecord>;
    using ConfigNode = Configuration::DataConfigNode;

    /// The container and the converters that the configuration assigns to a property.
    struct PropertyConfig {
        Configuration::ContainerConfiguration container;
        std::vector<std::string> converters;
    };

    static constexpr std::string_view DefaultPropertyTag = "";

    Signal<PropertyData&> PropertyCreated;  ///< not raised for loaded properties
    Signal<PropertyData&> PropertyRemoved;
    /// Raised when a record is added, and when its container or its property object changes.
    Signal<PropertyData&> RecordChanged;

    /// Call it again whenever the configuration has changed.
    void Initialize(std::shared_ptr<const ConfigNode> configuration);

    /// Returns the property, or creates it with the default value. If the configuration assigns the property
    /// to a container, `dataContainerKey` is ignored. Returns null, and logs an error, if the key has a value
    /// of another type.
    template <class T>
    std::shared_ptr<SmartProperty<T>> GetProperty(std::string_view key, T defaultValue,
                                                  const ContainerKey& dataContainerKey,
                                                  std::string_view tag = DefaultPropertyTag) {
        auto make = [&] { return std::make_shared<SmartProperty<T>>(std::move(defaultValue)); };
        return Typed<T>(*Request(key, TypeOf<SmartProperty<T>>(), make, dataContainerKey, tag));
    }
    /// Like GetProperty<T>(), but for a type that is only known at run time. `propertyType` is the type of
    /// the value. Returns null if the default value has another type.
    std::shared_ptr<ISmartProperty> GetProperty(std::string_view key, const Type& propertyType,
                                                const Value& defaultValue,
                                                const ContainerKey& dataContainerKey,
                                                std::string_view tag = DefaultPropertyTag);
    /// A property that isn't saved. If the key already belongs to a saved property, returns that one.
    template <class T>
    std::shared_ptr<SmartProperty<T>> GetTemporaryProperty(std::string_view key, T defaultValue) {
        auto record = FindForUse(key);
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
    /// The type of the property, for example SmartProperty<float>. Null for an unknown key.
    const Type* GetPropertyType(std::string_view key) const;
    /// The type of the property's value, for example float. Null for an unknown key.
    const Type* GetPropertyValueType(std::string_view key) const;

    /// Adds a property that a container has loaded. If the property already exists, it takes the loaded
    /// value. Ignores the value if the property has moved to another container and is already stored there:
    /// then the loaded value is out of date.
    void SetPropertyData(const PropertyRecord& loaded);

    const PropertyConfig* TryGetPropertyConfig(std::string_view key) const;
    Configuration::ContainerConfiguration GetDataContainerConfig(std::string_view dataContainerKey) const;
    ContainerKey GetDefaultDataContainerKey() const;

    /// Logs an error, and moves nothing, if the destination doesn't exist.
    void MoveProperties(std::string_view sourceDataContainerKey,
                        std::string_view destinationDataContainerKey);
    /// Properties that were moved, and whose old value may still be stored in an earlier container.
    OrderedMap<const PropertyData*, PropertyRecord> MovedProperties;
    bool WasPropertyMovedToOrFromContainer(std::string_view dataContainerKey) const;
    /// Call this after a container was saved. `written` are the properties that the container has stored.
    /// `left` are the properties that had moved to other containers: this save has removed their old values.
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

    PropertyRecord FindForUse(std::string_view key);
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
    OrderedMap<std::string, PropertyConfig> configured;  ///< the configured properties by key
    OrderedMap<std::string, Configuration::ContainerConfiguration> containers;
    Map properties;
};

}  // namespace Veltrane::Data
