#pragma once

#include <string>

#include "platform/core/OrderedMap.h"
#include "sdk/util/WebRequestPayload.h"

namespace Veltrane::Web {

/// Percent-encodes a text for use in a URL. Keeps only ASCII letters, digits and "-._~".
std::string EscapeDataString(std::string_view text);

/// Request parameters that are sent as the query of the URL.
class UrlEncodedPayload : public IWebRequestPayload {
public:
    /// Creates a query such as "?a=1&b=x%20y". Encodes the values, but not the keys.
    static UrlEncodedPayload CreateFromDictionary(const OrderedMap<std::string, std::string>& parameters);

    std::string Payload() const override { return payload; }
    void SetPayload(std::string value) { payload = std::move(value); }
    std::string ContentType() const override { return "application/x-www-form-urlencoded"; }
    std::string DefaultMethod() const override { return "GET"; }
    bool AttachToUri() const override { return true; }
    std::optional<Bytes> BinaryData() const override { return std::nullopt; }

private:
    std::string payload;
};

}  // namespace Veltrane::Web
