/*
 * Holds plain data for requesting an advertisement's signature, for the signature itself and for
 * reporting events. SignResponse also implements IAdSignature, so code that needs a signature can
 * read it without knowing the JSON record. The members are public and have defaults, and each
 * record names its JSON fields in a static Describe().
 */
#pragma once

#include "sdk/crosspromo/IWaterfallsSource.h"

// Records that the campaign server exchanges with games on iOS. On Android they are never sent.

namespace Veltrane::CrossPromo::WaterfallSource {

struct SignRequest {
    static void Describe(TypeBuilder<SignRequest>& type);
    std::string ToString() const;

    std::string promotedAppId, sourceAppId, adUnit;
    std::string apiVersion = "2.1";
    uint16_t fidelityType = 0;
};

struct SignResponse : IAdSignature {
    static void Describe(TypeBuilder<SignResponse>& type);
    std::string ToString() const;

    std::string promotedAppId, sourceAppId, nonce, signature;
    uint16_t campaignId = 0;
    int64_t timestamp = 0;
    std::string adNetworkSourceIdentifier;

    std::string Signature() const override { return signature; }
    std::string Nonce() const override { return nonce; }
    int64_t Timestamp() const override { return timestamp; }
    uint16_t CampaignId() const override { return campaignId; }
    std::string PromotedAppId() const override { return promotedAppId; }
    // The interface calls this app the promoting one, the record calls it the source. Both mean
    // the same ID.
    std::string PromotingAppId() const override { return sourceAppId; }
};

// Has no Describe(), so a derived record must list these members in its own.
struct PayloadBase {
    std::string idfa, idfv, appId;
};

struct EventPayload : PayloadBase {
    static void Describe(TypeBuilder<EventPayload>& type);
    std::string eventType, adUnitType, promotedAppName, promotedAppId, promotedAppType, clickTrackingUrl,
        assetUrl;
};

}  // namespace Veltrane::CrossPromo::WaterfallSource
