#pragma once

#include <string>

#include "platform/core/TypeOf.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/Lasting.h"

namespace Veltrane::Advertisements {

/// Gives the user's id to a vendor's library that watches the quality of advertisements.
class IUserJourneyService : public virtual ICoreService {
public:
    static void Describe(TypeBuilder<IUserJourneyService>& type);
    virtual std::string UserId() const = 0;
    virtual void ChangeUserId(const std::string& userId) = 0;
};

namespace Mediation {

/// Stores the user's id for the quality library, which belongs to the mediation library. The default is the
/// device's id from the attribution service.
class MediationUserJourneyService : public CoreService, public IUserJourneyService {
public:
    std::string UserId() const override { return journey->userId; }
    void ChangeUserId(const std::string& value) override { journey->userId = value; }
    virtual void StartUserJourney(const std::string& appKey) = 0;

protected:
    void Initialize() override {}
    void Deinitialize() override {}

    struct Journey {
        std::string userId;
        bool mediationStarted = false;
    };
    static inline Lasting<Journey> journey;  ///< survives restarts of the SDK, as the library does
};

/// Calls the quality library's Java classes.
class AndroidMediationUserJourneyService : public MediationUserJourneyService {
public:
    static constexpr const char* CompanionClass = "com.medley.quality.MedleyAdQuality";
    static constexpr const char* ConfigurationClass = "com.medley.quality.MedleyAdQualityConfig$Builder";
    static void Describe(TypeBuilder<AndroidMediationUserJourneyService>& type);
    void StartUserJourney(const std::string& appKey) override;
    void ChangeUserId(const std::string& value) override;
};

}  // namespace Mediation
}  // namespace Veltrane::Advertisements
