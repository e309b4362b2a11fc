/*
 * Turns a stored message into the text and colour of a console row. BindItem() looks up the
 * message and sets both on the row, reading the shared configuration anew on each call, so a
 * changed setting shows once a row is bound again.
 */
#include "sdk/tester/ConsoleLineHandler.h"

#include "platform/core/Text.h"
#include "sdk/log/Log.h"
#include "sdk/tester/UIStyles.h"

namespace Veltrane::TesterGUI {
namespace {

/// Returns the byte index after the given number of characters, at most the text's size.
size_t IndexAfter(std::string_view text, int characters, size_t from = 0) {
    while (characters-- > 0 && from < text.size()) NextCodePoint(text, from);
    // The first two characters of "äbc" end at byte 3, because "ä" takes two bytes in UTF-8.
    return from;
}

}  // namespace

void ConsoleLineHandler::BindItem(platform::Elements::Label& row, size_t index) const {
    // A bad index is logged, and the row keeps its former content.
    if (!buffer || index >= buffer->Count()) {
        Log::ErrorFormat("requested index {0} is larger than {1}", index, buffer ? buffer->Count() : 0);
        return;
    }
    auto& message = (*buffer)[index];
    auto text = TextOf(message);
    row.SetText(settings->lineNumbers ? NumberText(message.sequenceNumber) + " " + text : text);
    row.SetColor(ColorOf(message));
}

std::string ConsoleLineHandler::TextOf(const ConsoleMessage& message) const {
    std::string_view text = message.message;
    // The zoom replaces the length limit. With start 20 and length 200, a message of 50 characters
    // shows its last 30, and one of 15 shows empty brackets.
    if (settings->useMessageZoom) {
        auto start = IndexAfter(text, settings->zoomStart);
        auto end = IndexAfter(text, settings->zoomLength, start);
        return "〖  " + std::string(text.substr(start, end - start)) + " 〗";
    }
    auto most = settings->maxMessageLen;
    // A negative limit needs its own case, since IndexAfter() would return 0 for it and cut off
    // everything. With a limit of 300, only messages from 301 characters on are trimmed.
    auto end = most < 0 ? text.size() : IndexAfter(text, most);
    return end < text.size() ? std::string(text.substr(0, end)) + " (log trimmed)" : message.message;
}

Color ConsoleLineHandler::ColorOf(const ConsoleMessage& message) const {
    if (settings->enableColorFiltering) {
        auto cased = [&](const std::string& text) {
            return settings->caseInsensitive ? ToLower(text) : text;
        };
        auto text = cased(message.message);
        for (auto& filter : settings->settings.colorFilters) {
            if (filter.enabled && text.find(cased(filter.filterString)) != text.npos) return filter.color;
        }
        return UIStyles::dimColor;
    }
    switch (message.type) {
        case LogType::Warning:
            return UIStyles::warningColor;
        case LogType::Error:
            return UIStyles::errorColor;
        case LogType::Exception:
            return UIStyles::exceptionColor;
        // Covers Log and Assert.
        default:
            return UIStyles::normalColor;
    }
}

}  // namespace Veltrane::TesterGUI
