#pragma once

#include <string>

#include "platform/core/OrderedMap.h"
#include "sdk/util/WebRequestPayload.h"

namespace Veltrane::Web {

/// For a part of an address: everything is escaped but what RFC 3986 calls unreserved.
std::string EscapeDataString(std::string_view text);

/// Parameters that travel in the address.
class UrlEncodedPayload : public IWebRequestPayload {
public:
    /// "?a=1&b=x%20y". Only values are escaped: a key stands as it is.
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
