#include "game/monetisation/DisplayAppTypeIDs.h"

#include "platform/core/Text.h"
#include "platform/resources/Resources.h"

namespace Game {

void DisplayAppTypeIDs::Describe(TypeBuilder<DisplayAppTypeIDs>& type) {
    type.Field<&DisplayAppTypeIDs::appTypeIDs>();
}

const DisplayAppTypeIDs& DisplayAppTypeIDs::Instance() {
    if (!*instance) {
        std::shared_ptr<const DisplayAppTypeIDs> loaded =
            Resources::Current().LoadSettings<DisplayAppTypeIDs>("DisplayAppTypeIDs");
        instance = loaded ? loaded : std::make_shared<const DisplayAppTypeIDs>();
    }
    return **instance;
}

std::string DisplayAppTypeIDs::NameOf(DisplayAppEnumType type) const {
    auto place = static_cast<size_t>(static_cast<int32_t>(type) + 1);
    return place < appTypeIDs.size() ? appTypeIDs[place] : "";
}

std::optional<DisplayAppEnumType> DisplayAppTypeIDs::Find(std::string_view typeId, bool ignoreCase) const {
    auto wanted = ignoreCase ? ToLower(typeId) : std::string(typeId);
    for (size_t i = 0; i < appTypeIDs.size(); ++i) {
        if ((ignoreCase ? ToLower(appTypeIDs[i]) : appTypeIDs[i]) == wanted)
            return static_cast<DisplayAppEnumType>(static_cast<int32_t>(i) - 1);
    }
    return std::nullopt;
}

}  // namespace Game
