#include "sdk/tester/OutputPanel.h"

#include "platform/files/Files.h"
#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/log/Log.h"
#include "sdk/tester/DateText.h"
#include "sdk/util/Application.h"

namespace Veltrane::TesterGUI {

/// The console's element: a bar with buttons above the list of messages.
class OutputPanel::Box : public VisualElement {
public:
    Box(OutputPanel& panel, bool hasAutoScroll)
        : VisualElement("Console"), list(panel.listView), hasAutoScroll(hasAutoScroll) {
        autoScroll->ValueChanged.Add([&panel](bool value) { panel.autoScroll = value; });
        more->Clicked.Add([&panel] {
            if (panel.showMore) {
                panel.showMore();
                panel.listView->ScrollTo(0);
            } else {
                Log::Error("[TesterGUI:GetConsoleTop] Console Foldout not enabled? Exception There is none.");
            }
        });
        clear->Clicked.Add([&panel] { panel.Clear(); });
    }

    void ShowFrame(bool value) {
        hasFrame = value;
        Changed();
    }

protected:
    void Connect(SceneObject& body) override {
        SetPartBody(*autoScroll, *body.FindChild("Top bar/Auto Scroll"));
        SetPartBody(*more, *body.FindChild("Top bar/More"));
        SetPartBody(*clear, *body.FindChild("Top bar/Clear"));
        SetPartBody(*list, *body.FindChild("Messages"));
    }
    void Disconnect() override {
        HidePart(*autoScroll);
        HidePart(*more);
        HidePart(*clear);
        HidePart(*list);
    }
    void Renew(SceneObject& body) override {
        VisualElement::Renew(body);
        autoScroll->SetShown(hasAutoScroll);
        body.FindChild("Filtered")->SetActive(hasFrame);
    }

private:
    std::shared_ptr<Toggle> autoScroll = std::make_shared<Toggle>("Auto Scroll", true);
    std::shared_ptr<Button> more = std::make_shared<Button>("More"),
                            clear = std::make_shared<Button>("Clear");
    std::shared_ptr<platform::Elements::VirtualList> list;
    bool hasAutoScroll, hasFrame = false;
};

OutputPanel::OutputPanel(Status displayStatus)
    : lineConfig(std::make_shared<ConsoleLineHandlerConfiguration>()),
      displayStatus(std::move(displayStatus)),
      lineHandler(lineConfig),
      listView(std::make_shared<platform::Elements::VirtualList>()) {
    auto node = TesterGUIConfigNode::Current();
    lineConfig->settings = node->console;
    lineConfig->maxMessageLen = node->console.maxMessageLen;
    auto limited = [&] {
        return std::make_shared<MessageList>(node->console.bufferLength, node->console.bufferRemoveChunk);
    };
    allMessages = limited();
    filteredMessages = limited();
    fileMessages = std::make_shared<MessageList>();
    filteredFileMessages = std::make_shared<MessageList>();
    content = std::make_shared<Box>(*this, node->displayConfiguration.showAutoScrollOnMain);
    SetListView(allMessages);
}

OutputPanel::~OutputPanel() { content->DisconnectAll(); }

VisualElementRef OutputPanel::GetVisualElement() const { return content; }

void OutputPanel::Setup() {
    if (TesterGUIConfigNode::Current()->generalConfiguration.disableTesterGUI) return;
    subscriptions.emplace_back(LogListeners::Add([this](const LogMessage& message) {
        auto type = message.isException                  ? LogType::Exception
                    : message.level == LogLevel::Error   ? LogType::Error
                    : message.level == LogLevel::Warning ? LogType::Warning
                                                         : LogType::Log;
        HandleLog(message.text, message.trace, type);
    }));
    if (!Core::BehaviourHost) return;
    subscriptions.emplace_back(Core::BehaviourHost->FrameUpdate().Add(this, &OutputPanel::OnUpdate));
    subscriptions.emplace_back(Core::BehaviourHost->ApplicationQuit().Add(this, &OutputPanel::Finish));
}

void OutputPanel::Teardown() {
    subscriptions.clear();
    Finish();
}

bool OutputPanel::IsVisible() const { return !container || container->IsActiveSelf(); }

void OutputPanel::SetVisible(bool value) {
    isVisible = value;
    if (container) container->SetActive(value);
}

// The list of messages

void OutputPanel::HandleLog(const std::string& message, const std::string& stackTrace, LogType type) {
    auto hasTrace = type == LogType::Exception && !stackTrace.empty();
    ConsoleMessage line{hasTrace ? message + '\n' + stackTrace : message, type, ++messageSequenceNumber};
    if (filtersEnabled && filter.ShouldDisplayMessage(line)) Keep(*filteredMessages, line);
    Keep(*allMessages, std::move(line));
    if (liveFeed) refreshRequested = true;
    if (autoScroll) scrollNeeded = true;
    if (logWriter.is_open() && logWriter) WriteLine(message);
}

void OutputPanel::Keep(MessageList& list, ConsoleMessage line) {
    auto lost = list.Add(std::move(line));
    if (&list == lineHandler.buffer.get()) listView->ForgetFirst(lost);
}

void OutputPanel::OnUpdate() {
    if (!isVisible) return;
    auto scrolls = std::exchange(scrollNeeded, false) && autoScroll;
    if (!std::exchange(refreshRequested, false)) return;
    if (scrolls) {
        listView->ScrollToEnd();
    } else {
        listView->Refresh();
    }
}

std::shared_ptr<const MessageList> OutputPanel::GetList() const { return lineHandler.buffer; }

void OutputPanel::SetListView(const Messages& list) {
    lineHandler.buffer = list;
    listView->SetItems([list] { return list->Count(); },
                       [this](Label& row, size_t index) { lineHandler.BindItem(row, index); });
    refreshRequested = true;
    scrollNeeded = autoScroll && liveFeed;
}

void OutputPanel::Clear() {
    allMessages->Clear();
    filteredMessages->Clear();
    Refresh();
}

bool OutputPanel::ClearHalf() {
    constexpr size_t Fewest = 30;
    if (allMessages->Count() < Fewest) return false;
    auto half = allMessages->Count() / 2;
    allMessages->RemoveOldest(half);
    if (lineHandler.buffer == allMessages) listView->ForgetFirst(half);
    Refresh();
    return true;
}

void OutputPanel::CopyToClipboard() const {
    std::string text;
    for (auto& line : *allMessages) text += line.message + "\n\n";
    EngineLog::Info("copied " + NumberText(allMessages->Count()));
    platform::Input::Current().SetClipboardText(std::move(text));
}

// Filtering the messages

void OutputPanel::SetFilters(std::vector<std::string> strings, bool isInverted) {
    if (lineConfig->caseInsensitive) {
        std::erase(strings, "");
        for (auto& text : strings) text = ToLower(text);
    }
    auto isAny = !strings.empty();
    filter.SetFilters(std::move(strings), isInverted);
    SetFilterEnabled(isAny);
}

void OutputPanel::SetFilterEnabled(bool value) {
    filtersEnabled = value;
    filter.ignoreCase = lineConfig->caseInsensitive;
    auto& source = liveFeed ? allMessages : fileMessages;
    if (!value) {
        DisplayStatus("Filters disabled. ");
        return SetListView(source);
    }
    auto& filtered = liveFeed ? filteredMessages : filteredFileMessages;
    Filter(*source, *filtered);
    SetListView(filtered);
    std::string texts;
    for (auto& text : filter.FilterStrings()) texts += (texts.empty() ? "" : ", ") + text;
    DisplayStatus(Format("Filtered {0} vs {1} ({2})", filtered->Count(), source->Count(), texts));
}

void OutputPanel::Filter(const MessageList& from, MessageList& to) const {
    to.Clear();
    for (auto& message : from) {
        if (filter.ShouldDisplayMessage(message)) to.Add(message);
    }
}

void OutputPanel::SetFrameVisible(bool visible) { content->ShowFrame(visible); }

// Recording and showing log files

void OutputPanel::WriteLine(std::string_view line) { logWriter << line << std::endl; }

void OutputPanel::StartRecordingLog(bool previous) {
    if (logWriter.is_open()) return DisplayStatus("Already in record");
    auto name = (previous ? "Log " : "Partial ") + LocalTimeText("%y-%m-%d %H-%M-%S") + ".log";
    Files::MakeFolder(Host::Application::PersistentDataPath());
    logWriter.open(Host::Application::PersistentDataPath() + "/" + name, std::ios::trunc | std::ios::binary);
    size_t written = previous ? allMessages->Count() : 0;
    if (previous) {
        for (auto& line : *allMessages) WriteLine(line.message);
    }
    if (!logWriter) {
        logWriter = {};
        return DisplayStatus("Could not write " + name);
    }
    DisplayStatus(Format("Wrote {0} messages to {1}, will carry on writing", written, name));
}

void OutputPanel::StopRecordingLog() {
    if (!logWriter.is_open()) return DisplayStatus("Was stopped already.");
    CloseLog();
    DisplayStatus("Stopped recording log.");
}

void OutputPanel::Finish() {
    if (!logWriter.is_open()) return;
    WriteLine("Log closed normally");
    CloseLog();
}

void OutputPanel::CloseLog() {
    auto isWhole = bool(logWriter);
    logWriter = {};
    if (!isWhole) Log::Error("The recording lacks its end: the disk has refused it.");
}

void OutputPanel::OpenFile(const std::string& path) {
    if (!Files::Exists(path)) return Log::Error("File not found: " + path);
    Log::Info("Opening file: " + path);
    std::ifstream file(path, std::ios::binary);
    if (!file) return Log::Error("File can't be read: " + path);
    fileMessages = std::make_shared<MessageList>();
    auto number = 0;
    for (std::string line; std::getline(file, line);) {
        if (line.ends_with('\r')) line.pop_back();
        fileMessages->Add({std::move(line), LogType::Log, ++number});
    }
    liveFeed = false;
    if (filtersEnabled) Filter(*fileMessages, *filteredFileMessages);
    SetListView(filtersEnabled ? filteredFileMessages : fileMessages);
}

void OutputPanel::StartLiveFeed() {
    liveFeed = true;
    // Filter again: the filter may have changed while a file was shown.
    if (filtersEnabled) Filter(*allMessages, *filteredMessages);
    SetListView(filtersEnabled ? filteredMessages : allMessages);
    DisplayStatus("Live feed started");
}

}  // namespace Veltrane::TesterGUI
