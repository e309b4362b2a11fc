#pragma once

#include <cstddef>
#include <filesystem>
#include <span>

#include "platform/storage/StorageEntries.h"

namespace platform {

/// True for the content of a SQLite file. Earlier versions stored the entries in one. It is still read, and
/// replaced by a file of the current format at the next write.
bool IsSqlite(std::span<const std::byte> file);
/// Throws a std::runtime_error if the file can't be read now, for example because another process locks it.
/// If it is damaged, returns what could be read.
StorageContent ReadSqliteStorage(const std::filesystem::path& path);
/// Deletes SQLite's log files beside the file. Call this after the file itself was replaced.
void RemoveSqliteLog(const std::filesystem::path& path);

}  // namespace platform
