#pragma once

#include <optional>
#include <string>

#include "platform/files/Files.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// The data that a web request sends, in its body or in its URL.
class IWebRequestPayload {
public:
    virtual ~IWebRequestPayload() = default;
    virtual std::string Payload() const = 0;
    virtual std::string ContentType() const = 0;
    virtual std::string DefaultMethod() const = 0;
    virtual bool AttachToUri() const = 0;                 ///< whether Payload() is appended to the URL
    virtual std::optional<Bytes> BinaryData() const = 0;  ///< the body, if any
};

}  // namespace Veltrane
