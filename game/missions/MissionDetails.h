#pragma once

#include <memory>
#include <string>

#include "game/base/Namespaces.h"
#include "platform/core/TypeOf.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Image;
class Picture;
}  // namespace platform

namespace Game {

/// What the map shows for a mission.
enum class MissionType : int32_t { ReachPoint = 0, TakeMoney = 1, Kill = 2, PlantBoomb = 3, mma = 4 };
void DescribeType(TypeBuilder<MissionType>& type);

/// Tells of one mission what is not its course: its texts and pictures, how it is offered, and whether it was
/// done. The texts are keys of translations.
struct MissionDetails {
    static void Describe(TypeBuilder<MissionDetails>& type);
    static constexpr int32_t FirstBonusId = 999999;

    int32_t id = 0;  ///< an authored mission's place in the list; bonus missions from FirstBonusId
    MissionType type = MissionType::ReachPoint;
    std::string missionType;  ///< chooses guidance and progress: "demolition", "roadroller" and so on
    std::string tittleTextKey, descriptionTextKey, descriptionTextKey2;
    std::string completedTextKey, failTextKey, failTextKey2;
    Ref<Image> icon, completedIcon;  ///< in the mission window
    std::shared_ptr<Picture> iconResultWindowSprite;
    std::shared_ptr<Picture> iconSprite, iconSprite2;  ///< in the list of missions
    bool skipPhone = false;                            ///< begins with its description, without a call
    float phoneDelay = -1;                             ///< seconds
    bool isBonusMission = false;
    Ref<SceneObject> missionProgressInterface;  ///< with a MissionProgressInterface; none: see progress
    float progress = 0;                         ///< 0 to 1

    bool IsCompleted() const;
    void SetCompleted(bool value) const;
    bool IsActive() const;
    void SetActive(bool value) const;
    float GetProgress();
    std::string GetDescription() const;  ///< both parts, translated
    void Disable();                      ///< hides its icons in the mission window
};

}  // namespace Game
