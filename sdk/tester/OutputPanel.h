#pragma once

#include <fstream>

#include "platform/core/LogListeners.h"
#include "platform/elements/VirtualList.h"
#include "sdk/core/TesterContract.h"
#include "sdk/tester/ConsoleLineHandler.h"
#include "sdk/tester/ConsoleMessageFilter.h"

namespace Veltrane::TesterGUI {

/// The console of the tester overlay. It keeps the messages of the engine's log, shows and filters them, and
/// can record them into a file. It can also show such a file. The rows are updated at most once per frame,
/// and only while the console is visible.
class OutputPanel {
public:
    using Status = std::function<void(const std::string&)>;
    explicit OutputPanel(Status displayStatus = nullptr);
    ~OutputPanel();

    void Setup();     ///< starts receiving log messages, unless the overlay is disabled
    void Teardown();  ///< stops receiving log messages and closes an open recording

    VisualElementRef GetVisualElement() const;
    const platform::Elements::VirtualList& ListView() const { return *listView; }
    bool IsVisible() const;
    void SetVisible(bool value);
    void SetConsoleContainer(SceneObject& element) { container = &element; }
    void OnVisibilityChanged(bool visible) { isVisible = visible; }
    /// Opens or closes the "Console" section; empty if there is no such section.
    std::function<void()> showMore;

    bool autoScroll = true;  ///< scrolls to each new message
    const std::shared_ptr<ConsoleLineHandlerConfiguration> lineConfig;

    void HandleLog(const std::string& message, const std::string& stackTrace, LogType type);
    void OnUpdate();
    void Refresh() { refreshRequested = true; }
    void RefreshItems() { listView->Refresh(); }

    void Clear();
    bool ClearHalf();  ///< removes the older half; returns false if there are fewer than 30 messages
    void CopyToClipboard() const;
    std::shared_ptr<const MessageList> GetList() const;  ///< the messages that are shown

    // Filtering the messages
    void SetFilters(std::vector<std::string> strings, bool isInverted);
    void SetFilterEnabled(bool value);
    void SetFrameVisible(bool visible);  ///< shows a frame as a sign that the messages are filtered

    // Recording and showing log files
    /// Writes all new messages into a new file. If `previous` is true, the file starts with the messages that
    /// the console already contains.
    void StartRecordingLog(bool previous);
    bool IsRecording() const { return logWriter.is_open(); }
    void StopRecordingLog();
    void Finish();  ///< closes the recorded file, if one is open; called when the application quits
    void OpenFile(const std::string& path);
    void StartLiveFeed();                     ///< shows the current messages again after OpenFile()
    bool IsLive() const { return liveFeed; }  ///< false while the console shows a file

private:
    class Box;
    using Messages = std::shared_ptr<MessageList>;

    void SetListView(const Messages& list);
    void Filter(const MessageList& from, MessageList& to) const;
    void DisplayStatus(const std::string& message) const {
        if (displayStatus) displayStatus(message);
    }
    void Keep(MessageList& list, ConsoleMessage line);
    void WriteLine(std::string_view line);
    void CloseLog();

    Status displayStatus;
    Messages allMessages, filteredMessages, fileMessages, filteredFileMessages;
    ConsoleLineHandler lineHandler;
    ConsoleMessageFilter filter;
    std::shared_ptr<platform::Elements::VirtualList> listView;
    std::shared_ptr<Box> content;
    Ref<SceneObject> container;
    std::ofstream logWriter;
    int messageSequenceNumber = 0;
    bool liveFeed = true, filtersEnabled = false, isVisible = true;
    bool scrollNeeded = false, refreshRequested = false;
    std::vector<ScopedConnection> subscriptions;
};

}  // namespace Veltrane::TesterGUI
