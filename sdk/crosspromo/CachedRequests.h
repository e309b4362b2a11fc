#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

/// Tracking links that couldn't be sent and wait for a connection. Keeps at most `Size` links, without
/// duplicates, and drops further ones.
class CachedRequests {
public:
    static constexpr size_t Size = 15;

    void AddRequest(const std::string& url) {
        auto isHeld = std::find(requests.begin(), requests.end(), url) != requests.end();
        if (!isHeld && requests.size() < Size) requests.push_back(url);
    }
    /// Removes the oldest link and returns it, or std::nullopt if there is none.
    std::optional<std::string> ConsumeRequest() {
        if (requests.empty()) return std::nullopt;
        auto url = std::move(requests.front());
        requests.erase(requests.begin());
        return url;
    }

private:
    std::vector<std::string> requests;
};

}  // namespace Veltrane::CrossPromo
