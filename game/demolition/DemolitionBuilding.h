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

/// A house that machines demolish part by part, and the rubble that is left of it.
///
///     initial ──all slices broken──▶ demolished ──all rubble shredded──▶ all_rubble_taken
///
/// The current step is stored. The house consists of slices (DemolitionBuildingChunk), and these of parts
/// (DemolitionBuildingPart). Once a second, the house searches for parts that have lost their connection to
/// the foundations, and lets them fall.
class DemolitionBuilding : public Component, public MissionProgressInterface {
public:
    static void Describe(TypeBuilder<DemolitionBuilding>& type);

    AuthoredCalls OnBuildingDemolishedEvent;  ///< also runs when a scene with a demolished house is loaded
    /// OnAllRubbleTakenEvent runs when trucks have loaded all rubble, and once more when all of it is
    /// shredded. OnAllRubbleDestroyedEvent only runs when all of it is shredded.
    AuthoredCalls OnAllRubbleTakenEvent, OnAllRubbleDestroyedEvent;
    bool IsDemolitionEnabled = false;  ///< while false, hits do no damage
    std::vector<Ref<DemolitionBuildingChunk>> demolitionChunks;
    float foundationsPosY = 1;  ///< metres above the house's origin; lower parts are foundations
    /// Effects; the more parts have fallen, the more of them are shown.
    std::vector<Ref<SceneObject>> demolishedParticles;
    float totalBuildingDurability = 10, totalRubbleSize = 10;
    float massOfPart = 10;  ///< kg
    /// Share of the parts, 0 to 1. When fewer are left standing, they fall, too, and the house is demolished.
    float lastCorner = 0;
    Ref<SceneObject> demolitionHighlights, takeRubbleHighlights;
    bool forceDestroyed = false;  ///< demolished from the start, whatever is stored
    /// Limit of loose parts in each slice. When more come loose, random loose parts disappear.
    int32_t numberActivedRigidBodies2 = 30;
    /// Effects: `dust` is shown where a part is hit, `cloud` where many parts fall.
    Ref<SceneObject> dust, cloud;

    /// The parts of all slices, standing or fallen. They are removed as trucks take the rubble.
    std::vector<WeakRef<DemolitionBuildingPart>> demolitionParts;
    int32_t demolitionPartsTotalAmount = 0;
    std::vector<WeakRef<DemolitionBuildingPart>> foundations, floatingParts;
    mutable float NormalizedDurability = 1;  ///< share of the parts that stood when it was last calculated
    bool isDemolished = false;
    /// The amount of rubble that isn't shredded yet, and how much of it is on trucks.
    float LeftRubbleSize = 0, temporaryTakenRubble = 0;

    StoredText DemolitionCurrentStep() const;
    void ResetPrefs();
    /// For tools that edit scenes: resets the house to the step "initial", also in the stored game.
    void InitializeBuildingEditor();
    void EnableDemolition();
    void DestroyAll();
    void CheckIsDemolished();
    void FindFloatingParts();
    float CalculateNormalizedDurability() const;
    void ActivateParticles();

    /// Whether the house has foundations. Without them, parts that have lost their support don't fall.
    bool isFoundation() const { return !foundations.empty(); }
    bool CanGetRubble() const { return isDemolished; }
    /// Call when a truck loads rubble. Returns how much it gets: at most a fifth of all rubble at a time.
    float GetRubble(float requestedCargoSize);
    void DestroyingRubble(float rubbleSize);  ///< call when the shredder has shredded rubble of this house
    void UpdateRubbleParts();
    void ClearAllRubble();
    void GiveWay();  ///< removes the house and its rubble, because a new building takes its place
    bool AllRubbleTaken() const { return LeftRubbleSize - temporaryTakenRubble <= 0; }
    /// Whether the plot is free. A house with a totalRubbleSize of 0 leaves no rubble that has to be taken
    /// away.
    bool IsDemolishedAndRubblesTaken() const {
        return isDemolished && (demolitionParts.empty() || totalRubbleSize <= 0);
    }

    float GetMissionProgress(std::string_view missionType) const override;
    std::optional<Vector3> NearestLeft(const Vector3& from) const override;
    void Log() const;

    void ShowHit(const Vector3& place);
    void PlayHit() { ++fallen; }  ///< call for each part that comes loose; OnFrame() plays the sounds
    /// Call for a hit while demolition isn't enabled: tells the player that this is the wrong house.
    void Refuse(const Vector3& hit);
    void Loosen(DemolitionBuildingPart& part);  ///< call when a part begins to fall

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
    /// Seconds until the next search for floating parts, and until the next update of the effects.
    float interval1 = 5, interval2 = 1;
    LooseParts loose;
    bool isPrepared = false, isNearLookShown = false;
    float hiddenWithin = 0;  ///< metres; parts nearer to the camera are hidden, see MeshView::hiddenWithin
    Pace refusing, fallSounds;
    int fallen = 0;            ///< parts that have come loose since the last sound
    int loosenedParts = 0;     ///< parts that have come loose so far
    int cloudsThisSecond = 0;  ///< clouds of dust in the current second
    double cloudsUntil = 0;    ///< end of this second
};

}  // namespace Game
