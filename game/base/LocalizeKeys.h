#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Game {

/// Translation keys, each with the text to show when there is no translation.
struct LocalizeKeys {
    using Text = std::string_view;
    static constexpr Text FreeCoins_Key = "free_coins",
                          FreeCoins_Default = "FREE COINS READY! Come and grab your offline earnings.";
    static constexpr Text CarUnlocked_Key = "car_unlocked",
                          CarUnlocked_Default = "NEW CAR UNLOCKED. Check how far it can jump!";
    static constexpr Text VehicleJumpUnlocked_Key = "vehicle_unlocked_jump",
                          VehicleJumpUnlocked_Default = "NEW VEHICLE UNLOCKED. Check how far it can jump!";
    static constexpr Text SkinUnlocked_Key = "skin_unlocked",
                          SkinUnlocked_Default = "NEW SKIN UNLOCKED. Check how far it can fly!";
    static constexpr Text CharacterUnlocked_Key = "new_character_unlocked",
                          CharacterUnlocked_Default = "New Character Unlocked!";
    static constexpr Text DrawUnlocked_Key = "draw_mode_unlocked",
                          DrawUnlocked_Default = "DRAW MODE UNLOCKED. Have fun with drawing the ramp!";
    static constexpr Text SlingshotUnlocked_Key = "slingshot_mode_unlocked",
                          SlingshotUnlocked_Default = "SLINGSHOT MODE UNLOCKED. Have fun with the slingshot!";
    static constexpr Text FortuneWheelUnlocked_Key = "fortune_wheel_ready",
                          FortuneWheelUnlocked_Default = "FREE SPIN READY. Is it your Lucky Day?";
    static constexpr Text Sorry_Key = "sorry", Sorry_Default = "Sorry";
    static constexpr Text Ok_Key = "ok", Ok_Default = "Ok";
    static constexpr Text WatchWholeVideo_Key = "watch_whole_video",
                          WatchWholeVideo_Default = "You need to watch whole video";
    static constexpr Text NoVideo_Key = "no_video",
                          NoVideo_Default = "No video at the moment. Please try again.";
    static constexpr Text NotSaved_Key = "not_saved",
                          NotSaved_Default =
                              "Your progress can't be saved. What you reach now is lost when you leave.";
    static constexpr Text NotOpened_Key = "not_opened",
                          NotOpened_Default =
                              "Your saved progress can't be opened and stays as it is. What you reach now is "
                              "lost when you leave.";
    static constexpr Text VehicleJumpUnlockedShort_Key = "vehicle_unlocked_jump_short",
                          VehicleJumpUnlockedShort_Default = "NEW VEHICLE UNLOCKED!";
    static constexpr Text Congratulations_Key = "congratulations",
                          Congratulations_Default = "CONGRATULATIONS!";
};

/// Lists of texts from which one is chosen at random. Each list of keys has a list of default texts in
/// the same order.
struct ShareKeys {
    using Texts = std::vector<std::string>;
    static const Texts ShareTitle_Keys, ShareTitle_Defaults;
    static const Texts ShareMessages_Keys, ShareMessages_Defaults;
    static const Texts NotificationMessages_Keys, NotificationMessages_Defaults;

    static void GetRandomShareTitle(std::string& key, std::string& defaultMessage);
    /// A random message to share.
    static void GetRandomShareKey(std::string& key, std::string& defaultMessage);
    static void GetRandomNotificationMessage(std::string& key, std::string& defaultMessage);
};

}  // namespace Game
