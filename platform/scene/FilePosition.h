#pragma once

#include <string>
#include <string_view>

#include "platform/core/Errors.h"

namespace platform {

/// The current position while a file is read, for error messages: "/Menu/Play, Game.Door, handles[2], width".
class FilePosition {
public:
    explicit FilePosition(std::string file) : file(std::move(file)) {}

    /// Adds `name` to the position, after the separator `before`, until the Step is destroyed. Throws a
    /// FormatError if the file is nested too deeply.
    class Step {
    public:
        Step(FilePosition& position, std::string_view before, std::string_view name)
            : position(position), length(position.text.size()) {
            if (++position.depth > MostDepth) {
                --position.depth;
                position.Refuse("It is nested too deeply.");
            }
            position.text.append(before).append(name);
        }
        ~Step() {
            position.text.resize(length);
            --position.depth;
        }
        Step(const Step&) = delete;
        Step& operator=(const Step&) = delete;

    private:
        FilePosition& position;
        size_t length;
    };

    const std::string& Text() const { return text; }
    void GoTo(std::string value) { text = std::move(value); }

    /// Throws a FormatError with the file, the current position and the reason.
    [[noreturn]] void Refuse(std::string_view reason) const {
        throw FormatError(file + " is refused. " + (text.empty() ? "" : "At " + text + ": ") +
                          std::string(reason));
    }

private:
    static constexpr int MostDepth = 200;  // limits the recursion of the readers

    std::string file;
    std::string text;
    int depth = 0;
};

}  // namespace platform
