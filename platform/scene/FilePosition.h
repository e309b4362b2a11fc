#pragma once

#include <string>
#include <string_view>

#include "platform/core/Errors.h"

namespace platform {

/// Where in a file the reading is: "/Menu/Play, Game.Door, handles[2].width". Refuses the file from there.
class FilePosition {
public:
    explicit FilePosition(std::string file) : file(std::move(file)) {}

    /// One step further in, for as long as it lives.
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

    [[noreturn]] void Refuse(std::string_view reason) const {
        throw FormatError(file + " is refused. " + (text.empty() ? "" : "At " + text + ": ") +
                          std::string(reason));
    }

private:
    static constexpr int MostDepth = 200;  // the reading recurses

    std::string file;
    std::string text;
    int depth = 0;
};

}  // namespace platform
