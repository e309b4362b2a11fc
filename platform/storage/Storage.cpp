#include "platform/storage/Storage.h"

#include <bit>
#include <optional>

#include "platform/core/EngineLog.h"
#include "platform/storage/StorageFile.h"

namespace platform {
namespace {

bool IsSame(int32_t a, int32_t b) { return a == b; }
bool IsSame(float a, float b) { return std::bit_cast<uint32_t>(a) == std::bit_cast<uint32_t>(b); }
bool IsSame(std::string_view a, std::string_view b) { return a == b; }

}  // namespace

struct Storage::Parts {
    std::optional<StorageFile> file;  ///< empty if everything stays in memory
    StorageEntries entries;
    StorageChanges changes;    ///< since the last save
    bool isRead = true;        ///< false if there is a file that couldn't be read
    int batches = 0;           ///< number of open batches
    bool isSaveAsked = false;  ///< Save() was called while a batch was open

    void Load() {
        auto content = file->Read();
        if (!content.isWhole) EngineLog::Error("The storage is damaged. What is sound in it is used.");
        entries = std::move(content.entries);
    }

    /// Merges what another process wrote. Keys with unsaved changes here keep their local value.
    void TakeIn(StorageContent content) {
        if (!content.isWhole || content.entries.empty()) return;  // damaged or empty: keep the entries here
        if (changes.isCleared) content.entries.clear();
        for (auto& key : changes.keys) {
            content.entries.erase(key);
            if (auto changed = entries.extract(key)) content.entries.insert(std::move(changed));
        }
        entries = std::move(content.entries);
    }

    void Write() {
        auto lock = file->Lock();
        if (!isRead) {
            // The file couldn't be read at the start, so `entries` lacks the stored ones and must not replace
            // them. If the file has no entries, nothing can be lost.
            if (!file->Read().entries.empty()) throw std::runtime_error("It could not be read at the start.");
            isRead = true;
        }
        if (file->WasChanged()) TakeIn(file->Read());
        file->Write(changes, entries);
    }
};

Storage::Storage(std::filesystem::path file) : parts(std::make_unique<Parts>()) {
    if (file.empty()) return;
    parts->file.emplace(std::move(file));
    try {
        parts->Load();
    } catch (const std::exception&) {
        parts->isRead = false;
        EngineLog::CaughtError("The storage can't be read. It stays as it is, and nothing new is kept: ");
        return;
    }
    if (parts->file->NeedsRenewal()) Write();
}

Storage::~Storage() { Save(); }

Storage::Batch::Batch(Storage& storage) : storage(storage) { ++storage.parts->batches; }

Storage::Batch::~Batch() {
    auto& parts = *storage.parts;
    if (--parts.batches == 0 && std::exchange(parts.isSaveAsked, false)) storage.Save();
}

bool Storage::CouldBeRead() const { return parts->isRead; }

bool Storage::Save() {
    auto& changes = parts->changes;
    if (parts->batches > 0) return parts->isSaveAsked = true;
    return (!changes.isCleared && changes.keys.empty()) || Write();
}

bool Storage::Write() {
    try {
        if (parts->file) parts->Write();
        parts->changes = {};
        return true;
    } catch (const std::exception&) {
        EngineLog::CaughtError("The storage can't be written: ");
        return false;
    }
}

template <class T>
const T* Storage::Find(std::string_view key) const {
    auto entry = parts->entries.find(key);
    return entry == parts->entries.end() ? nullptr : std::get_if<T>(&entry->second);
}

template <class T>
void Storage::Set(std::string_view key, T value) {
    if (auto current = Find<std::decay_t<T>>(key); current && IsSame(*current, value)) return;
    parts->entries.insert_or_assign(std::string(key), std::move(value));
    parts->changes.keys.emplace(key);
}

int32_t Storage::GetInt(std::string_view key, int32_t fallback) const {
    auto value = Find<int32_t>(key);
    return value ? *value : fallback;
}

float Storage::GetFloat(std::string_view key, float fallback) const {
    auto value = Find<float>(key);
    return value ? *value : fallback;
}

std::string Storage::GetString(std::string_view key, std::string_view fallback) const {
    auto value = Find<std::string>(key);
    return value ? *value : std::string(fallback);
}

void Storage::SetInt(std::string_view key, int32_t value) { Set(key, value); }
void Storage::SetFloat(std::string_view key, float value) { Set(key, value); }
void Storage::SetString(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

bool Storage::Has(std::string_view key) const { return parts->entries.contains(key); }

void Storage::Delete(std::string_view key) {
    auto entry = parts->entries.find(key);
    if (entry == parts->entries.end()) return;
    parts->entries.erase(entry);
    parts->changes.keys.emplace(key);
}

void Storage::DeleteAll() {
    parts->entries.clear();
    parts->changes.keys.clear();
    parts->changes.isCleared = true;
}

}  // namespace platform
