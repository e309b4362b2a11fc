#pragma once

#include "platform/elements/Label.h"
#include "sdk/tester/ConsoleMessage.h"
#include "sdk/tester/TesterGUIConfigNode.h"

namespace Veltrane::TesterGUI {

/// How the console's rows are drawn: its section changes this.
struct ConsoleLineHandlerConfiguration {
    ConsoleConfiguration settings;
    /// Rows take the colour of a text in them instead of their severity's.
    bool enableColorFiltering = false;
    bool lineNumbers = false;
    bool caseInsensitive = false;
    bool invertFilter = false;
    int maxMessageLen = 300;  ///< characters; below 0 there is no limit
    bool useMessageZoom = false;
    int zoomStart = 20, zoomLength = 200;
};

/// Makes a row show a message.
class ConsoleLineHandler {
public:
    explicit ConsoleLineHandler(std::shared_ptr<ConsoleLineHandlerConfiguration> settings)
        : settings(std::move(settings)) {}

    std::shared_ptr<const MessageList> buffer;
    void BindItem(platform::Elements::Label& row, size_t index) const;

private:
    std::string TextOf(const ConsoleMessage& message) const;
    Color ColorOf(const ConsoleMessage& message) const;

    std::shared_ptr<ConsoleLineHandlerConfiguration> settings;
};

}  // namespace Veltrane::TesterGUI
