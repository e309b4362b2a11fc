#pragma once

#include <fstream>

#include "platform/core/LogListeners.h"
#include "platform/elements/VirtualList.h"
#include "sdk/core/TesterContract.h"
#include "sdk/tester/ConsoleLineHandler.h"
#include "sdk/tester/ConsoleMessageFilter.h"

namespace Veltrane::TesterGUI {

/// The console: keeps what the engine logs, shows it or a file of an earlier run, filtered or not, and
/// records it to a file. However many messages arrive, its rows are renewed once a frame, and only while it
/// is seen.
class OutputPanel {
public:
    using Status = std::function<void(const std::string&)>;
    explicit OutputPanel(Status displayStatus = nullptr);
    ~OutputPanel();

    void Setup();     ///< begins to listen
    void Teardown();  ///< and ends, with an open recording

    VisualElementRef GetVisualElement() const;
    const platform::Elements::VirtualList& ListView() const { return *listView; }
    bool IsVisible() const;
    void SetVisible(bool value);
    void SetConsoleContainer(SceneObject& element) { container = &element; }
    void OnVisibilityChanged(bool visible) { isVisible = visible; }
    std::function<void()> showMore;  ///< opens the "Console" section, when there is one

    bool autoScroll = true;  ///< follows the newest row
    const std::shared_ptr<ConsoleLineHandlerConfiguration> lineConfig;

    void HandleLog(const std::string& message, const std::string& stackTrace, LogType type);
    void OnUpdate();
    void Refresh() { refreshRequested = true; }
    void RefreshItems() { listView->Refresh(); }

    void Clear();
    bool ClearHalf();  ///< false when there are too few
    void CopyToClipboard() const;
    std::shared_ptr<const MessageList> GetList() const;  ///< what is shown

    // Filters
    void SetFilters(std::vector<std::string> strings, bool isInverted);
    void SetFilterEnabled(bool value);
    void SetFrameVisible(bool visible);

    // Files
    void StartRecordingLog(bool previous);  ///< with what came before, when asked
    bool IsRecording() const { return logWriter.is_open(); }
    void StopRecordingLog();
    void Finish();  ///< the program ends
    void OpenFile(const std::string& path);
    void StartLiveFeed();
    bool IsLive() const { return liveFeed; }  ///< false while it shows a file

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
