#pragma once

#include "sdk/services/IConsentService.h"

namespace Veltrane::Privacy {

/// A screen that asks for consent. The configuration names the classes; there is a new object for each
/// question.
class IConsentView {
public:
    virtual ~IConsentView() = default;
    virtual ConsentType SupportedConsentTypes() const = 0;
    virtual Task<ConsentViewResult> Show() = 0;
    /// Where earlier decisions are seen and changed.
    virtual Task<ConsentViewResult> ShowLegalConsentManagement() = 0;
};

}  // namespace Veltrane::Privacy
