#include "game/missions/MissionDetails.h"

#include "game/base/LocalizeString.h"
#include "game/missions/MissionProgress.h"
#include "game/missions/MissionProgressInterface.h"
#include "platform/canvas/Image.h"
#include "platform/core/TypeSource.h"

namespace Game {

namespace {

void Hide(const Ref<Image>& icon) {
    if (icon) icon->Owner().SetActive(false);
}

}  // namespace

void DescribeType(TypeBuilder<MissionType>& type) {
    type.Row("ReachPoint", MissionType::ReachPoint)
        .Row("TakeMoney", MissionType::TakeMoney)
        .Row("Kill", MissionType::Kill)
        .Row("PlantBoomb", MissionType::PlantBoomb)
        .Row("mma", MissionType::mma);
}

void MissionDetails::Describe(TypeBuilder<MissionDetails>& type) {
    type.Field<&MissionDetails::id>()
        .Field<&MissionDetails::type>()
        .Field<&MissionDetails::missionType>()
        .Field<&MissionDetails::tittleTextKey>()
        .Field<&MissionDetails::descriptionTextKey>()
        .Field<&MissionDetails::descriptionTextKey2>()
        .Field<&MissionDetails::completedTextKey>()
        .Field<&MissionDetails::failTextKey>()
        .Field<&MissionDetails::failTextKey2>()
        .Field<&MissionDetails::icon>()
        .Field<&MissionDetails::completedIcon>()
        .Field<&MissionDetails::iconResultWindowSprite>()
        .Field<&MissionDetails::iconSprite>()
        .Field<&MissionDetails::iconSprite2>()
        .Field<&MissionDetails::skipPhone>()
        .Field<&MissionDetails::phoneDelay>()
        .Field<&MissionDetails::isBonusMission>()
        .Field<&MissionDetails::missionProgressInterface>()
        .Field<&MissionDetails::progress>();
}

bool MissionDetails::IsCompleted() const { return MissionProgress::Completed(id); }
void MissionDetails::SetCompleted(bool value) const { MissionProgress::Completed(id) = value; }
bool MissionDetails::IsActive() const { return MissionProgress::Active(id); }
void MissionDetails::SetActive(bool value) const { MissionProgress::Active(id) = value; }

float MissionDetails::GetProgress() {
    auto source =
        missionProgressInterface ? missionProgressInterface->Find<MissionProgressInterface>() : nullptr;
    if (source) progress = source->GetMissionProgress(missionType);
    return progress;
}

std::string MissionDetails::GetDescription() const {
    auto first = LocalizeString::GetLocalizeOrKey(descriptionTextKey);
    return descriptionTextKey2.empty() ? first
                                       : first + " " + LocalizeString::GetLocalizeOrKey(descriptionTextKey2);
}

void MissionDetails::Disable() {
    Hide(icon);
    Hide(completedIcon);
}

void RegisterMissionDetails(TypeRegistry& types) {
    types.Add<MissionType>("Game.MissionWindow+MissionType");
    types.Add<MissionDetails>("Game.MissionWindow+MissionDetails");
}

}  // namespace Game
