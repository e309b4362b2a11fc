#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "sdk/log/Namespaces.h"

// A formatter holds the texts that a container and its data provider exchange. The container has a text for
// each property, or one for all properties with the same tag (see TagGroup). The provider has a key-value
// store. The configuration names the formatter's class, which also decides the class of the container.

namespace Veltrane::Data {

using TextMap = OrderedMap<std::string, std::string>;

class IFormatter {
public:
    virtual ~IFormatter() = default;
};

/// The side of a formatter that the data provider uses. It holds texts, each under its key in the
/// provider's store.
class IDictionaryProviderFormatter {
public:
    virtual ~IDictionaryProviderFormatter() = default;

    /// Keys that the data no longer has. The next full save removes them from the store.
    std::set<std::string> KeysToRemove;

    virtual void SetAllData(TextMap data) = 0;
    virtual void SetData(const std::string& key, std::string value) = 0;
    /// Like SetAllData(), but for data that was just read from the store, so no keys have to be removed.
    virtual void SetLoadedData(TextMap data) = 0;
    virtual const TextMap& GetAllData() const = 0;
};

/// The interface for a container that has a text for each property.
class IDictionaryContainerFormatter {
public:
    virtual ~IDictionaryContainerFormatter() = default;
    virtual void PushAllData(TextMap data) = 0;
    virtual void PushData(const std::string& key, std::string value) = 0;
    virtual const TextMap& PullAllData() const = 0;
};

/// All properties with the same tag, as one text. Code can pass a tag to IDataService::GetProperty() to have
/// properties stored together.
struct TagGroup {
    std::string tag;
    std::string text;
};

/// The interface for a container that has a text for each tag.
class IStringContainerFormatter {
public:
    virtual ~IStringContainerFormatter() = default;
    virtual void PushData(const std::vector<TagGroup>& groups, std::string_view dataIdentifier) = 0;
    virtual std::vector<TagGroup> PullData(std::string_view dataIdentifier) const = 0;
};

class DictionaryProviderFormatter : public IDictionaryProviderFormatter, public IFormatter {
public:
    void SetAllData(TextMap data) override;
    void SetData(const std::string& key, std::string value) override;
    void SetLoadedData(TextMap data) override;
    const TextMap& GetAllData() const override { return cache; }

private:
    TextMap cache;
};

/// Stores each property under its own key.
class DictionaryContainerFormatter : public DictionaryProviderFormatter,
                                     public IDictionaryContainerFormatter {
public:
    void PushAllData(TextMap data) override { SetAllData(std::move(data)); }
    void PushData(const std::string& key, std::string value) override { SetData(key, std::move(value)); }
    const TextMap& PullAllData() const override { return GetAllData(); }
};

/// Splits the text of each tag into chunks, because a store may limit the length of an entry. For example,
/// "chunk_0_1" is the second chunk of the properties without a tag, in the container with the data identifier
/// "0". "chunk_0_0__shop" is the first chunk of the tag "shop".
class StringContainerToDictionaryProviderFormatter : public DictionaryProviderFormatter,
                                                     public IStringContainerFormatter {
public:
    static constexpr size_t MaxStringLength = 262'139;  ///< length of a chunk, in UTF-16 units

    void PushData(const std::vector<TagGroup>& groups, std::string_view dataIdentifier) override;
    std::vector<TagGroup> PullData(std::string_view dataIdentifier) const override;
};

}  // namespace Veltrane::Data
