#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

/// Links that couldn't be delivered and wait for a connection: a few, each once.
class CachedRequests {
public:
    static constexpr size_t Size = 15;

    void AddRequest(const std::string& url) {
        auto isHeld = std::find(requests.begin(), requests.end(), url) != requests.end();
        if (!isHeld && requests.size() < Size) requests.push_back(url);
    }
    /// The oldest, which it forgets, or none.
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
