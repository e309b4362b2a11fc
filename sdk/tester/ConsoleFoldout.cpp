/*
 * Fills two sections of the tester overlay: one with the console's settings, one for recording and
 * reopening log files. Controls change the console or its shared line configuration, and then have
 * it filter or redraw its rows. Starting values are applied by hand while a section is built,
 * because the handlers run only on later changes. The log section takes the state of its buttons
 * from the console, and lists the files that exist when it is filled.
 */
#include "sdk/tester/ConsoleFoldout.h"

#include <algorithm>
#include <filesystem>

#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/core/Core.h"
#include "sdk/tester/ConsoleFilters.h"
#include "sdk/tester/DateText.h"
#include "sdk/tester/OutputPanel.h"
#include "sdk/tester/TesterGUIService.h"
#include "sdk/tester/UIStyles.h"
#include "sdk/util/Application.h"

namespace Veltrane::TesterGUI {

using Rows = ElementFactoryExtensions;

void ConsoleFoldout::FillContent(IElementFactory& factory) {
    auto service = Core::GetService<TesterGUIService>();
    // Without the service the section stays empty, and DocumentBinding leaves out sections that
    // have no children.
    if (!service) return;
    auto& console = service->Console();
    Rows::AddToggle(factory, "Show console", console.IsVisible(),
                    [&console](bool value) { console.SetVisible(value); });
    AddClearing(factory, *service);
    Rows::AddToggle(factory, "Auto scroll", true, [&console](bool value) { console.autoScroll = value; });
    AddFilters(factory, console);
    AddZoom(factory, console);
    console.Refresh();
}

void ConsoleFoldout::AddClearing(IElementFactory& factory, TesterGUIService& service) {
    // The handlers of these buttons hold a reference to the service, so it must outlive them.
    Rows::AddButton(factory, "Clear", [&service] {
        service.Console().Clear();
        service.DisplayStatus("Cleared console");
    });
    Rows::AddButton(factory, "Clear half of messages", [&service] {
        auto isCleared = service.Console().ClearHalf();
        service.DisplayStatus(isCleared ? "Cleared half of messages" : "Not enough messages");
    });
    Rows::AddButton(factory, "Copy to clipboard", [&service] {
        service.Console().CopyToClipboard();
        service.DisplayStatus("Copied Console to Clipboard");
    });
}

void ConsoleFoldout::AddFilters(IElementFactory& factory, OutputPanel& console) {
    // The filters and the handlers below share this one object with the console, so a change made
    // by any of them is seen by the others.
    auto config = console.lineConfig;
    auto texts = std::make_shared<StringFilter>(factory, config, "Text match");
    // Captures `texts` as a plain pointer, because `texts` will own a copy of this function: with a shared
    // pointer, it would keep itself alive.
    auto update = [&console, texts = texts.get()] { UpdateFilters(console, *texts); };

    config->lineNumbers = BoolParam("Line numbers").Value();
    auto numbers = factory.GetToggle("Line numbers", "Line numbers", nullptr, false);
    numbers->ValueChanged.Add([config, update](bool value) {
        config->lineNumbers = value;
        BoolParam("lineNumbers").SetValue(value);
        update();
    });
    factory.Add(numbers);
    auto cases = factory.GetToggle("Case insensitive", "filterCase", nullptr, false);
    // The handler is added after the toggle was made and so misses its starting value, which is
    // copied here.
    config->caseInsensitive = cases->Value();
    cases->ValueChanged.Add([config, update](bool value) {
        config->caseInsensitive = value;
        update();
    });
    factory.Add(cases);
    Rows::AddToggle(factory, "Exclude (invert)", false, [config, update](bool value) {
        config->invertFilter = value;
        update();
    });

    auto colors = std::make_shared<ColorSubFilter>(factory, config);
    // Replaces the value that ColorSubFilter has set in the configuration, and redraws the rows.
    // The filter is held by a plain pointer for the same reason as `texts` above.
    auto color = [&console, colors = colors.get()] {
        console.lineConfig->enableColorFiltering = !colors->CurrentFilter().empty();
        console.RefreshItems();
    };
    // The toggles must exist before color() runs, because building them also brings the enabled
    // flags of the configuration up to date.
    factory.Add(colors->GetVisualElement());
    colors->onChanged.Add(color);
    color();
    factory.Add(texts->GetVisualElement());
    texts->onChanged.Add(update);
    // Applies the starting state once all controls exist. Later calls come from the handlers.
    update();
}

void ConsoleFoldout::UpdateFilters(OutputPanel& console, const StringFilter& texts) {
    auto filter = texts.CurrentFilter();
    // The frame tells the tester that text filters are active. This must be checked before the
    // next line moves the texts away.
    console.SetFrameVisible(!filter.empty());
    console.SetFilters(std::move(filter), console.lineConfig->invertFilter);
    console.RefreshItems();
}

void ConsoleFoldout::AddZoom(IElementFactory& factory, OutputPanel& console) {
    constexpr float Shortest = 10;
    auto config = console.lineConfig;
    // The handlers need the stored values long after this method has returned, so they share
    // ownership of them.
    auto storedStart = std::make_shared<FloatParam>("zoomFrom", 20);
    auto storedLength = std::make_shared<FloatParam>("zoomTo", 200);
    // The console counts whole characters, so fractions are cut off: 20.7 becomes 20. The stored
    // value keeps its fraction.
    config->zoomStart = static_cast<int>(storedStart->Value());
    config->zoomLength = static_cast<int>(storedLength->Value());

    auto zoom = Rows::AddSubFactory(factory, "Substring zoom");
    Rows::AddToggle(*zoom, "Enabled", false, [&console](bool value) {
        console.lineConfig->useMessageZoom = value;
        console.RefreshItems();
    });
    auto start = zoom->GetSlider("〖    Start", 0, 160, storedStart->Value());
    auto length = zoom->GetSlider("       Len    〗", 20, 300, storedLength->Value());
    start->ValueChanged.Add([&console, storedStart](float value) {
        console.lineConfig->zoomStart = static_cast<int>(value);
        storedStart->SetValue(value);
        console.RefreshItems();
    });
    length->ValueChanged.Add(
        [&console, storedLength, start = start.get(), length = length.get()](float value) {
            if (value < start->Value() + Shortest) return length->SetValue(start->Value() + Shortest);
            console.lineConfig->zoomLength = static_cast<int>(value);
            storedLength->SetValue(value);
            console.RefreshItems();
        });
    zoom->Add(start);
    zoom->Add(length);
}

// Recording and showing log files

void ConsoleLogReplayFoldout::Describe(TypeBuilder<ConsoleLogReplayFoldout>& type) {
    type.With(DefaultVisibilityAttribute{false});
}

namespace {

// Finds the log files in the application's data folder and all folders below it. Errors end the
// search without an exception, so a missing folder gives an empty list. The extension must match
// exactly: "a.log" is found, but "a.LOG" and "a.log.txt" are not.
std::vector<std::filesystem::path> LogFiles() {
    namespace fs = std::filesystem;
    std::vector<fs::path> files;
    std::error_code problem;
    constexpr auto Options = fs::directory_options::skip_permission_denied;
    fs::recursive_directory_iterator at(Host::Application::PersistentDataPath(), Options, problem), end;
    for (; !problem && at != end; at.increment(problem)) {
        // Has its own error code, so that a file whose type can't be read is skipped without
        // ending the whole search.
        std::error_code unknown;
        if (at->path().extension() == ".log" && at->is_regular_file(unknown)) files.push_back(at->path());
    }
    // Directories are read in no particular order, so sorting gives the tester a stable list.
    std::ranges::sort(files);
    return files;
}

}  // namespace

void ConsoleLogReplayFoldout::FillContent(IElementFactory& factory) {
    auto service = Core::GetService<TesterGUIService>();
    if (!factory.Foldout() || !service) return;
    auto& console = service->Console();
    Rows::AddLabel(factory, "Record control");
    // The buttons start without handlers, because these need showRecording, which in turn needs
    // the buttons.
    auto save = factory.GetButton("Save current and record", nullptr);
    auto record = factory.GetButton("Record from now on", nullptr);
    auto stop = factory.GetButton("Stop and back to live", nullptr);
    auto mark = factory.GetButton("Log a marker", [] {
        EngineLog::Info("[Manual log marker placed] " + LocalTimeText("%Y-%m-%d %H:%M:%S"));
    });
    auto live = factory.GetButton("Switch to live console", [&console] { console.StartLiveFeed(); });
    save->SetTemplate(UIStyles::confirmButton);
    record->SetTemplate(UIStyles::confirmButton);
    live->SetTemplate(UIStyles::cancelButton);
    // Plain pointers, because the buttons own handlers that contain this function. With shared
    // pointers, the buttons would keep each other alive.
    auto showRecording = [save = save.get(), record = record.get(), stop = stop.get(),
                          mark = mark.get()](bool isRecording) {
        save->SetEnabled(!isRecording);
        record->SetEnabled(!isRecording);
        stop->SetEnabled(isRecording);
        mark->SetEnabled(isRecording);
    };
    auto start = [&console, showRecording](bool withHistory) {
        console.StartRecordingLog(withHistory);
        // Asks the console instead of assuming success: if recording could not start, the start
        // buttons stay usable and nothing is logged.
        showRecording(console.IsRecording());
        if (console.IsRecording()) EngineLog::Info("Started writing log");
    };
    save->Clicked.Add([start] { start(true); });
    record->Clicked.Add([start] { start(false); });
    stop->Clicked.Add([&console, showRecording] {
        // Recording ends before the console goes back to live messages, and the start buttons
        // become usable again.
        console.StopRecordingLog();
        console.StartLiveFeed();
        showRecording(false);
    });
    // A recording may already be running when the section is filled, so the buttons must not
    // assume that there is none.
    showRecording(console.IsRecording());
    live->SetEnabled(!console.IsLive());
    for (auto& button : {save, record, stop, mark, live}) factory.Add(button);

    // Nine files are listed in an open foldout, ten in a closed one. A name longer than 20 bytes
    // gets the smaller font.
    constexpr size_t Many = 10, LongName = 20;
    auto list = Rows::AddSubFactory(factory, "Log files");
    // The list is read only once, so a log that is recorded later appears when the section is
    // filled again.
    auto files = LogFiles();
    for (auto& file : files) {
        auto name = file.filename().string();
        // The path is copied, because the list of files ends with this method. Opening a file
        // leaves the live feed, so the button that leads back to it is enabled.
        auto open = Rows::AddButton(*list, name, [service, live = live.get(), path = file.string()] {
            service->DisplayStatus("Loading " + path);
            service->Console().OpenFile(path);
            live->SetEnabled(true);
        });
        open->SetFontSize(name.size() > LongName ? 9 : 11);
    }
    Rows::AddLabel(
        *list, Format("Found {0} *.log files in {1}", files.size(), Host::Application::PersistentDataPath()));
    list->SetExpanded(files.size() < Many);
}

void RegisterConsoleFoldout(TypeRegistry& types) {
    types.Add<ConsoleFoldout, ITesterGUIFoldout>("Veltrane.TesterGUI.ConsoleFoldout");
    types.Add<ConsoleLogReplayFoldout, ITesterGUIFoldout>("Veltrane.TesterGUI.ConsoleLogReplayFoldout");
}

}  // namespace Veltrane::TesterGUI
