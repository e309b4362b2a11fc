#include "sdk/data/DataContainer.h"

#include "platform/core/Clock.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/data/CreateNamed.h"
#include "sdk/json/DateTimeText.h"
#include "sdk/json/Exceptions.h"
#include "sdk/json/Json.h"
#include "sdk/util/FileUtility.h"

namespace Veltrane::Data {

// Set-up of the data provider and the serializer

void DataContainer::SetupProvider(std::string_view uniqueDataIdentifier, std::string_view profileIdentifier,
                                  const Configuration::DataContainerDefinition& definition) {
    containerDefinition = definition;
    auto instance = CreateNamed<IDataProvider>(definition.providerTypeName);
    if (!instance) {
        Exceptions::Throw(NotSupportedError(Format(
            "Could not load provider type '{0}'. Check configuration of Data Containers in Data Config "
            "to fix the issue.",
            definition.providerTypeName)));
        return;
    }
    instance->DataIdentifier = uniqueDataIdentifier;
    if (definition.enableProfileSupport) instance->ProfileIdentifier = profileIdentifier;
    SetupProvider(std::move(instance), definition.formatterTypeName, definition.dataSerializerTypeName);
}

void DataContainer::SetupProvider(std::shared_ptr<IDataProvider> instance, std::string_view formatterTypeName,
                                  std::string_view dataSerializerTypeName) {
    if (formatterTypeName.empty()) return Exceptions::Throw(ArgumentNullError("formatterTypeName"));
    dataSerializer = CreateNamed<Serialization::IDataSerializer>(dataSerializerTypeName);
    if (!dataSerializer) {
        Exceptions::Throw(NotSupportedError(Format(
            "Could not load data serializer type '{0}'. Check configuration of Data Containers in Data "
            "Config to fix the issue.",
            dataSerializerTypeName)));
        return;
    }
    containerDefinition.formatterTypeName = formatterTypeName;
    containerDefinition.dataSerializerTypeName = dataSerializerTypeName;
    instance->SerializationFormat = dataSerializer->SerializationFormat();
    instance->SetFormatterObject(CreateNamed<IFormatter>(formatterTypeName));
    conflicts = instance->DataUpdateConflict.Add(this, &DataContainer::OnDataUpdateConflict);
    provider = std::move(instance);
}

// Conversion between values and stored texts

Task<std::string> DataContainer::Serialize(const Type& type, const void* value, bool forceSynchronous) {
    if (SerializeOnThread && !forceSynchronous) {
        if (auto threaded = dynamic_cast<Serialization::IDataThreadedSerializer*>(dataSerializer.get())) {
            auto text = co_await threaded->SerializeOnThread(type, value);
            co_return text;
        }
        Log::WarningFormat("Serialization on thread is not supported by '{0}' serializer.",
                           RuntimeTypeOf(*dataSerializer).FullName());
    }
    co_return SerializeNow(type, value);
}

bool DataContainer::TryDeserialize(const Type& type, void* target, const std::string& text,
                                   const ErrorHandler& handler, const std::function<void()>& check) {
    if (text.empty()) return false;
    try {
        dataSerializer->Deserialize(type, target, text);
        check();
        return true;
    } catch (const std::exception& error) {
        auto report = [self = shared_from_this(), reason = std::string(error.what()), text] {
            self->SignalSerializationError(reason, text);
        };
        handler ? handler(report) : report();
        return false;
    }
}

/// Throws if the property has no value. A serializer may leave out a value whose type it doesn't know, and
/// the next save would delete that value.
void DataContainer::CheckRecord(const std::string& key, const PropertyRecord& record) {
    if (!record || !record->Property) throw FormatError("Property '" + key + "' has no readable value.");
}

void DataContainer::SignalSerializationError(const std::string& error, const std::string& text) const {
    Log::Error(error);
    DumpInvalidData(text);
}

void DataContainer::DumpInvalidData(const std::string& text) const {
    using Utility::FileUtility, Utility::TargetDirectory;
    auto path =
        Format("DataContainerDump/{0}_{1}.txt", RuntimeTypeOf(*this).Name(), ToText(Clock::Current().Now()));
    try {
        if (!FileUtility::WriteTextFile(path, text, TargetDirectory::PersistentDataPath))
            throw FormatError("The file can't be written.");
        Log::ErrorFormat("Saved invalid data dump at '{0}'",
                         FileUtility::GetGlobalPathToFile(path, TargetDirectory::PersistentDataPath));
    } catch (const std::exception& error) {
        Log::ErrorFormat("Unable to save data dump. Exception:\n{0}", error.what());
    }
}

const TextMap* DataContainer::StoredTexts() const {
    auto formatter = dynamic_cast<IDictionaryProviderFormatter*>(provider->FormatterObject().get());
    return formatter ? &formatter->GetAllData() : nullptr;
}

void DataContainer::DumpStoredTexts() const {
    if (auto texts = StoredTexts()) DumpInvalidData(Veltrane::Serialization::Json::SerializeToString(*texts));
}

// Conflicts between two versions of the data

void DataContainer::OnDataUpdateConflict(const OrderedMap<std::string, ConflictingDataProviders>& providers,
                                         const ConflictActions& actions) {
    if (DataConflict.IsEmpty()) return;
    ContainerConflicts containers;
    for (auto [profileIdentifier, pair] : providers) {
        auto isOwn = pair.CurrentDataProvider == provider;
        containers.Add(profileIdentifier,
                       {isOwn ? shared_from_this() : CreateDataContainer(pair.CurrentDataProvider),
                        CreateDataContainer(pair.AlternativeDataProvider)});
    }
    DataConflict.Raise(containers, actions);
}

/// Creates a container of the same class with another data provider.
std::shared_ptr<DataContainer> DataContainer::CreateDataContainer(
    std::shared_ptr<IDataProvider> sibling) const {
    auto name = RuntimeTypeOf(*this).FullName();
    auto container = CreateNamed<DataContainer>(name);
    if (container) {
        container->SetupProvider(std::move(sibling), containerDefinition.formatterTypeName,
                                 containerDefinition.dataSerializerTypeName);
    } else {
        Log::ErrorFormat("Unable to create instance of '{0}'.", name);
    }
    return container;
}

void RegisterDataContainer(TypeRegistry& types) { types.Add<DataContainer>("Veltrane.Data.DataContainer"); }

}  // namespace Veltrane::Data
