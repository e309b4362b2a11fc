/*
 * Shows scheduled notifications as strips while the program runs. Each change of the platform's
 * schedule leads to Follow, which hides the strip and starts a timer for each notification in the
 * list; a timer that is still valid calls Show.
 */
#include "sdk/vendors/NotificationStrip.h"

#include "platform/core/MainThread.h"
#include "platform/device/Notifications.h"
#include "sdk/localization/Label.h"
#include "sdk/ui/Overlay.h"

namespace Veltrane {

using UI::Label;
using UI::Overlay;

NotificationStrip::NotificationStrip()
    : changes(Notifications::Current().Changed.Add(this, &NotificationStrip::Follow)) {}

void NotificationStrip::Follow() {
    Hide();
    // Earlier timers still fire, but find their weak_ptr expired. Otherwise a notification that
    // stays scheduled would be shown once for each change of the list.
    round = std::make_shared<int>();
    for (auto& notification : Notifications::Current().Scheduled()) {
        std::chrono::duration<float> wait = notification.at.ticks - Clock::Current().Now().ticks;
        MainThread::Current().PostAfter(wait.count(), [this, notification, valid = std::weak_ptr(round)] {
            if (!valid.expired()) Show(notification);
        });
    }
}

void NotificationStrip::Show(const Notification& notification) {
    Hide();
    Overlay overlay("Notification", "UI/Parts/Notification", Overlay::PageOrder);
    if (!overlay.root) return;
    overlay.content->FindChild("Title")->Find<Label>()->SetTextDirectly(notification.title);
    overlay.content->FindChild("Text")->Find<Label>()->SetTextDirectly(notification.text);
    overlay.root->SetActive(true);
    shown = overlay.root;
}

void NotificationStrip::Hide() {
    if (shown) shown->Destroy();
    shown = nullptr;
}

}  // namespace Veltrane
