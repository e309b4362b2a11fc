#pragma once

#include <string>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/Signal.h"
#include "platform/core/Task.h"
#include "platform/core/TypeOf.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::Privacy {

/// A set of kinds of consent.
enum class ConsentType : int32_t {
    None = 0,
    Legal = 1,                  ///< for each vendor's service, asked on the consent vendor's screen
    AdvertisingIdentifier = 2,  ///< follows a setting of the device
    All = 3,
};
constexpr ConsentType operator&(ConsentType a, ConsentType b) { return ConsentType(int32_t(a) & int32_t(b)); }
constexpr ConsentType operator|(ConsentType a, ConsentType b) { return ConsentType(int32_t(a) | int32_t(b)); }
constexpr ConsentType operator~(ConsentType a) { return ConsentType(~int32_t(a)); }
/// Whether the set holds any of the types.
constexpr bool Contains(ConsentType set, ConsentType types) { return (set & types) != ConsentType::None; }
void DescribeType(TypeBuilder<ConsentType>& type);
std::string ToText(ConsentType types);

enum class ConsentStatus : int32_t { Unknown = 0, Granted = 1, Denied = 2, Unavailable = 3 };
void DescribeType(TypeBuilder<ConsentStatus>& type);
std::string ToText(ConsentStatus status);

/// What the user has decided for one service of a vendor, or for the device's identifier.
struct Consent {
    ConsentType Type = ConsentType::None;  ///< a single one
    std::string ServiceIdentifier;         ///< the consent vendor's; none for the device's identifier
    ConsentStatus Status = ConsentStatus::Unknown;

    friend bool operator==(const Consent&, const Consent&) = default;
};

/// How asking ended. What was answered counts, whatever else went wrong.
struct ConsentViewResult {
    std::vector<Consent> Consents;
    std::string Error;                                   ///< empty when nothing failed
    OrderedMap<ConsentType, std::string> ConsentErrors;  ///< by the types of the screens that failed
};

/// What the user has agreed to. Who starts a vendor's kit or sends an identifier asks here before. Main
/// thread only, but for GetConsents() and GetConsentStatus().
class IConsentService : public virtual ICoreService {
public:
    Signal<ConsentType> ConsentChanged;  ///< once for each type of an answer
    Signal<ConsentType, const std::string&, ConsentStatus> ConsentStatusChanged;  ///< with the service's id
    Signal<const std::string&> AskForConsentFailed;

    /// Of one type. For the device's identifier there is always exactly one.
    virtual std::vector<Consent> GetConsents(ConsentType consentType) const = 0;
    virtual ConsentStatus GetConsentStatus(const std::string& serviceId) const = 0;
    virtual bool DidAskForConsent(ConsentType consentType) const = 0;  ///< for all of the types
    virtual Task<ConsentViewResult> AskForConsentAsync(ConsentType consentType) = 0;
    /// Where the user changes what was decided before.
    virtual Task<ConsentViewResult> OpenConsentManagementAsync() = 0;

    static void Describe(TypeBuilder<IConsentService>& type);
};

/// Who may only collect data with the user's consent, and tells others whether it has it.
class IConsentConsumer {
public:
    virtual ~IConsentConsumer() = default;
    virtual bool HasConsent() const = 0;
    virtual Signal<bool>& HasConsentChanged() = 0;
};

}  // namespace Veltrane::Privacy
