#pragma once

#include <memory>
#include <unordered_map>

namespace platform {

/// Manages copies of data on the graphics card or the sound device, for example the texture of a picture. A
/// copy is created when it is first needed, and deleted some frames after the data itself.
template <class Data, class Copy>
class DeviceCopies {
public:
    /// Returns the copy of `data`. If there is none yet, returns a default-constructed one, which the caller
    /// has to fill.
    Copy& Of(const std::shared_ptr<Data>& data) {
        auto& entry = entries[data.get()];
        if (entry.data.expired()) entry = {data, Copy()};  // new data, perhaps at the address of deleted data
        return entry.copy;
    }

    /// Deletes the copies of deleted data. Call it once per frame; it only does the work every 60 frames.
    void DeleteExpired() {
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
