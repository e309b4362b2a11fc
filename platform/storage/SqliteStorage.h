#pragma once

#include <cstddef>
#include <filesystem>
#include <span>

#include "platform/storage/StorageEntries.h"

namespace platform {

/// Stores were SQLite files once. They are read like any other and become today's form with the next writing.
bool IsSqlite(std::span<const std::byte> file);
/// Throws a std::runtime_error while it can't be read.
StorageContent ReadSqliteStorage(const std::filesystem::path& path);
void RemoveSqliteLog(const std::filesystem::path& path);  ///< once the file itself is replaced

}  // namespace platform
