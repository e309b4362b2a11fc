#pragma once

#include <optional>
#include <string>

#include "platform/files/Files.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// What a web request carries, as its body or in its address.
class IWebRequestPayload {
public:
    virtual ~IWebRequestPayload() = default;
    virtual std::string Payload() const = 0;
    virtual std::string ContentType() const = 0;
    virtual std::string DefaultMethod() const = 0;
    virtual bool AttachToUri() const = 0;                 ///< the text is appended to the address
    virtual std::optional<Bytes> BinaryData() const = 0;  ///< the body, or none
};

}  // namespace Veltrane
