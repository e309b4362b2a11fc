/*
 * Keeps one record in memory for each property key, and tracks which container the property
 * belongs to and which ones still store an old copy. Code may ask for a property before or after
 * its stored value arrives: Request creates or adjusts the record, and SetPropertyData merges a
 * loaded one into it. Initialize has to come first, because the choice of a container depends on
 * the configuration. NoteMoved collects the records whose containers need saving after a move, and
 * NoteSaved drops them once that is done.
 */
#include "sdk/data/Properties.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/json/Exceptions.h"
#include "sdk/json/ReflectionUtility.h"
#include "sdk/log/Log.h"

namespace Veltrane::Data {
namespace {

/// Converts a loaded property to the type that code asks for. The types may differ, because several C++ types
/// can have the same name in stored data. Returns null if the value can't be converted.
std::shared_ptr<ISmartProperty> Converted(const std::shared_ptr<ISmartProperty>& loaded, const Type& wanted) {
    auto& type = RuntimeTypeOf(*loaded);
    // The same type gives back the loaded object itself. Otherwise the value goes into a new
    // object, and the loaded one stays as it was.
    if (&type == &wanted) return loaded;
    if (!type.IsStoredLike(wanted)) return nullptr;
    auto property = ReflectionUtility::CreateAs<ISmartProperty>(wanted);
    try {
        property->SetUntypedValue(loaded->UntypedValue());
    } catch (const InvalidCast&) {
        return nullptr;
    }
    return property;
}

}  // namespace

// Rebuilds the lookup tables from the configuration, but leaves existing properties alone. With a
// null node both tables stay empty, so no container is valid and new properties aren't saved.
void Properties::Initialize(std::shared_ptr<const ConfigNode> node) {
    configuration = std::move(node);
    configured.clear();
    containers.clear();
    if (!configuration) return;
    for (auto& container : configuration->Containers()) {
        containers.TryAdd(container->key, container);
        // Handwritten and generated definitions go into the same table, so later lookups don't
        // distinguish them.
        auto place = [&](auto& definitions) {
            for (auto& definition : definitions) {
                configured.TryAdd(definition.key, {container, definition.converters});
            }
        };
        place(container->propertiesDefinitions);
        for (auto& generated : container->generatedPropertiesDefinitions)
            place(generated.propertiesDefinitions);
    }
}

// Configuration of properties and containers

const Properties::PropertyConfig* Properties::TryGetPropertyConfig(std::string_view key) const {
    return configured.Find(key);
}

Configuration::ContainerConfiguration Properties::GetDataContainerConfig(
    std::string_view dataContainerKey) const {
    auto found = containers.Find(dataContainerKey);
    return found ? *found : nullptr;
}

ContainerKey Properties::GetDefaultDataContainerKey() const {
    return configuration ? ContainerKey(configuration->defaultDataContainerKey) : ContainerKey();
}

// The version is the number of converters: a property with two of them starts at version 2, one
// without configuration at 0. Adding a converter thus raises the version of new values.
uint32_t Properties::LatestVersion(std::string_view key) const {
    auto config = TryGetPropertyConfig(key);
    return config ? static_cast<uint32_t>(config->converters.size()) : 0;
}

/// Chooses the container for a property. Returns an empty text if the property can't be saved.
std::string Properties::ChooseContainer(std::string_view key, const Type& type,
                                        const ContainerKey& requested) const {
    if (!type.HasStoredName()) {
        Log::ErrorFormat(
            "Property '{0}' is of type '{1}', which stored data can't name. Property will not "
            "be saved.",
            key, type.FullName());
        return {};
    }
    // The configuration outranks the caller. If the key is configured in "local" and code asks for
    // "cloud", the property goes to "local" with a warning. An empty request accepts the
    // configured place silently.
    if (auto config = TryGetPropertyConfig(key)) {
        auto& place = config->container->key;
        if (!requested.IsEmpty() && requested.name != place) {
            Log::WarningFormat(
                "Trying to get property '{0}' from container '{1}', but it is configured in "
                "Data Config with container '{2}'. Container '{2}' will be used for this "
                "property.",
                key, requested, place);
        }
        return place;
    }
    if (containers.Contains(requested.name)) return requested.name;
    Log::ErrorFormat(
        "Attempting to GetProperty '{0}' from data container '{1}', but '{1}' is not valid data "
        "container. Property will not be saved.",
        key, requested);
    return {};
}

// Getting and creating properties

/// Returns the record for code that asks for the property; null if there is none. If the property is being
/// deleted, removes it at once, so that the caller gets a new one. Otherwise, a value that the caller sets
/// would vanish at the end of the deletion.
PropertyRecord Properties::FindForUse(std::string_view key) {
    auto record = GetPropertyData(key);
    if (record && record->Deletions > 0) RemoveProperty(key);
    // Looks again instead of returning the record found above, which may just have been removed.
    // Callers take null as the sign to create a property.
    return GetPropertyData(key);
}

// Returns the record in the state that the caller asked for. A missing one is created, and just
// then is the default value made. An existing one may change its type, container and tag, as far
// as earlier requests leave these open.
PropertyRecord Properties::Request(std::string_view key, const Type& type, const Make& make,
                                   const ContainerKey& dataContainerKey, std::string_view tag) {
    auto record = FindForUse(key);
    if (!record) {
        return Create(key, make(), ChooseContainer(key, type, dataContainerKey), tag, LatestVersion(key));
    }
    // A use count of 1 means that just the record holds the property. If other code had a pointer
    // to it, replacing the object would leave that code with one that is no longer saved. If the
    // conversion fails, the record keeps its old type.
    if (record->Property.use_count() == 1 && &RuntimeTypeOf(*record->Property) != &type) {
        if (auto property = Converted(record->Property, type)) {
            record->Property = std::move(property);
            RecordChanged.Raise(*record);
        }
    }
    if (record->CurrentDataContainerKey().empty()) {  // it was a temporary property until now
        record->RequestDataContainerKey = ChooseContainer(key, type, dataContainerKey);
        // The value was set by the running program, so it already has the latest form and needs no
        // converters.
        record->Version = LatestVersion(key);
        RecordChanged.Raise(*record);
    } else {
        RequestContainer(*record, dataContainerKey);
    }
    RequestTag(*record, tag);
    return record;
}

PropertyRecord Properties::Create(std::string_view key, std::shared_ptr<ISmartProperty> property,
                                  std::string_view dataContainerKey, std::string_view tag, uint32_t version) {
    auto record = std::make_shared<PropertyData>();
    record->Property = std::move(property);
    record->Key = key;
    record->Version = version;
    // The requested and the loaded values start out equal. With a container set, a later request
    // for another one is therefore refused and not treated as a move. The same holds for the tag,
    // even an empty one.
    record->RequestDataContainerKey = record->LoadingDataContainerKey = dataContainerKey;
    record->RequestTag = record->LoadingTag = tag;
    Log::Info([&] {
        return Format(
            "Create Property data '{0}' with default value '{1}', Data Container '{2}', version "
            "'{3}'",
            key, record->Property->ToString(), dataContainerKey, version);
    });
    // The record is registered before the signals are raised, so that their handlers can find it
    // by its key.
    properties.AddNew(key, record);
    RecordChanged.Raise(*record);
    PropertyCreated.Raise(*record);
    return record;
}

// Lets a request move a property that was loaded but that has no requested container yet. Once
// there is one, a request for a different container is logged and changes nothing. An empty
// request has no preference and accepts the current place.
void Properties::RequestContainer(PropertyData& record, std::string_view wanted) {
    auto& current = record.CurrentDataContainerKey();
    if (wanted.empty()) return;
    if (!record.RequestDataContainerKey.empty()) {
        if (wanted == current) return;
        Log::ErrorFormat(
            "You are trying to access property '{0}' from two different data containers: '{1}' "
            "and '{2}'. This is not supported. Call either GetProperty or GetTemporaryProperty "
            "for one property key.",
            record.Key, current, wanted);
        return;
    }
    if (!containers.Contains(wanted)) {
        Log::ErrorFormat(
            "Property '{0}' stays in data container '{1}', because '{2}' is not valid data "
            "container.",
            record.Key, current, wanted);
        return;
    }
    if (!record.MoveTo(wanted)) return;
    Log::InfoFormat("Changing container for property '{0}' from '{1}' to '{2}' based on request change.",
                    record.Key, record.LoadingDataContainerKey, wanted);
    // Has to follow the move, because NoteMoved judges the record by its new state.
    NoteMoved(record);
}

void Properties::RequestTag(PropertyData& record, std::string_view tag) {
    // The first request settles the tag. RequestTag is optional, so an empty tag counts as a
    // choice, too, and differs from no request so far.
    if (record.RequestTag) {
        if (*record.RequestTag == tag) return;
        Log::ErrorFormat(
            "You are trying to access property '{0}' with two different tags: '{1}' and '{2}'. "
            "This is not supported. Tag '{1}' will be used. If one of the tags is empty string, "
            "it means GetProperty was called without tag specified in one of the cases.",
            record.Key, record.RequestTag, tag);
        return;
    }
    record.RequestTag = tag;
    if (record.LoadingTag.empty() || record.LoadingTag == tag) return;
    Log::InfoFormat("Changing tag for property '{0}' from '{1}' to '{2}' based on request change.",
                    record.Key, record.LoadingTag, tag);
}

void Properties::LogOtherType(const PropertyData& record) {
    Log::ErrorFormat("Property with Key '{0}' was already created with different type '{1}'.", record.Key,
                     RuntimeTypeOf(*record.Property).FullName());
}

std::shared_ptr<ISmartProperty> Properties::GetProperty(std::string_view key, const Type& propertyType,
                                                        const Value& defaultValue,
                                                        const ContainerKey& dataContainerKey,
                                                        std::string_view tag) {
    if (auto record = FindForUse(key)) {
        RequestContainer(*record, dataContainerKey);
        return record->Property;
    }
    // A null default skips this check, and the new property keeps the value that it was created
    // with.
    if (!defaultValue.IsNull() && defaultValue.Type()->QualifiedName() != propertyType.QualifiedName()) {
        Exceptions::Throw(ArgumentError(
            Format("Cannot assign value '{0}' of type '{1}' to SmartProperty of type '{2}'",
                   ValueText(defaultValue), defaultValue.Type()->FullName(), propertyType.FullName())));
        return nullptr;
    }
    // Builds the name under which the smart property for this value type must have been
    // registered. The lookup by name is needed because the value type is known only at run time.
    auto name = "Veltrane.SmartProperty`1[[" + propertyType.QualifiedName() + "]]";
    auto type = TypeRegistry::Instance().Find(name);
    if (!type || !type->CanCreate()) {
        Exceptions::Throw(
            ArgumentError(Format("Failed to create SmartProperty of type '{0}'", propertyType.FullName())));
        return nullptr;
    }
    auto property = ReflectionUtility::CreateAs<ISmartProperty>(*type);
    if (!defaultValue.IsNull()) property->SetUntypedValue(defaultValue);
    return Request(key, *type, [&] { return property; }, dataContainerKey, tag)->Property;
}

// Finding and removing properties

PropertyRecord Properties::GetPropertyData(std::string_view key) const {
    auto found = properties.Find(key);
    return found ? *found : nullptr;
}

// Goes by the current container. A moved property is listed under its new container, even while
// its stored copy is still in the old one.
OrderedMap<std::string, std::shared_ptr<ISmartProperty>> Properties::GetProperties(
    std::string_view dataContainerKey) const {
    OrderedMap<std::string, std::shared_ptr<ISmartProperty>> found;
    for (auto [key, record] : properties) {
        if (record->CurrentDataContainerKey() == dataContainerKey) found.AddNew(key, record->Property);
    }
    return found;
}

const Type* Properties::GetPropertyType(std::string_view key) const {
    auto record = GetPropertyData(key);
    return record ? &RuntimeTypeOf(*record->Property) : nullptr;
}

// For a SmartProperty<float> this is the type of float. Null if the key is unknown or the type has
// no arguments.
const Type* Properties::GetPropertyValueType(std::string_view key) const {
    auto type = GetPropertyType(key);
    return type && !type->Arguments().empty() ? type->Arguments().front() : nullptr;
}

bool Properties::RemoveProperty(std::string_view key) {
    auto record = GetPropertyData(key);
    if (!record) return false;
    // The local pointer keeps the record alive for the signal, whose handlers no longer find the
    // key.
    properties.Remove(key);
    PropertyRemoved.Raise(*record);
    return true;
}

// Adding loaded properties, and moving properties between containers

void Properties::SetPropertyData(const PropertyRecord& loaded) {
    auto existing = GetPropertyData(loaded->Key);
    auto& place = loaded->LoadingDataContainerKey;
    if (!existing) {
        // A value loaded from "local" that belongs to "cloud" isn't stored at home yet, and
        // "local" is noted as having a copy to drop.
        loaded->IsStored = place == loaded->CurrentDataContainerKey();
        if (!loaded->IsStored) loaded->LeftContainers.insert(place);
        properties.AddNew(loaded->Key, loaded);
        NoteMoved(*loaded);
        RecordChanged.Raise(*loaded);
        return;
    }
    auto& home = existing->RequestDataContainerKey;
    // The value from the home container is already here, so a copy from elsewhere must not
    // overwrite it. The other container is just noted, so that its copy can be dropped.
    if (!home.empty() && existing->IsStored && place != home) {
        existing->LeftContainers.insert(place);
        NoteMoved(*existing);
        Log::InfoFormat(
            "Property '{0}' keeps its value from container '{1}'. The one that '{2}' still has is "
            "out of date.",
            loaded->Key, home, place);
        return;
    }
    // Converts to the type of the existing property, not the other way round, because code may
    // already hold that object.
    auto property = Converted(loaded->Property, RuntimeTypeOf(*existing->Property));
    if (!property) {
        Log::ErrorFormat(
            "Property '{0}' keeps its value: container '{1}' has one of type '{2}' instead of "
            "'{3}'.",
            loaded->Key, place, RuntimeTypeOf(*loaded->Property).FullName(),
            RuntimeTypeOf(*existing->Property).FullName());
        return;
    }
    existing->Version = loaded->Version;
    auto& earlierPlace = existing->LoadingDataContainerKey;
    // Before this load the value came from another container, which still has its copy. This must
    // run before the next two lines, which overwrite the earlier place and may set the home.
    if (home.empty() && !earlierPlace.empty()) existing->LeftContainers.insert(earlierPlace);
    earlierPlace = place;
    if (home.empty()) home = loaded->RequestDataContainerKey;
    existing->IsStored = place == existing->CurrentDataContainerKey();
    // Adding the place and then erasing the current container leaves the place listed only if the
    // property belongs elsewhere. With the home "cloud" and a value from "local", "local" stays.
    existing->LeftContainers.insert(place);
    existing->LeftContainers.erase(existing->CurrentDataContainerKey());
    NoteMoved(*existing);
    // Overwrites the value inside the existing object, so pointers that code holds stay valid. It
    // comes last so that whatever reacts to the new value finds the record up to date.
    existing->Property->SetUntypedValue(property->UntypedValue());
}

// Moves the records in memory and saves nothing. An unknown destination is refused before any
// record changes.
void Properties::MoveProperties(std::string_view source, std::string_view destination) {
    if (!containers.Contains(destination)) {
        Log::ErrorFormat("Cannot move properties from data container '{0}' to unknown container '{1}'.",
                         source, destination);
        return;
    }
    for (auto [key, record] : properties) {
        if (record->CurrentDataContainerKey() == source && record->MoveTo(destination)) NoteMoved(*record);
    }
}

void Properties::NoteMoved(PropertyData& record) {
    if (record.IsMoved()) {
        // The map shares ownership, so the address that serves as its key stays valid even after
        // RemoveProperty has dropped the record.
        MovedProperties.TryAdd(&record, record.shared_from_this());
    } else if (!MovedProperties.Remove(&record)) {
        // The record isn't moved and wasn't listed before, so nothing has changed and no signal is
        // needed.
        return;
    }
    RecordChanged.Raise(record);
}

// True for both ends of a move. After one from "local" to "cloud", "cloud" has to gain the value
// and "local" has to lose it.
bool Properties::WasPropertyMovedToOrFromContainer(std::string_view dataContainerKey) const {
    for (auto [address, record] : MovedProperties) {
        if (record->CurrentDataContainerKey() == dataContainerKey ||
            record->LeftContainers.contains(dataContainerKey)) {
            return true;
        }
    }
    return false;
}

void Properties::NoteSaved(std::string_view dataContainerKey, const std::vector<PropertyRecord>& written,
                           const std::vector<PropertyRecord>& left) {
    for (auto& record : written) {
        // A record may have moved on since its text was made. Then this container is no longer its
        // home, and the value isn't stored where it belongs.
        if (record->CurrentDataContainerKey() == dataContainerKey) record->IsStored = true;
    }
    for (auto& record : left) {
        record->LeftContainers.erase(std::string(dataContainerKey));
        // A record can have copies in several containers, so it stays listed until no move is
        // pending.
        if (!record->IsMoved()) MovedProperties.Remove(record.get());
    }
}

}  // namespace Veltrane::Data
