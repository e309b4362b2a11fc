#pragma once

#include <cstdint>
#include <string_view>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Data {

/// Version numbers that a data provider can store under MetadataKey, together with its data. From them, a
/// later version of the provider can tell how old the data is.
struct DataProviderMetadata {
    static constexpr std::string_view MetadataKey = "dataProviderMetadata";
    static void Describe(TypeBuilder<DataProviderMetadata>& type);

    int32_t providerVersion = 0;
    int32_t dataVersion = 0;
};

}  // namespace Veltrane::Data
