#pragma once

#include <cstddef>
#include <filesystem>
#include <span>

#include "platform/storage/StorageEntries.h"

namespace platform {

/// True for the content of a SQLite file. Earlier versions of the program stored the entries in such a file.
/// It can still be read, and the next write replaces it by a file of the current format.
bool IsSqlite(std::span<const std::byte> file);
/// Throws a std::runtime_error if the file can't be read now, for example because another process locks it.
/// If it is damaged, returns what could be read.
StorageContent ReadSqliteStorage(const std::filesystem::path& path);
/// Deletes SQLite's log files beside the file. Call this after the file itself was replaced.
void RemoveSqliteLog(const std::filesystem::path& path);

}  // namespace platform
