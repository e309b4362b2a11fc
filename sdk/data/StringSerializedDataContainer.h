#pragma once

#include "sdk/data/DataContainer.h"
#include "sdk/data/WriteOrder.h"

namespace Veltrane::Data {

/// Stores all properties with the same tag as one text. Every save writes all properties, so that the stored
/// values always belong to the same moment.
class StringSerializedDataContainer : public DataContainer {
public:
    using DataContainer::SetupProvider;
    void SetupProvider(std::shared_ptr<IDataProvider> instance, std::string_view formatterTypeName,
                       std::string_view dataSerializerTypeName) override;

    Loaded TryLoadAll(const ErrorHandler& handler) override;
    PropertyRecord TryLoad(const std::string& key) override;
    Task<Result> SaveAll(Records records, bool forceSynchronousSerialization) override;
    Task<Result> SaveProperties(Records records, bool forceSynchronousSerialization) override;
    Task<Result> DeleteAll() override;
    Task<Result> DeleteProfileData(std::string profileIdentifier) override;

private:
    Task<Result> Write(std::string_view operation, bool forceSynchronousSerialization);
    OrderedMap<std::string, Records> GroupByTags() const;
    void Forget();

    IStringContainerFormatter* formatter = nullptr;
    Records cache;  ///< properties as last loaded or saved
    WriteOrder order;
};

}  // namespace Veltrane::Data
