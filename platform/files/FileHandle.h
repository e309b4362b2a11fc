#pragma once

#include <cstddef>
#include <filesystem>
#include <span>
#include <utility>

namespace platform {

/// An open file of the system's; closed at its end.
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
    /// All of it, or throws a FileError that blames the named file.
    void Write(std::span<const std::byte> bytes, const std::filesystem::path& name) const;

private:
    int number;
};

}  // namespace platform
