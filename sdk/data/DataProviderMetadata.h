#pragma once

#include <cstdint>
#include <string_view>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Data {

/// Versions that a data provider can store beside its data, under MetadataKey, to recognize older data.
struct DataProviderMetadata {
    static constexpr std::string_view MetadataKey = "dataProviderMetadata";
    static void Describe(TypeBuilder<DataProviderMetadata>& type);

    int32_t providerVersion = 0;
    int32_t dataVersion = 0;
};

}  // namespace Veltrane::Data
