#include "game/shell/hud/MiniMapModule.h"

#include <algorithm>
#include <cmath>

#include "game/base/Show.h"
#include "game/missions/MissionController.h"
#include "game/missions/MissionPath.h"
#include "game/shell/hud/IndicatorHintArrow.h"
#include "game/shell/stores/GarageController.h"
#include "game/world/people/Player.h"

namespace Game {

namespace {

void Place(const Ref<Image>& marker, Vector2 at) {
    if (marker) Rectangle::Of(marker->Owner()).SetAnchoredPosition(at);
}

}  // namespace

void MiniMapModule::Describe(TypeBuilder<MiniMapModule>& type) {
    type.Field<&MiniMapModule::mapImage>()
        .Field<&MiniMapModule::playerMarker>()
        .Field<&MiniMapModule::mainMissionMarker>()
        .Field<&MiniMapModule::garageMarker>()
        .Field<&MiniMapModule::overRim>()
        .Field<&MiniMapModule::missionSprites>()
        .Field<&MiniMapModule::firstWorldPoint>()
        .Field<&MiniMapModule::secondWorldPoint>()
        .Field<&MiniMapModule::centerMap>()
        .Field<&MiniMapModule::worldOffset>()
        .Field<&MiniMapModule::convertParameter>()
        .Field<&MiniMapModule::offsetEulerAnglesZ>()
        .Field<&MiniMapModule::maxMgn>()
        .Field<&MiniMapModule::corners>();
}

Player* MiniMapModule::player() const { return Player::Instance->Get(); }

/// The angle between the world's z axis and the direction that is up on the map, in degrees.
float MiniMapModule::Angle() const {
    Vector3 north{0, 0, -1};
    if (firstWorldPoint && secondWorldPoint)
        north = Normalized(secondWorldPoint->Position() - firstWorldPoint->Position());
    if (north == Vector3{}) return 0;
    auto angle = std::acos(std::clamp(north.z, -1.0f, 1.0f)) / DegreesToRadians;
    return north.x < 0 ? -angle : angle;
}

Vector2 MiniMapModule::WorldToMinMap(const Vector3& worldPos) const {
    auto way = worldPos - worldOffset;
    auto turned = Quaternion::AngleAxis(Angle(), {0, 0, 1}) * Vector3{way.x, way.z, 0};
    return Vector2{turned.x, turned.y} * convertParameter;
}

void MiniMapModule::OnFrame() {
    auto person = player();
    if (!person) return;
    auto at = WorldToMinMap(person->Owner().Position());
    if (centerMap) Place(mapImage, at * -1);
    if (centerMap && overRim) Rectangle::Of(*overRim).SetAnchoredPosition(at * -1);
    Place(playerMarker, at);
    if (playerMarker)
        playerMarker->Owner().SetLocalEuler(
            {0, 0, offsetEulerAnglesZ - person->Owner().Rotation().ToEuler().y});
    if (garageMarker) {
        auto garage = GarageController::Instance->Get();
        garageMarker->Owner().SetActive(garage && PlacePin(*garageMarker, garage->Owner().Position(), at));
    }
    ShowMission(at);
}

/// Shows a place in the world by a pin. If the place is outside the map, puts the pin on the rim and returns
/// false.
bool MiniMapModule::PlacePin(Image& pin, const Vector3& place, Vector2 playerAt) const {
    auto at = WorldToMinMap(place);
    auto way = at - playerAt;
    auto rim = maxMgn;
    if (corners > 0)
        rim = std::min(maxMgn + corners, maxMgn * way.Length() / std::max(std::abs(way.x), std::abs(way.y)));
    auto away = centerMap ? way.Length() / rim : 0;  // distance to the place; 1 is the rim of the map
    Rectangle::Of(pin.Owner()).SetAnchoredPosition(away > 1 ? playerAt + way * (1 / away) : at);
    // Distant places get a smaller pin. On the rim, a large one would look near and stick out of the
    // screen. The pin begins to shrink when `away` is `Shrinks`, and ends at `Smallest` of its full size.
    // The larger the exponent `Quickly`, the faster it shrinks.
    constexpr float Shrinks = 0.28f, Quickly = 0.4f, Smallest = 0.5f;
    auto size = away > Shrinks ? std::max(Smallest, std::pow(Shrinks / away, Quickly)) : 1;
    pin.Owner().SetLocalScale({size, size, 1});
    return away <= 1;
}

void MiniMapModule::ShowMission(Vector2 playerAt) {
    if (!mainMissionMarker) return;
    auto isRunning = static_cast<bool>(MissionController::IsMissionInitialized);
    mainMissionMarker->Owner().SetActive(isRunning);
    if (!isRunning) return;
    PlacePin(*mainMissionMarker, IndicatorHintArrow::needed->value_or(MissionPath::missionPosition),
             playerAt);
    auto missions = MissionController::Ins->Get();
    auto details = missions ? missions->GetMissionDetails(MissionController::CurrentMission) : nullptr;
    auto kind = details ? static_cast<size_t>(details->type) : missionSprites.size();
    if (kind < missionSprites.size()) mainMissionMarker->SetPicture(missionSprites[kind]);
}

void RegisterMiniMapModule(TypeRegistry& types) { AddComponent<MiniMapModule>(types, "Game.MiniMapModule"); }

}  // namespace Game
