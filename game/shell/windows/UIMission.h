#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"

namespace Game {

struct MissionDetails;

/// A mission's entry in the MissionsWindow.
class UIMission : public Component {
public:
    static void Describe(TypeBuilder<UIMission>& type);

    Ref<TextBox> titleLabel, descriptionLabel, rewardLabel;
    Ref<SceneObject> takeMissionButton, missionActivatedBackground, missionCompletedBackground,
        rewardContainer;
    std::vector<Ref<SceneObject>> missionActivatedObjs;
    Ref<SceneObject> lockedMark;  ///< shown on missions that can't be taken yet
    Ref<Image> missionIcon, missionIcon2;

    MissionDetails* missionDetails = nullptr;

    void SetMissionDetails(MissionDetails* details, int32_t index, bool isLocked, bool isFirst);
    void ActivateMissionButton();
};

}  // namespace Game
