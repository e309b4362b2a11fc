#pragma once

#include <cstddef>
#include <filesystem>
#include <span>
#include <utility>

namespace platform {

/// Owns a file descriptor and closes it in the destructor.
class FileHandle {
public:
    explicit FileHandle(int number = -1) : number(number) {}
    FileHandle(FileHandle&& other) noexcept : number(std::exchange(other.number, -1)) {}
    FileHandle& operator=(FileHandle&& other) noexcept {
        std::swap(number, other.number);
        return *this;
    }
    ~FileHandle();

    bool IsOpen() const { return number >= 0; }
    int Number() const { return number; }
    /// Writes all of the bytes. On failure throws a FileError, which names the file `name`.
    void Write(std::span<const std::byte> bytes, const std::filesystem::path& name) const;

private:
    int number;
};

}  // namespace platform
