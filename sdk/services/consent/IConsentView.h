#pragma once

#include "sdk/services/IConsentService.h"

namespace Veltrane::Privacy {

/// A screen that asks for consent. ConsentService creates a new object, of a class that is named in the
/// configuration, each time it asks.
class IConsentView {
public:
    virtual ~IConsentView() = default;
    virtual ConsentType SupportedConsentTypes() const = 0;
    virtual Task<ConsentViewResult> Show() = 0;
    /// Opens the screen where the user can see and change earlier decisions.
    virtual Task<ConsentViewResult> ShowLegalConsentManagement() = 0;
};

}  // namespace Veltrane::Privacy
