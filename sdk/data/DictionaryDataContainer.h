#pragma once

#include "sdk/data/DataContainer.h"

namespace Veltrane::Data {

/// Stores each property as a separate text under its key. These texts are short, so they are always made on
/// the calling thread, even if `serializeOnThread` is on.
class DictionaryDataContainer : public DataContainer {
public:
    using DataContainer::SetupProvider;
    void SetupProvider(std::shared_ptr<IDataProvider> instance, std::string_view formatterTypeName,
                       std::string_view dataSerializerTypeName) override;

    Loaded TryLoadAll(const ErrorHandler& handler) override;
    PropertyRecord TryLoad(const std::string& key) override;
    Task<Result> SaveAll(Records records, bool forceSynchronousSerialization) override;
    Task<Result> SaveProperties(Records records, bool forceSynchronousSerialization) override;

private:
    PropertyRecord Read(const std::string& key, const std::string& text, const ErrorHandler& handler);
    /// Adds a text for each record. Fails if a record can't be serialized.
    Result SerializeRecords(const Records& records, TextMap& texts) const;

    IDictionaryContainerFormatter* containerFormatter = nullptr;
};

}  // namespace Veltrane::Data
