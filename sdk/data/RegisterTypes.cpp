#include "sdk/data/RegisterTypes.h"

#include "platform/core/Clock.h"
#include "platform/core/TypeRegistry.h"
#include "platform/core/TypeSource.h"
#include "sdk/data/DataService.h"
#include "sdk/data/DictionaryDataContainer.h"
#include "sdk/data/StringSerializedDataContainer.h"
#include "sdk/json/Decimal.h"

namespace Veltrane::Data {

TypeSource RegisterDataCommands;

namespace {

template <class... Values>
void AddPropertiesOf(TypeRegistry& types) {
    (types.AddGeneric<SmartProperty<Values>, ISmartProperty>("Veltrane.SmartProperty", {&TypeOf<Values>()}),
     ...);
}

void RegisterConfigurationTypes(TypeRegistry& types) {
    using namespace Configuration;
    types.Add<SavingMode>("Veltrane.Data.SavingMode");
    types.Add<SerializationFormat>("Veltrane.Data.SerializationFormat");
    types.Add<PropertyDefinition>("Veltrane.Data.Configuration.PropertyDefinition");
    types.Add<GeneratedPropertyDefinition, PropertyDefinition>(
        "Veltrane.Data.Configuration.GeneratedPropertyDefinition");
    types.Add<GeneratedPropertiesDefinition>("Veltrane.Data.Configuration.GeneratedPropertiesDefinition");
    types.Add<DataContainerDefinition>("Veltrane.Data.Configuration.DataContainerDefinition");
    types.Add<DataContainerConfiguration>("Veltrane.Data.Configuration.DataContainerConfiguration");
    types.Add<GeneratedDataContainerConfiguration, DataContainerConfiguration>(
        "Veltrane.Data.Configuration.GeneratedDataContainerConfiguration");
    types.Add<ProfileDefinition>("Veltrane.Data.Configuration.ProfileDefinition");
    types.Add<FormerTypeNameDefinition>("Veltrane.Data.Configuration.FormerTypeNameDefinition");
    types.Add<DataConfigNode>("Veltrane.Data.Configuration.DataConfigNode");
}

void RegisterStorageTypes(TypeRegistry& types) {
    types.AddInterface<IFormatter>("Veltrane.Data.IFormatter");
    types.AddInterface<IDictionaryContainerFormatter>("Veltrane.Data.IDictionaryContainerFormatter");
    types.AddInterface<IStringContainerFormatter>("Veltrane.Data.IStringContainerFormatter");
    types.Add<DictionaryContainerFormatter, IFormatter, IDictionaryContainerFormatter>(
        "Veltrane.Data.DictionaryContainerFormatter");
    types.Add<StringContainerToDictionaryProviderFormatter, IFormatter, IStringContainerFormatter>(
        "Veltrane.Data.StringContainerToDictionaryProviderFormatter");

    types.AddInterface<IDataProvider>("Veltrane.Data.IDataProvider");
    types.Add<PlayerPrefsDataProvider, IDataProvider>("Veltrane.Data.PlayerPrefsDataProvider");
    types.AddInterface<Serialization::IDataSerializer>("Veltrane.Data.Serialization.IDataSerializer");
    types.Add<Serialization::BinaryDataSerializer, Serialization::IDataSerializer>(
        "Veltrane.Data.Serialization.BinaryDataSerializer");
    types.Add<Serialization::JsonDataSerializer, Serialization::IDataSerializer>(
        "Veltrane.Data.Serialization.JsonDataSerializer");

    types.Add<DataContainer>("Veltrane.Data.DataContainer");
    types.Add<DictionaryDataContainer, DataContainer>("Veltrane.Data.DictionaryDataContainer");
    types.Add<StringSerializedDataContainer, DataContainer>("Veltrane.Data.StringSerializedDataContainer");
    types.AddInterface<ISmartPropertyConverter>("Veltrane.Data.ISmartPropertyConverter");
    types.Add<SaveRequestBatcher>("Veltrane.Data.SaveRequestBatcher");
    types.Add<TaskSaveRequestBatcher, SaveRequestBatcher>("TaskSaveRequestBatcher");
    types.Add<RoutineSaveRequestBatcher, SaveRequestBatcher>("RoutineSaveRequestBatcher");
}

}  // namespace

void RegisterDataTypes(TypeRegistry& types) {
    types.InAssembly("Core");
    AddPropertiesOf<char16_t, int8_t, uint8_t, int16_t, uint16_t, uint32_t, int64_t, uint64_t, double,
                    DateTime, TimeSpan, Decimal>(types);
    types.InAssembly("Data");
    RegisterConfigurationTypes(types);
    types.Add<PropertyData>("Veltrane.Data.PropertyData");
    RegisterStorageTypes(types);
    types.AddInterface<IDataService, IAsyncCoreService>("Veltrane.Data.IDataService");
    types.Add<DataService, AsyncCoreService, IDataService>("Veltrane.Data.DataService");
    RegisterDataCommands(types);
}

}  // namespace Veltrane::Data
