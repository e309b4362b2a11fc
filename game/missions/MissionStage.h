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

/// What a mission plays with: its steps, zones, people and cars. The scene's ones sleep; each time the
/// mission begins, a copy of them takes the place of the last one, whatever has become of that.
class MissionStage : public Component {
public:
    static void Describe(TypeBuilder<MissionStage>& type);

    /// A hint for the player: the key of its text, and who gives it. None: the last one holds no longer.
    static inline StaticEvent<const std::string&, const std::shared_ptr<Picture>&> OnHint;

    Ref<SceneObject> original;
    std::string hour = "day";          ///< that it is played at, see Daylight
    std::string hint;                  ///< said as it begins; a Mission's steps have their own
    std::shared_ptr<Picture> speaker;  ///< the face of who gives the hints

    // For the scene's events
    void Prepare();                 ///< when the Mission beside this is activated, before its first step
    void Say(std::string key);      ///< a hint for the player
    void Change(std::string part);  ///< of the city, until the mission is over: see ChangingPart
    void ExplainFailure(std::string key);  ///< why it is lost, for the results
    void Pay(int32_t amount);              ///< for winning, times what he has learned to earn
    void StopTraffic();                    ///< so that those who drive here get through
    void ResumeTraffic();                  ///< they have
    void End();  ///< when it is won: the streets fill, and after the results it is day again

    static bool Needs(const VehicleSync& vehicle);  ///< whether a running mission came with it

    void OnEnable() override;
    void OnDisable() override;

private:
    void Clear();
    void ShowHour(const std::string& name) const;
    static Routine EndHour(MissionStage& stage);
    static Routine Speak(MissionStage& stage, std::string key);

    WeakRef<SceneObject> played;
    TrafficHold traffic;
    Routine ending, speaking;
    std::vector<WeakRef<ChangingPart>> changed;
    std::vector<WeakRef<VehicleSync>> vehicles;  ///< one that was driven doesn't stay below what it came with
};

}  // namespace Game
