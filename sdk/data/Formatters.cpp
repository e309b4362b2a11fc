/*
 * Holds the texts that go into and come out of a key-value store, and works out which stored keys
 * the next full save has to delete. For a container with one text per tag, PushData cuts the texts
 * into numbered chunks, and PullData groups the stored keys by tag and joins the chunks again.
 * Pushed and loaded data share one cache, which a pull reads.
 */
#include "sdk/data/Formatters.h"

#include <algorithm>

#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"

namespace Veltrane::Data {
namespace {

constexpr std::string_view DataKeyTagSeparator = "__";

std::string PrefixOf(std::string_view dataIdentifier) { return Format("chunk_{0}_", dataIdentifier); }

/// The length of the next chunk in bytes. It has at most `mostUnits` UTF-16 units and doesn't split a
/// character.
size_t ChunkLength(std::string_view text, size_t mostUnits) {
    // A text has at most as many UTF-16 units as UTF-8 bytes, so a short text needs no counting.
    if (text.size() <= mostUnits) return text.size();
    size_t units = 0, at = 0;
    while (at < text.size()) {
        auto next = at;
        // A code point above 0xFFFF takes two units. With a limit of 3, a letter, a four-byte
        // emoji and another letter count up to 1, 3 and 4 units, so the chunk ends after 5 bytes.
        units += NextCodePoint(text, next) > 0xFFFF ? 2 : 1;
        if (units > mostUnits) break;
        at = next;
    }
    return at;
}

struct ChunkKey {
    std::string_view tag;
    int64_t number = 0;  ///< 0 for the first chunk, and for keys without a number
};

// Finds the tag and the chunk number in a key. With the prefix "chunk_0_", the key
// "chunk_0_12__shop" gives "shop" and 12, while "score__shop" falls through to the last line and
// gives "shop" and 0. The tag is a view into the key and must not outlive it.
ChunkKey Parse(std::string_view key, std::string_view prefix) {
    auto separator = key.rfind(DataKeyTagSeparator);
    if (key.starts_with(prefix)) {
        auto numberEnd = std::min(key.find_first_not_of("0123456789", prefix.size()), key.size());
        auto number = ParseInteger(key.substr(prefix.size(), numberEnd - prefix.size()));
        auto tag = key.substr(numberEnd);
        if (number && tag.empty()) return {"", *number};
        if (number && tag.starts_with(DataKeyTagSeparator))
            return {tag.substr(DataKeyTagSeparator.size()), *number};
    }
    return {separator == std::string_view::npos ? "" : key.substr(separator + DataKeyTagSeparator.size())};
}

}  // namespace

void DictionaryProviderFormatter::SetAllData(TextMap data) {
    // This has to happen before the cache is replaced. If a text shrinks from three chunks to one,
    // the other two keys are noted here. Left in the store, they would later be joined to the new
    // text.
    for (auto [key, value] : cache) {
        if (!data.Contains(key)) KeysToRemove.insert(key);
    }
    SetLoadedData(std::move(data));
}

void DictionaryProviderFormatter::SetData(const std::string& key, std::string value) {
    cache[key] = std::move(value);
    // The key is in use again, so a removal noted earlier would delete the new value.
    KeysToRemove.erase(key);
}

void DictionaryProviderFormatter::SetLoadedData(TextMap data) {
    cache = std::move(data);
    std::erase_if(KeysToRemove, [&](auto& key) { return cache.Contains(key); });
}

void StringContainerToDictionaryProviderFormatter::PushData(const std::vector<TagGroup>& groups,
                                                            std::string_view dataIdentifier) {
    TextMap chunks;
    auto prefix = PrefixOf(dataIdentifier);
    for (auto& [tag, text] : groups) {
        auto ending = tag.empty() ? "" : std::string(DataKeyTagSeparator) + tag;
        std::string_view rest = text;
        // An empty text makes no chunk, so the chunks that it had before count as removed.
        for (int number = 0; !rest.empty(); ++number) {
            auto length = ChunkLength(rest, MaxStringLength);
            chunks.Add(prefix + std::to_string(number) + ending, std::string(rest.substr(0, length)));
            rest.remove_prefix(length);
        }
    }
    SetAllData(std::move(chunks));
}

std::vector<TagGroup> StringContainerToDictionaryProviderFormatter::PullData(
    std::string_view dataIdentifier) const {
    auto prefix = PrefixOf(dataIdentifier);
    // Grouped by the tag as stored, so that the chunks of "a__b" and "b" don't mix, although both
    // tags become "b" below. The pointers refer to the cache, which doesn't change here.
    OrderedMap<std::string, std::vector<std::pair<int64_t, const std::string*>>> byTag;
    for (auto [key, text] : GetAllData()) {
        auto [tag, number] = Parse(key, prefix);
        byTag[std::string(tag)].emplace_back(number, &text);
    }
    std::vector<TagGroup> groups;
    for (auto [tag, chunks] : byTag) {
        // The order of the keys may differ from that of the chunks: as text, "chunk_0_10" comes
        // before "chunk_0_2".
        std::ranges::stable_sort(chunks, {}, [](auto& chunk) { return chunk.first; });
        // A tag that contains the separator "__" itself loses all but its last part. The property has its
        // full tag again as soon as code requests the property with it.
        auto separator = tag.rfind(DataKeyTagSeparator);
        auto& group = groups.emplace_back();
        group.tag = separator == std::string::npos ? tag : tag.substr(separator + DataKeyTagSeparator.size());
        for (auto& [number, text] : chunks) group.text += *text;
    }
    return groups;
}

// The configuration refers to a formatter by its class name, so renaming one here would break
// configurations that use it.
void RegisterFormatters(TypeRegistry& types) {
    types.AddInterface<IFormatter>("Veltrane.Data.IFormatter");
    types.AddInterface<IDictionaryContainerFormatter>("Veltrane.Data.IDictionaryContainerFormatter");
    types.AddInterface<IStringContainerFormatter>("Veltrane.Data.IStringContainerFormatter");
    types.Add<DictionaryContainerFormatter, IFormatter, IDictionaryContainerFormatter>(
        "Veltrane.Data.DictionaryContainerFormatter");
    types.Add<StringContainerToDictionaryProviderFormatter, IFormatter, IStringContainerFormatter>(
        "Veltrane.Data.StringContainerToDictionaryProviderFormatter");
}

}  // namespace Veltrane::Data
