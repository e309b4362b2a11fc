#include "platform/storage/StorageBatch.h"

#include <bit>
#include <cstring>
#include <limits>
#include <span>
#include <stdexcept>
#include <utility>

#include "platform/core/Checksum.h"

namespace platform {
namespace {

static_assert(std::endian::native == std::endian::little, "Stored numbers are little-endian.");

constexpr std::string_view Mark = "VKVB";

struct Header {
    char mark[4];
    uint32_t size;  ///< bytes of the records, which follow the header
    uint64_t number;
    uint32_t recordsSum;
    uint32_t headerSum;  ///< checksum of the fields above
};
static_assert(sizeof(Header) == 24);

uint32_t SumOf(std::string_view bytes) { return Checksum(std::as_bytes(std::span(bytes))); }
uint32_t SumOf(const Header& header) {
    return SumOf({reinterpret_cast<const char*>(&header), offsetof(Header, headerSum)});
}

/// The version of the format. Increase it with every change that older programs would misread. Files without
/// a version have version 1.
constexpr char Version = 1;

enum Kind : char { Cleared = 'C', Deleted = 'D', Int = 'I', Float = 'F', Text = 'T' };

/// Reads the records of a batch. Throws std::out_of_range when reading beyond their end.
class Records {
public:
    explicit Records(std::string_view bytes) : rest(bytes) {}
    bool IsAtEnd() const { return rest.empty(); }

    std::string_view Bytes(size_t size) {
        if (size > rest.size()) throw std::out_of_range("A record is cut off.");
        auto bytes = rest.substr(0, size);
        rest.remove_prefix(size);
        return bytes;
    }
    template <class T>
    T Number() {
        T number;
        std::memcpy(&number, Bytes(sizeof number).data(), sizeof number);
        return number;
    }
    std::string Text() { return std::string(Bytes(Number<uint32_t>())); }

private:
    std::string_view rest;
};

void Apply(std::string_view bytes, StorageEntries& entries) {
    for (Records records(bytes); !records.IsAtEnd();) {
        auto kind = records.Number<char>();
        auto key = records.Text();
        if (kind == Cleared) {
            if (!key.empty() && key[0] > Version) throw NewerStorage();
            entries.clear();
        } else if (kind == Deleted) {
            entries.erase(key);
        } else if (kind == Int) {
            entries.insert_or_assign(std::move(key), records.Number<int32_t>());
        } else if (kind == Float) {
            entries.insert_or_assign(std::move(key), records.Number<float>());
        } else if (kind == Text) {
            entries.insert_or_assign(std::move(key), records.Text());
        } else {
            throw NewerStorage();
        }
    }
}

}  // namespace

void StorageBatch::Add(char kind, std::string_view text) {
    if (bytes.empty()) bytes.resize(sizeof(Header));
    if (kind) bytes += kind;
    auto size = static_cast<uint32_t>(text.size());
    bytes.append(reinterpret_cast<const char*>(&size), sizeof size).append(text);
}

void StorageBatch::Clear(std::string_view mark) { Add(Cleared, Version + std::string(mark)); }
void StorageBatch::Delete(const std::string& key) { Add(Deleted, key); }

void StorageBatch::Put(const std::string& key, const StorageValue& value) {
    if (auto text = std::get_if<std::string>(&value)) {
        Add(Text, key);
        Add(0, *text);
    } else {
        Add(std::holds_alternative<int32_t>(value) ? Int : Float, key);
        auto number = std::holds_alternative<int32_t>(value) ? std::get<int32_t>(value)
                                                             : std::bit_cast<int32_t>(std::get<float>(value));
        bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
    }
}

std::string StorageBatch::Finish(uint64_t number) {
    if (bytes.size() > std::numeric_limits<uint32_t>::max()) throw std::length_error("It is too large.");
    auto records = std::string_view(bytes).substr(sizeof(Header));
    Header header{{}, static_cast<uint32_t>(records.size()), number, SumOf(records), 0};
    Mark.copy(header.mark, Mark.size());
    header.headerSum = SumOf(header);
    std::memcpy(bytes.data(), &header, sizeof header);
    return std::exchange(bytes, {});
}

bool StorageBatches::Collect(std::span<const std::byte> bytes) {
    std::string_view rest(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    bool isClean = true;
    while (!rest.empty()) {
        Header header;
        if (rest.size() >= sizeof header && rest.starts_with(Mark)) {
            std::memcpy(&header, rest.data(), sizeof header);
            auto isHeader = SumOf(header) == header.headerSum;
            if (isHeader && header.size <= rest.size() - sizeof header) {
                auto records = rest.substr(sizeof header, header.size);
                auto isSound = SumOf(records) == header.recordsSum;
                auto& known = found[header.number];
                if (isSound && !known.data()) known = records;
                isClean &= isSound;
                rest.remove_prefix(sizeof header + header.size);
                continue;
            }
        }
        // The batch is damaged, or its writer was killed. Search for the next one.
        isClean = false;
        rest.remove_prefix(std::min(rest.find(Mark, 1), rest.size()));
    }
    return isClean;
}

StorageBatches::Found::const_iterator StorageBatches::Beginning() const {
    for (auto batch = found.end(); batch != found.begin();) {
        if ((--batch)->second.starts_with(Cleared)) return batch;
    }
    return found.end();
}

std::optional<std::string_view> StorageBatches::LastMark() const {
    auto beginning = Beginning();
    if (beginning == found.end()) return std::nullopt;
    Records records(beginning->second);
    records.Number<char>();
    auto text = records.Bytes(records.Number<uint32_t>());
    return text.substr(std::min<size_t>(text.size(), 1));
}

StorageContent StorageBatches::Read() const {
    auto first = Beginning();
    StorageContent content;
    content.isWhole = first != found.end();
    if (!content.isWhole) first = found.begin();
    for (auto batch = first; batch != found.end(); ++batch) {
        auto isNext = batch == first || batch->first == std::prev(batch)->first + 1;
        content.isWhole &= isNext && batch->second.data();
        try {
            Apply(batch->second, content.entries);
        } catch (const std::out_of_range&) {
            content.isWhole = false;
        }
    }
    return content;
}

}  // namespace platform
