#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "sdk/log/Namespaces.h"

// A formatter stands between a container and its provider: the container has texts by property or by tag, the
// provider a store of texts by key. Made by its type's name, which also decides the kind of the container.

namespace Veltrane::Data {

using TextMap = OrderedMap<std::string, std::string>;

class IFormatter {
public:
    virtual ~IFormatter() = default;
};

/// The provider's side: the entries of the store.
class IDictionaryProviderFormatter {
public:
    virtual ~IDictionaryProviderFormatter() = default;

    std::set<std::string> KeysToRemove;  ///< gone from the data, still in the store until the next full save

    virtual void SetAllData(TextMap data) = 0;
    virtual void SetData(const std::string& key, std::string value) = 0;
    virtual void SetLoadedData(TextMap data) = 0;  ///< all there is in the store: nothing to remove
    virtual const TextMap& GetAllData() const = 0;
};

/// The side of a container with one text per property.
class IDictionaryContainerFormatter {
public:
    virtual ~IDictionaryContainerFormatter() = default;
    virtual void PushAllData(TextMap data) = 0;
    virtual void PushData(const std::string& key, std::string value) = 0;
    virtual const TextMap& PullAllData() const = 0;
};

struct TagGroup {
    std::string tag;
    std::string text;
};

/// The side of a container with one text per tag.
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

/// An entry for each property, under its key.
class DictionaryContainerFormatter : public DictionaryProviderFormatter,
                                     public IDictionaryContainerFormatter {
public:
    void PushAllData(TextMap data) override { SetAllData(std::move(data)); }
    void PushData(const std::string& key, std::string value) override { SetData(key, std::move(value)); }
    const TextMap& PullAllData() const override { return GetAllData(); }
};

/// Each tag's text cut into chunks that a store takes: "chunk_0_1" is the second one of the untagged text of
/// the container "0", "chunk_0_0__shop" the first one of the tag "shop".
class StringContainerToDictionaryProviderFormatter : public DictionaryProviderFormatter,
                                                     public IStringContainerFormatter {
public:
    static constexpr size_t MaxStringLength = 262'139;  ///< in UTF-16 units

    void PushData(const std::vector<TagGroup>& groups, std::string_view dataIdentifier) override;
    std::vector<TagGroup> PullData(std::string_view dataIdentifier) const override;
};

}  // namespace Veltrane::Data
