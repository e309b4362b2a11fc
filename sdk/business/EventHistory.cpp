/*
 * Keeps the latest events of a tracker in memory and draws them in the testers' overlay.
 * AddToHistory() stores an entry under the mutex and then asks the main thread to redraw, if the
 * overlay still holds the element from GetVisualElement(). The element is known only by a weak
 * pointer, so a closed overlay isn't kept alive.
 */
#include "sdk/business/EventHistory.h"

#include "platform/core/Text.h"
#include "sdk/json/DateTimeText.h"
#include "sdk/util/ThreadUtility.h"

namespace Veltrane::BusinessLogic {
namespace {

std::string TimeText(DateTime time) {
    auto text = ToText(time);
    // Replaces the "T" between date and time, so "T10:20" becomes "  : 10:20".
    return text.replace(text.find('T'), 1, "  : ");
}

}  // namespace

EventHistory::EventHistory(std::string_view name) {
    for (auto letter : name) {
        // "BasicAnalyticsTracking" becomes "Basic Analytics Tracking". The first letter gets no
        // space in front.
        if (letter >= 'A' && letter <= 'Z' && !formattedName.empty()) formattedName += ' ';
        formattedName += letter;
    }
}

void EventHistory::AddToHistory(std::string entry) {
    {
        std::lock_guard hold(mutex);
        eventHistory.push_back({std::move(entry), Clock::Current().Now()});
        ++totalEvents;
        // The oldest entry goes, but `totalEvents` still counts it.
        if (eventHistory.size() > HistoryLength) eventHistory.pop_front();
        if (contentsFoldout.expired()) return;
    }
    Utility::ThreadUtility::ExecuteOnMainThread([known = weak_from_this()] {
        // The history or the element may be gone by the time the main thread gets here.
        auto self = known.lock();
        auto contents = self ? self->contentsFoldout.lock() : nullptr;
        if (contents) self->Draw(*contents);
    });
}

void EventHistory::GetVisualElement(TesterGUI::IElementFactory& factory) {
    auto contents = TesterGUI::ElementFactoryExtensions::AddSubFactory(factory, formattedName);
    {
        std::lock_guard hold(mutex);
        contentsFoldout = contents;
    }
    Draw(*contents);
}

void EventHistory::Draw(TesterGUI::IElementFactory& contents) const {
    using Rows = TesterGUI::ElementFactoryExtensions;
    // Takes the lock itself, so callers must have released it. That is why they lock in inner
    // blocks.
    std::lock_guard hold(mutex);
    auto total = totalEvents > 0 ? Format(" ({0})", totalEvents) : "";
    contents.SetText(formattedName + " Event Log" + total);
    contents.Clear();
    // With 30 events logged and 20 still kept, this reports 10.
    if (auto removed = totalEvents - eventHistory.size(); removed > 0)
        Rows::AddLabel(contents, Format("({0} earlier entries removed)", removed));
    if (eventHistory.empty()) Rows::AddLabel(contents, "Nothing logged yet.");
    for (auto& entry : eventHistory) Rows::AddValueLabel(contents, TimeText(entry.time), entry.text);
}

}  // namespace Veltrane::BusinessLogic
