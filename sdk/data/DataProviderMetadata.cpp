#include "sdk/data/DataProviderMetadata.h"

#include "platform/core/TypeRegistry.h"

namespace Veltrane::Data {

void DataProviderMetadata::Describe(TypeBuilder<DataProviderMetadata>& type) {
    type.Field<&DataProviderMetadata::providerVersion>().Field<&DataProviderMetadata::dataVersion>();
}

void RegisterDataProviderMetadata(TypeRegistry& types) {
    types.Add<DataProviderMetadata>("Veltrane.Data.DataProviderMetadata");
}

}  // namespace Veltrane::Data
