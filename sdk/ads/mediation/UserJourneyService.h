#pragma once

#include <string>

#include "platform/core/TypeOf.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/Lasting.h"

namespace Veltrane::Advertisements {

/// Watches the quality of the advertisements that one user sees.
class IUserJourneyService : public virtual ICoreService {
public:
    static void Describe(TypeBuilder<IUserJourneyService>& type);
    virtual std::string UserId() const = 0;
    virtual void ChangeUserId(const std::string& userId) = 0;
};

namespace Mediation {

/// Keeps the user's id for the mediation kit's companion, by default that of the device.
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
    static inline Lasting<Journey> journey;  ///< the companion starts once
};

/// The companion's Java classes.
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
