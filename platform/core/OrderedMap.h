/*
 * Keeps entries in a vector in the order of adding, beside an open-addressed hash index of
 * positions in that vector. PositionOf() scans the vector while there is no index and probes the
 * buckets otherwise. Append() creates or enlarges the index as the vector grows. Remove() only
 * empties a slot, so positions stay valid until Compact() closes the gaps. The vector's size
 * therefore counts removed slots, while `living` counts the remaining entries.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <iterator>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/core/Errors.h"

namespace platform {

/// A map that is iterated in the order in which its keys were added. Adding or removing an entry invalidates
/// pointers to values. Removing takes constant time on average. Maps of up to eight entries are searched from
/// front to back; larger ones have a hash index.
template <class Key, class Mapped>
class OrderedMap {
    using Entry = std::optional<std::pair<Key, Mapped>>;  // empty where an entry was removed

    // Holds a position, not a pointer to an entry. Don't remove entries while iterating: Compact()
    // shifts positions, and a loop's end position is fixed when it begins.
    template <bool IsConst>
    class Walker {
        using Entries = std::conditional_t<IsConst, const std::vector<Entry>, std::vector<Entry>>;
        using MappedHere = std::conditional_t<IsConst, const Mapped, Mapped>;

    public:
        using iterator_category = std::input_iterator_tag;
        using value_type = std::pair<const Key&, MappedHere&>;
        using difference_type = ptrdiff_t;
        using pointer = void;
        using reference = value_type;

        Walker(Entries& entries, size_t at) : entries(&entries), at(at) { SkipRemoved(); }
        value_type operator*() const { return {(*entries)[at]->first, (*entries)[at]->second}; }
        Walker& operator++() {
            ++at;
            SkipRemoved();
            return *this;
        }
        bool operator==(const Walker& other) const { return at == other.at; }

    private:
        void SkipRemoved() {
            while (at < entries->size() && !(*entries)[at]) ++at;
        }
        Entries* entries;
        size_t at;
    };

public:
    using key_type = Key;
    using mapped_type = Mapped;
    /// The type of a key to look up: std::string_view for strings, so that no std::string has to be created.
    using Lookup = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, const Key&>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<std::pair<Key, Mapped>> values) {
        for (auto& [key, mapped] : values) Add(key, mapped);
    }

    OrderedMap(const OrderedMap&) = default;
    // Sets the source's count to 0 to match its emptied vectors; a defaulted move would leave the
    // old count.
    OrderedMap(OrderedMap&& other) noexcept
        : entries(std::move(other.entries)),
          buckets(std::move(other.buckets)),
          living(std::exchange(other.living, 0)) {}
    OrderedMap& operator=(OrderedMap other) noexcept {
        entries.swap(other.entries);
        buckets.swap(other.buckets);
        std::swap(living, other.living);
        return *this;
    }

    size_t size() const { return living; }
    bool empty() const { return living == 0; }
    auto begin() { return Walker<false>(entries, 0); }
    auto end() { return Walker<false>(entries, entries.size()); }
    auto begin() const { return Walker<true>(entries, 0); }
    auto end() const { return Walker<true>(entries, entries.size()); }

    Mapped* Find(Lookup key) {
        auto at = PositionOf(key);
        return at == None ? nullptr : &entries[at]->second;
    }
    const Mapped* Find(Lookup key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    bool Contains(Lookup key) const { return PositionOf(key) != None; }

    /// Throws ArgumentError if the key exists already.
    Mapped& Add(Key key, Mapped mapped) {
        if (auto added = TryAdd(std::move(key), std::move(mapped))) return *added;
        throw ArgumentError("An item with the same key has already been added.");
    }
    /// Returns null and changes nothing if the key exists already.
    Mapped* TryAdd(Key key, Mapped mapped) {
        if (PositionOf(key) != None) return nullptr;
        return &Append(std::move(key), std::move(mapped));
    }
    /// Adds an entry without searching for the key, which must not exist yet.
    Mapped& AddNew(Lookup key, Mapped mapped) { return Append(key, std::move(mapped)); }
    // Builds the index ahead, even while the map is small: Reserve(20) makes 64 buckets, enough
    // for 32 entries without a rebuild.
    void Reserve(size_t count) {
        entries.reserve(count);
        if (count > MostWithoutIndex && count * 2 > buckets.size()) BuildIndex(count);
    }
    Mapped& operator[](const Key& key) {
        auto at = PositionOf(key);
        return at == None ? Append(key, Mapped()) : entries[at]->second;
    }

    bool Remove(Lookup key) {
        auto at = PositionOf(key);
        if (at == None) return false;
        if (--living == 0) {
            clear();
            return true;
        }
        // The bucket still points to this empty slot. Freeing it would cut the probe path to keys
        // stored behind it.
        entries[at].reset();
        // A vector of 10 slots is compacted when 4 entries remain. The removals before that make
        // up for the cost.
        if (living < entries.size() / 2) Compact();
        return true;
    }

    void clear() {
        entries.clear();
        buckets.clear();
        living = 0;
    }

    // Order doesn't matter: with equal sizes and unique keys, finding each entry of `a` in `b` is
    // enough.
    friend bool operator==(const OrderedMap& a, const OrderedMap& b) {
        if (a.size() != b.size()) return false;
        for (auto [key, mapped] : a) {
            auto other = b.Find(key);
            if (!other || !(*other == mapped)) return false;
        }
        return true;
    }

private:
    // Marks both a failed search and a free bucket, so it can't serve as a position.
    static constexpr uint32_t None = ~0u;
    static constexpr size_t MostWithoutIndex = 8;

    // Multiplying carries differences in the hash to higher bits. Callers drop the lowest 20 bits,
    // because a product's low bits depend only on the low bits of its factors.
    static size_t HashOf(Lookup key) {
        return std::hash<std::remove_cvref_t<Lookup>>()(key) * 0x9E3779B97F4A7C15u;
    }

    uint32_t PositionOf(Lookup key) const {
        if (buckets.empty()) {
            for (uint32_t at = 0; at < entries.size(); ++at) {
                if (entries[at] && entries[at]->first == key) return at;
            }
            return None;
        }
        auto mask = buckets.size() - 1;
        // Ends at a free bucket, which exists because at most half are used. Buckets of removed
        // entries count as used and are passed over.
        for (auto bucket = (HashOf(key) >> 20) & mask; buckets[bucket] != None;
             bucket = (bucket + 1) & mask) {
            auto at = buckets[bucket];
            if (entries[at] && entries[at]->first == key) return at;
        }
        return None;
    }

    template <class GivenKey>
    Mapped& Append(GivenKey&& key, Mapped&& mapped) {
        entries.emplace_back(std::in_place, std::forward<GivenKey>(key), std::move(mapped));
        ++living;
        // Without Reserve(), the ninth entry builds the first index: BuildIndex(18) needs at least
        // 36 buckets and takes 64. The 33rd entry replaces it, as 33 * 2 exceeds 64.
        if (entries.size() * 2 <= buckets.size()) {
            Index(static_cast<uint32_t>(entries.size() - 1));
        } else if (entries.size() > MostWithoutIndex) {
            BuildIndex(entries.size() * 2);
        }
        return entries.back()->second;
    }

    void Index(uint32_t at) {
        auto mask = buckets.size() - 1;
        auto bucket = (HashOf(entries[at]->first) >> 20) & mask;
        while (buckets[bucket] != None) bucket = (bucket + 1) & mask;
        buckets[bucket] = at;
    }

    // `count` must be at least entries.size(), or free buckets could run out and probing wouldn't
    // end. The size is a power of two so that `& mask` wraps around.
    void BuildIndex(size_t count) {
        size_t size = 32;
        while (size < count * 2) size *= 2;
        buckets.assign(size, None);
        for (uint32_t at = 0; at < entries.size(); ++at) {
            if (entries[at]) Index(at);
        }
    }

    void Compact() {
        std::erase_if(entries, [](const Entry& entry) { return !entry; });
        // The old buckets hold positions from before the shift. With eight or fewer entries left,
        // the map returns to scanning.
        buckets.clear();
        if (entries.size() > MostWithoutIndex) BuildIndex(entries.size() * 2);
    }

    std::vector<Entry> entries;
    std::vector<uint32_t> buckets;  ///< hash index into `entries`, at most half full; empty for small maps
    size_t living = 0;              ///< number of entries, not counting removed ones
};

}  // namespace platform
