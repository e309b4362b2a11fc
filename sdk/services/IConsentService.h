#pragma once

#include <string>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/Signal.h"
#include "platform/core/Task.h"
#include "platform/core/TypeOf.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::Privacy {

/// Types of consent. The values are bits and can be combined to a set.
enum class ConsentType : int32_t {
    None = 0,
    /// Consent to the services of vendors, for example analytics. The consent platform's screen asks for it.
    Legal = 1,
    AdvertisingIdentifier = 2,  ///< consent to the advertising identifier, a setting of the device
    All = 3,
};
constexpr ConsentType operator&(ConsentType a, ConsentType b) { return ConsentType(int32_t(a) & int32_t(b)); }
constexpr ConsentType operator|(ConsentType a, ConsentType b) { return ConsentType(int32_t(a) | int32_t(b)); }
constexpr ConsentType operator~(ConsentType a) { return ConsentType(~int32_t(a)); }
/// Whether the set contains at least one of the types.
constexpr bool Contains(ConsentType set, ConsentType types) { return (set & types) != ConsentType::None; }
void DescribeType(TypeBuilder<ConsentType>& type);
std::string ToText(ConsentType types);

enum class ConsentStatus : int32_t { Unknown = 0, Granted = 1, Denied = 2, Unavailable = 3 };
void DescribeType(TypeBuilder<ConsentStatus>& type);
std::string ToText(ConsentStatus status);

/// The user's decision for one service of a vendor, or for the device's advertising identifier.
struct Consent {
    ConsentType Type = ConsentType::None;  ///< a single type, not a set
    /// The service's id on the consent platform; empty if Type is AdvertisingIdentifier.
    std::string ServiceIdentifier;
    ConsentStatus Status = ConsentStatus::Unknown;

    friend bool operator==(const Consent&, const Consent&) = default;
};

/// The result of asking for consent. If several screens ask and one of them fails, `Consents` still contains
/// the answers from the others.
struct ConsentViewResult {
    std::vector<Consent> Consents;
    std::string Error;  ///< empty when nothing failed
    /// Errors of the failed screens. The key is the set of types that the screen asks for.
    OrderedMap<ConsentType, std::string> ConsentErrors;
};

/// Asks the user for consent and knows the decisions. Check them before you start a vendor's library or send
/// an identifier. Main thread only, except GetConsents() and GetConsentStatus().
class IConsentService : public virtual ICoreService {
public:
    /// Raised after the user has answered: once for each type of consent, even if he has decided about
    /// several services.
    Signal<ConsentType> ConsentChanged;
    /// Raised before ConsentChanged, for each single decision, with the type, the service's id and the
    /// status.
    Signal<ConsentType, const std::string&, ConsentStatus> ConsentStatusChanged;
    Signal<const std::string&> AskForConsentFailed;

    /// Returns the decisions about a single type of consent. For AdvertisingIdentifier, the result always has
    /// exactly one element.
    virtual std::vector<Consent> GetConsents(ConsentType consentType) const = 0;
    /// Unknown if the user hasn't decided about this service yet.
    virtual ConsentStatus GetConsentStatus(const std::string& serviceId) const = 0;
    /// Whether the user was asked for all of these types since the service started.
    virtual bool DidAskForConsent(ConsentType consentType) const = 0;
    virtual Task<ConsentViewResult> AskForConsentAsync(ConsentType consentType) = 0;
    /// Opens the screen where the user can change earlier decisions.
    virtual Task<ConsentViewResult> OpenConsentManagementAsync() = 0;

    static void Describe(TypeBuilder<IConsentService>& type);
};

/// Implemented by services that may only collect data with the user's consent.
class IConsentConsumer {
public:
    virtual ~IConsentConsumer() = default;
    virtual bool HasConsent() const = 0;
    virtual Signal<bool>& HasConsentChanged() = 0;
};

}  // namespace Veltrane::Privacy
