#pragma once

#include "platform/elements/Label.h"
#include "sdk/tester/ConsoleMessage.h"
#include "sdk/tester/TesterGUIConfigNode.h"

namespace Veltrane::TesterGUI {

/// How the console shows messages. The "Console" section changes these settings.
struct ConsoleLineHandlerConfiguration {
    ConsoleConfiguration settings;
    /// If true, a message has the colour of the first enabled filter in settings.colorFilters whose text it
    /// contains, and all other messages are dimmed. If false, the colour shows the severity.
    bool enableColorFiltering = false;
    bool lineNumbers = false;
    bool caseInsensitive = false;
    bool invertFilter = false;             ///< show only messages without the filter's texts
    int maxMessageLen = 300;               ///< characters; longer messages are cut off; below 0: no limit
    bool useMessageZoom = false;           ///< show only a part of each message
    int zoomStart = 20, zoomLength = 200;  ///< start and length of this part, in characters
};

/// Writes messages into the rows of the console.
class ConsoleLineHandler {
public:
    explicit ConsoleLineHandler(std::shared_ptr<ConsoleLineHandlerConfiguration> settings)
        : settings(std::move(settings)) {}

    std::shared_ptr<const MessageList> buffer;  ///< the messages that are shown
    void BindItem(platform::Elements::Label& row, size_t index) const;

private:
    std::string TextOf(const ConsoleMessage& message) const;
    Color ColorOf(const ConsoleMessage& message) const;

    std::shared_ptr<ConsoleLineHandlerConfiguration> settings;
};

}  // namespace Veltrane::TesterGUI
