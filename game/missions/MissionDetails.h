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

/// Selects the mission's picture on the minimap.
enum class MissionType : int32_t { ReachPoint = 0, TakeMoney = 1, Kill = 2, PlantBoomb = 3, mma = 4 };
void DescribeType(TypeBuilder<MissionType>& type);

/// Texts, pictures and settings of a mission, and whether it is completed. The texts are translation keys.
struct MissionDetails {
    static void Describe(TypeBuilder<MissionDetails>& type);
    static constexpr int32_t FirstBonusId = 999999;

    int32_t id = 0;  ///< an authored mission's index in the list; FirstBonusId and above: bonus missions
    MissionType type = MissionType::ReachPoint;
    std::string missionType;  ///< for example "demolition"; selects its icon, progress bar and hints
    std::string tittleTextKey, descriptionTextKey, descriptionTextKey2;
    std::string completedTextKey, failTextKey, failTextKey2;
    Ref<Image> icon, completedIcon;  ///< pictures in the mission window
    std::shared_ptr<Picture> iconResultWindowSprite;
    /// Pictures in the list of missions. Phone calls and the mission window also show iconSprite.
    std::shared_ptr<Picture> iconSprite, iconSprite2;
    bool skipPhone = false;  ///< starts with its description, without a phone call
    float phoneDelay = -1;   ///< seconds before the phone rings; values below 2 count as 2
    bool isBonusMission = false;
    /// An object with a MissionProgressInterface, which tells the progress. If it is null, `progress` is
    /// used.
    Ref<SceneObject> missionProgressInterface;
    float progress = 0;  ///< 0 to 1

    bool IsCompleted() const;
    void SetCompleted(bool value) const;
    bool IsActive() const;
    void SetActive(bool value) const;
    float GetProgress();
    std::string GetDescription() const;  ///< both description texts, translated and joined
    void Disable();                      ///< hides its icons in the mission window
};

}  // namespace Game
