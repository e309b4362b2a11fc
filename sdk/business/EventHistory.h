#pragma once

#include <deque>
#include <memory>
#include <mutex>
#include <string>

#include "platform/core/Clock.h"
#include "sdk/core/TesterContract.h"

namespace Veltrane::BusinessLogic {

/// The last events that somebody sent, for testers to see. Events may come on any thread.
class EventHistory : public std::enable_shared_from_this<EventHistory> {
public:
    static constexpr size_t HistoryLength = 20;

    explicit EventHistory(std::string_view name);  ///< of a class, which testers read in single words

    void AddToHistory(std::string entry);
    void GetVisualElement(TesterGUI::IElementFactory& factory);  ///< adds a section that follows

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
    std::weak_ptr<TesterGUI::IElementFactory> contentsFoldout;  ///< while testers look
};

}  // namespace Veltrane::BusinessLogic
