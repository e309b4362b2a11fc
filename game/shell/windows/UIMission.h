#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"

namespace Game {

struct MissionDetails;

/// A mission in the list.
class UIMission : public Component {
public:
    static void Describe(TypeBuilder<UIMission>& type);

    Ref<TextBox> titleLabel, descriptionLabel, rewardLabel;
    Ref<SceneObject> takeMissionButton, missionActivatedBackground, missionCompletedBackground,
        rewardContainer;
    std::vector<Ref<SceneObject>> missionActivatedObjs;
    Ref<SceneObject> lockedMark;  ///< on what can't be taken yet
    Ref<Image> missionIcon, missionIcon2;

    MissionDetails* missionDetails = nullptr;

    void SetMissionDetails(MissionDetails* details, int32_t index, bool isLocked, bool isFirst);
    void ActivateMissionButton();
    void TextPressed();
    void ShowWholeText(bool value);  ///< instead of its first lines

private:
    bool isTextWhole = false;
    int32_t shortLines = 0;  ///< otherwise
    float grown = 0;         ///< the row, in the canvas's units
};

}  // namespace Game
