#pragma once

#include <memory>
#include <unordered_map>

namespace platform {

/// What the graphics card or the sound device keeps of data that the program shares: made at first use, let
/// go of some frames after nobody holds the data any more.
template <class Data, class Copy>
class DeviceCopies {
public:
    /// A new copy is made by default and is the caller's to fill.
    Copy& Of(const std::shared_ptr<Data>& data) {
        auto& entry = entries[data.get()];
        if (entry.data.expired()) entry = {data, Copy()};  // new, or another one at the same address
        return entry.copy;
    }

    /// Once per frame. Looks around only now and then.
    void LetGo() {
        constexpr int FramesBetween = 60;
        if (++frames % FramesBetween != 0) return;
        std::erase_if(entries, [](auto& entry) { return entry.second.data.expired(); });
    }

private:
    struct Entry {
        std::weak_ptr<Data> data;
        Copy copy;
    };
    std::unordered_map<const Data*, Entry> entries;
    unsigned frames = 0;
};

}  // namespace platform
