#pragma once

#include "sdk/data/DataContainer.h"

namespace Veltrane::Data {

/// Keeps each property as a text of its own, under its key. Texts of single values are short: they are made
/// at once, whatever the configuration says of threads.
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
    /// A failure when one can't be serialized.
    Result SerializeRecords(const Records& records, TextMap& texts) const;

    IDictionaryContainerFormatter* containerFormatter = nullptr;
};

}  // namespace Veltrane::Data
