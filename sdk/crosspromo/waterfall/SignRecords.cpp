/*
 * Binds the members of the signing and event records to the names they have in JSON. The
 * Describe() functions hold these names, and both ToString() functions produce JSON of the whole
 * record. A member that is added to a record has to be added to its Describe() as well.
 */
#include "sdk/crosspromo/waterfall/SignRecords.h"

#include "sdk/json/Json.h"

namespace Veltrane::CrossPromo::WaterfallSource {

std::string SignRequest::ToString() const { return Serialization::Json::SerializeToString(*this); }
std::string SignResponse::ToString() const { return Serialization::Json::SerializeToString(*this); }

void SignRequest::Describe(TypeBuilder<SignRequest>& type) {
    type.Field<&SignRequest::promotedAppId>(Alias{"promoted_app_id"})
        .Field<&SignRequest::sourceAppId>(Alias{"source_app_id"})
        .Field<&SignRequest::adUnit>(Alias{"ad_unit"})
        .Field<&SignRequest::apiVersion>(Alias{"api_version"})
        .Field<&SignRequest::fidelityType>(Alias{"fidelity_type"});
}

void SignResponse::Describe(TypeBuilder<SignResponse>& type) {
    // The app IDs have other names here than in SignRequest: "promoted_app" instead of
    // "promoted_app_id", and "source_app" instead of "source_app_id". The two descriptions
    // therefore can't be shared.
    type.Field<&SignResponse::promotedAppId>(Alias{"promoted_app"})
        .Field<&SignResponse::sourceAppId>(Alias{"source_app"})
        .Field<&SignResponse::nonce>()
        .Field<&SignResponse::signature>()
        .Field<&SignResponse::campaignId>(Alias{"campaign_id"})
        .Field<&SignResponse::timestamp>()
        .Field<&SignResponse::adNetworkSourceIdentifier>();
}

void EventPayload::Describe(TypeBuilder<EventPayload>& type) {
    using Payload = EventPayload;
    // The member adUnitType is stored as "placement_name". The inherited idfa, idfv and appId are
    // listed here too, because PayloadBase has no description of its own.
    type.Field<&Payload::eventType>(Alias{"event_type"})
        .Field<&Payload::adUnitType>(Alias{"placement_name"})
        .Field<&Payload::promotedAppName>(Alias{"promoted_app_name"})
        .Field<&Payload::promotedAppId>(Alias{"promoted_app_id"})
        .Field<&Payload::promotedAppType>(Alias{"promoted_app_type"})
        .Field<&Payload::clickTrackingUrl>(Alias{"url"})
        .Field<&Payload::assetUrl>(Alias{"asset"})
        .Field<&Payload::idfa>(Alias{"tracking_idfa"})
        .Field<&Payload::idfv>(Alias{"tracking_idfv"})
        .Field<&Payload::appId>(Alias{"app_id"});
}

}  // namespace Veltrane::CrossPromo::WaterfallSource
