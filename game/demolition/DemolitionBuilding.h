#pragma once

#include <string>
#include <vector>

#include "game/base/Stored.h"
#include "game/demolition/DemolitionBuildingChunk.h"
#include "game/demolition/LooseParts.h"
#include "game/demolition/Pace.h"
#include "game/missions/MissionProgressInterface.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// A house that machines take down part by part, and the rubble that is left of it.
///
///     initial ──all slices broken──▶ demolished ──rubble shredded──▶ all_rubble_taken
///
/// Its step is stored. Each slice has its share of the strength; what has lost its connection to the ground
/// falls by itself, looked for once a second.
class DemolitionBuilding : public Component, public MissionProgressInterface {
public:
    static void Describe(TypeBuilder<DemolitionBuilding>& type);

    AuthoredCalls OnBuildingDemolishedEvent;  ///< again whenever a demolished house is loaded
    AuthoredCalls OnAllRubbleTakenEvent, OnAllRubbleDestroyedEvent;
    bool IsDemolitionEnabled = false;  ///< before, hits change nothing
    std::vector<Ref<DemolitionBuildingChunk>> demolitionChunks;
    float foundationsPosY = 1;                          ///< parts below stand by themselves; metres
    std::vector<Ref<SceneObject>> demolishedParticles;  ///< the more of it is gone, the more of them show
    float totalBuildingDurability = 10, totalRubbleSize = 10;
    float massOfPart = 10;  ///< kg
    float lastCorner = 0;   ///< share of its parts that doesn't stand by itself
    Ref<SceneObject> demolitionHighlights, takeRubbleHighlights;
    bool forceDestroyed = false;
    int32_t numberActivedRigidBodies2 = 30;  ///< freed parts that a slice keeps
    Ref<SceneObject> dust, cloud;            ///< copied where a part is hit, and where many come down

    std::vector<WeakRef<DemolitionBuildingPart>> demolitionParts;  ///< fewer, as rubble is taken
    int32_t demolitionPartsTotalAmount = 0;
    std::vector<WeakRef<DemolitionBuildingPart>> foundations, floatingParts;
    mutable float NormalizedDurability = 1;  ///< as of the last look, or of the last one who asked
    bool isDemolished = false;
    float LeftRubbleSize = 0, temporaryTakenRubble = 0;  ///< not shredded yet; of that, on trucks

    StoredText DemolitionCurrentStep() const;
    void ResetPrefs();
    void InitializeBuildingEditor();  ///< for whoever sets a house up; it stands again, for ever
    void EnableDemolition();
    void DestroyAll();
    void CheckIsDemolished();
    void FindFloatingParts();
    float CalculateNormalizedDurability() const;
    void ActivateParticles();

    bool isFoundation() const { return !foundations.empty(); }  ///< else nothing falls by itself
    bool CanGetRubble() const { return isDemolished; }
    float GetRubble(float requestedCargoSize);  ///< for a truck; what it gets
    void DestroyingRubble(float rubbleSize);    ///< shredded
    void UpdateRubbleParts();
    void ClearAllRubble();
    void GiveWay();  ///< to something else that stands there now
    bool AllRubbleTaken() const { return LeftRubbleSize - temporaryTakenRubble <= 0; }
    /// Where there never was any, what lies there is no rubble and hinders nobody.
    bool IsDemolishedAndRubblesTaken() const {
        return isDemolished && (demolitionParts.empty() || totalRubbleSize <= 0);
    }

    float GetMissionProgress(std::string_view missionType) const override;
    std::optional<Vector3> NearestLeft(const Vector3& from) const override;
    void Log() const;

    void ShowHit(const Vector3& place);
    void PlayHit() { ++fallen; }                ///< of each part that comes loose
    void Refuse(const Vector3& hit);            ///< it is to stay: tells who rams it
    void Loosen(DemolitionBuildingPart& part);  ///< it begins to fall

    void OnStart() override;
    void OnStep() override;
    void OnFrame() override;

private:
    void Prepare();
    void MoveParts(int layer);
    void Restore();
    void Demolish();
    void RemoveParts();
    void ChangeLooksTogether();
    void ShowNearLook();
    void MakeRoom();
    void PlayFall();
    void Puff(const Ref<SceneObject>& effect, const Vector3& place);

    std::vector<Ref<SceneObject>> demolishedParticlesToActivate;
    float interval1 = 5, interval2 = 1;  ///< seconds to the next look
    LooseParts loose;
    bool isPrepared = false, isNearLookShown = false;
    float room = 0;  ///< metres before the camera that its parts leave free
    Pace refusing, fallSounds;
    int fallen = 0;  ///< parts that nobody has heard yet
    int freed = 0, clouds = 0;
    double cloudsUntil = 0;
};

}  // namespace Game
