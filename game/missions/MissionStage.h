#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/base/Static.h"
#include "game/world/bots/TrafficHold.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Picture;
}

namespace Game {

class ChangingPart;
class VehicleSync;

/// The objects of a mission: its steps, zones, people and cars. The scene contains them as the inactive
/// object `original`. Each time the mission starts, a new copy replaces the previous one.
class MissionStage : public Component {
public:
    static void Describe(TypeBuilder<MissionStage>& type);

    /// Passes a hint for the player: its translation key, and the face of the person who gives it. An empty
    /// key removes the previous hint.
    static inline StaticEvent<const std::string&, const std::shared_ptr<Picture>&> OnHint;

    Ref<SceneObject> original;
    std::string hour = "day";          ///< time of day during the mission: a name in Daylight::hours
    std::string hint;                  ///< translation key of the first hint; steps give theirs with Say()
    std::shared_ptr<Picture> speaker;  ///< face of the person who gives the hints

    // Scene files call these functions, for example when a step of the mission begins or ends
    void Prepare();             ///< makes the copy; call when the Mission is activated
    void Say(std::string key);  ///< gives the player a hint
    /// Changes a part of the city until the mission is over, for example switches on a lamp. `part` is the
    /// name of a ChangingPart.
    void Change(std::string part);
    void ExplainFailure(std::string key);  ///< sets the text for the results if the mission fails
    void Pay(int32_t amount);              ///< sets the prize for winning; the player's upgrades increase it
    void StopTraffic();                    ///< empties the streets
    void ResumeTraffic();
    /// Call it when the mission is won. Brings the traffic back. Once the results window is closed, also
    /// brings back daylight, and the player's own view if the mission has shown another one.
    void End();

    /// Whether the vehicle belongs to the current mission. After a win, this stays true until the next
    /// mission starts.
    static bool Needs(const VehicleSync& vehicle);

    void OnEnable() override;
    void OnDisable() override;

private:
    bool IsPlayed() const;  ///< whether the mission is running
    void Clear();
    void ShowHour(const std::string& name) const;
    static Routine EndView(MissionStage& stage);
    static Routine Speak(MissionStage& stage, std::string key);

    WeakRef<SceneObject> played;  ///< the copy of `original`
    TrafficHold traffic;
    Routine ending, speaking;
    std::vector<WeakRef<ChangingPart>> changed;
    /// The vehicles of the copy. They are listed because a vehicle that was driven is no longer below
    /// `played`.
    std::vector<WeakRef<VehicleSync>> vehicles;
};

}  // namespace Game
