#include "platform/storage/Storage.h"

#include <bit>

#include "platform/core/EngineLog.h"
#include "platform/storage/StorageFile.h"

namespace platform {
namespace {

bool IsSame(int32_t a, int32_t b) { return a == b; }
bool IsSame(float a, float b) { return std::bit_cast<uint32_t>(a) == std::bit_cast<uint32_t>(b); }
bool IsSame(std::string_view a, std::string_view b) { return a == b; }

/// Keeps it, under a name that was free, for whoever wants to look into it.
void SetAside(const std::filesystem::path& path, const std::string& reason) {
    auto aside = path;
    aside += ".damaged";
    for (int number = 2; std::filesystem::exists(aside); ++number) {
        aside = path;
        aside += ".damaged-" + std::to_string(number);
    }
    EngineLog::Error("The storage file " + path.string() + " can't be used: " + reason + ". It is kept as " +
                     aside.string() + ".");
    std::error_code ignored;
    std::filesystem::rename(path, aside, ignored);
    std::filesystem::rename(path.string() + "-wal", aside.string() + "-wal", ignored);
    std::filesystem::remove(path.string() + "-shm", ignored);
}

}  // namespace

struct Storage::Parts {
    std::filesystem::path path;
    std::unique_ptr<StorageFile> file;  ///< none while it can't be opened
    StorageEntries entries;
    StorageChanges changes;  ///< since the last save

    /// Takes over what the file holds, unless it was changed here meanwhile.
    void Open() {
        std::error_code ignored;
        if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path(), ignored);
        auto opened = std::make_unique<StorageFile>(path);
        auto stored = opened->Read();
        file = std::move(opened);
        if (changes.isCleared) return;
        for (auto& key : changes.keys) stored.erase(key);
        entries.merge(stored);
    }

    void Write() {
        if (!file) Open();
        file->Write(changes, entries);
    }

    /// Runs the step, and again on a new file that gets everything, when the old one is unusable.
    bool Try(void (Parts::*step)()) {
        try {
            try {
                (this->*step)();
            } catch (const StorageFileError& error) {
                if (!error.isUnusable) throw;
                file.reset();
                SetAside(path, error.what());
                for (auto& [key, value] : entries) changes.keys.insert(key);
                (this->*step)();
            }
            return true;
        } catch (const std::exception& error) {
            EngineLog::Error("The storage file " + path.string() + " can't be reached: " + error.what());
            return false;
        }
    }
};

Storage::Storage(std::filesystem::path file) : parts(std::make_unique<Parts>()) {
    parts->path = std::move(file);
    if (!parts->path.empty()) parts->Try(&Parts::Open);
}

Storage::~Storage() { Save(); }

bool Storage::Save() {
    auto& changes = parts->changes;
    if (!changes.isCleared && changes.keys.empty()) return true;
    if (!parts->path.empty() && !parts->Try(&Parts::Write)) return false;
    changes = {};
    return true;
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
    auto isKnown = entry != parts->entries.end();
    if (isKnown) parts->entries.erase(entry);
    // A file that can't be opened yet may hold it.
    if (isKnown || !parts->file) parts->changes.keys.emplace(key);
}

void Storage::DeleteAll() {
    parts->entries.clear();
    parts->changes.keys.clear();
    parts->changes.isCleared = true;
}

}  // namespace platform
