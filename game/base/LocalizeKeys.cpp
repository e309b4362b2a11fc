#include "game/base/LocalizeKeys.h"

#include "game/base/Namespaces.h"
#include "platform/core/Random.h"

namespace Game {

const ShareKeys::Texts ShareKeys::ShareTitle_Keys{"play_now", "download_now"};
const ShareKeys::Texts ShareKeys::ShareTitle_Defaults{"Play now", "Download now"};
const ShareKeys::Texts ShareKeys::ShareMessages_Keys{"try_not_to_crash", "how_far_can_you_jump",
                                                     "break_the_wall"};
const ShareKeys::Texts ShareKeys::ShareMessages_Defaults{"Try not to crash", "How far can you jump?",
                                                         "Break the wall with the car"};
const ShareKeys::Texts ShareKeys::NotificationMessages_Keys{"notification_msg_1", "notification_msg_2"};
const ShareKeys::Texts ShareKeys::NotificationMessages_Defaults{
    "Want to show your unique driving skills? Try the game now!", "Time to beat one more record. Hop in!"};

namespace {

void TakeAny(const ShareKeys::Texts& keys, const ShareKeys::Texts& defaults, std::string& key,
             std::string& defaultMessage) {
    auto index = static_cast<size_t>(Random::Current().Range(0, static_cast<int>(keys.size())));
    key = keys[index];
    defaultMessage = defaults[index];
}

}  // namespace

void ShareKeys::GetRandomShareTitle(std::string& key, std::string& defaultMessage) {
    TakeAny(ShareTitle_Keys, ShareTitle_Defaults, key, defaultMessage);
}
void ShareKeys::GetRandomShareKey(std::string& key, std::string& defaultMessage) {
    TakeAny(ShareMessages_Keys, ShareMessages_Defaults, key, defaultMessage);
}
void ShareKeys::GetRandomNotificationMessage(std::string& key, std::string& defaultMessage) {
    TakeAny(NotificationMessages_Keys, NotificationMessages_Defaults, key, defaultMessage);
}

}  // namespace Game
