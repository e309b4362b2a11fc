#pragma once

#include <string>
#include <string_view>

#include "platform/core/Errors.h"

namespace platform {

/// Where in a file the reading is: "/Menu/Play, Game.Door, handles[2].width". Refuses the file from there.
class FilePlace {
public:
    explicit FilePlace(std::string file) : file(std::move(file)) {}

    /// One step further in, for as long as it lives.
    class Step {
    public:
        Step(FilePlace& place, std::string_view before, std::string_view name)
            : place(place), length(place.text.size()) {
            if (++place.depth > MostDepth) {
                --place.depth;
                place.Refuse("It is nested too deeply.");
            }
            place.text.append(before).append(name);
        }
        ~Step() {
            place.text.resize(length);
            --place.depth;
        }
        Step(const Step&) = delete;
        Step& operator=(const Step&) = delete;

    private:
        FilePlace& place;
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
