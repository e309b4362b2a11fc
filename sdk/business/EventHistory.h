#pragma once

#include <deque>
#include <memory>
#include <mutex>
#include <string>

#include "platform/core/Clock.h"
#include "sdk/core/TesterContract.h"

namespace Veltrane::BusinessLogic {

/// The last events that a tracker has sent, shown in the testers' overlay.
class EventHistory : public std::enable_shared_from_this<EventHistory> {
public:
    static constexpr size_t HistoryLength = 20;

    /// `name` is a class name. It is shown as separate words, for example "Ad Impression Tracking".
    explicit EventHistory(std::string_view name);

    void AddToHistory(std::string entry);  ///< any thread may call this
    /// Adds a section with the events to the overlay. It is updated at each new event.
    void GetVisualElement(TesterGUI::IElementFactory& factory);

private:
    struct Entry {
        std::string text;
        DateTime time;
    };
    void Draw(TesterGUI::IElementFactory& contents) const;

    std::string formattedName;
    mutable std::mutex mutex;
    std::deque<Entry> eventHistory;
    size_t totalEvents = 0;
    std::weak_ptr<TesterGUI::IElementFactory> contentsFoldout;  ///< expired while the section isn't shown
};

}  // namespace Veltrane::BusinessLogic
