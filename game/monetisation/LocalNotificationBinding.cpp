/*
 * Turns pauses of the game into a reminder. ApplicationPaused() schedules one when the player
 * leaves and cancels it when he returns. Scheduling and cancelling both depend on the static
 * `isPushRegistered`, which RegisterPush() sets half a second after the first start and which
 * stays set in later scenes.
 */
#include "game/monetisation/LocalNotificationBinding.h"

#include "game/base/LocalizeString.h"
#include "game/base/Pick.h"
#include "game/monetisation/ApplicationPauseHelper.h"
#include "game/monetisation/ZQPluginsBinding.h"
#include "platform/device/Notifications.h"
#include "sdk/util/Application.h"

namespace Game {
namespace {

using namespace std::chrono_literals;
using Veltrane::Host::Application;

constexpr const char *ChannelId = "AndroidChannelID", *SmallIcon = "android_icon_small";

}  // namespace

void LocalNotificationBinding::Describe(TypeBuilder<LocalNotificationBinding>& type) {
    using T = LocalNotificationBinding;
    type.Field<&T::notificationKeysText>()
        .Method("ScheduleNotifications", &T::ScheduleNotifications)
        .Method("ClearNotifications", &T::ClearNotifications)
        .Method("RegisterPush", &T::RegisterPush);
}

void LocalNotificationBinding::OnCreate() {
    // The flag is static, so a later scene with this component doesn't add the channel again.
    if (!std::exchange(*isChannelInited, true))
        Notifications::Current().AddChannel(
            {ChannelId, Application::ProductName(), Application::CompanyName()});
}

void LocalNotificationBinding::OnStart() {
    ClearNotifications();
    ApplicationPauseHelper::ApplicationPausedEvent.Add(this, &LocalNotificationBinding::ApplicationPaused);
    // In the first scene, nothing is scheduled or cancelled before this call has run.
    CallLater("RegisterPush", 0.5f);
}

void LocalNotificationBinding::RegisterPush() {
    // The flag is set before the call, so it records the attempt and not its success.
    if (!std::exchange(*isPushRegistered, true)) ZQPluginsBinding::RegisterPush();
}

void LocalNotificationBinding::ApplicationPaused(bool paused) const {
    paused ? ScheduleNotifications() : ClearNotifications();
}

void LocalNotificationBinding::ScheduleNotifications() const {
    // Comes before the check for keys, so old reminders go even if there is no text for a new one.
    ClearNotifications();
    if (notificationKeysText.empty()) return;
    // A player who leaves at 18:00 is reminded at 18:00 the next day, or at 18:01 in a development
    // build.
    Ticks wait = Application::IsDevelopmentBuild() ? 1min : 24h;
    ScheduleGameNotification(LocalizeString::GetLocalize(Pick(notificationKeysText), ""),
                             {Clock::Current().Now().ticks + wait});
}

void LocalNotificationBinding::ScheduleGameNotification(const std::string& message, DateTime fireTime) {
    // A time that has already passed is dropped, not delivered at once.
    if (isPushRegistered && fireTime > Clock::Current().Now())
        Notifications::Current().Schedule(
            {ChannelId, Application::ProductName(), message, SmallIcon, fireTime});
}

void LocalNotificationBinding::ClearNotifications() {
    if (isPushRegistered) Notifications::Current().CancelAll();
}

void RegisterLocalNotificationBinding(TypeRegistry& types) {
    AddComponent<LocalNotificationBinding>(types, "Game.LocalNotificationBinding");
}

}  // namespace Game
