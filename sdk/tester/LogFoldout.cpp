#include "sdk/tester/LogFoldout.h"

#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "platform/elements/Bodies.h"
#include "sdk/tester/UIStyles.h"

namespace Veltrane::TesterGUI {
namespace {

/// A message with its time.
class LogRow : public Label {
public:
    LogRow(const std::string& message, std::string time)
        : Label(message, UIStyles::logRow), time(std::move(time)) {}

protected:
    void Renew(SceneObject& body) override {
        Label::Renew(body);
        platform::Elements::ShowText(body, "Time", time);
    }

private:
    std::string time;
};

}  // namespace

LogFoldout::LogFoldout(IElementFactory& factory, const std::string& name, bool startOpen)
    : Foldout("", UIStyles::subFoldout),
      factory(factory.weak_from_this()),
      headerFormat((name.empty() ? "Logs" : name) + " ({0})") {
    SetOpen(startOpen);
    SetOpacity(MinimumLogOpacity);
    auto clear = std::make_shared<Button>("Clear", UIStyles::smallButton);
    clear->Clicked.Add(this, &LogFoldout::Clear);
    SetHeader(clear);
    Clear();
}

void LogFoldout::RemoveLines() {
    Foldout::Clear();
    removedCount = 0;
    statusLabel = nullptr;
}

std::string LogFoldout::TimeText() const { return Format("{0:F2}s", Clock::Current().RealTime()); }

void LogFoldout::Clear() {
    RemoveLines();
    logCount = 0;
    SetText(Format(headerFormat, 0));
}

void LogFoldout::Log(const std::string& message) {
    ++logCount;
    AddLine(message);
    while (static_cast<int>(Children().size()) - (statusLabel ? 1 : 0) > std::max(capacity, 0)) {
        Remove(*Children()[statusLabel ? 1 : 0]);
        ++removedCount;
    }
    ShowRemoved();
    SetText(Format(headerFormat, logCount));
    Fade();
}

void LogFoldout::AddLine(const std::string& message) {
    if (logTimes) {
        Add(std::make_shared<LogRow>(message, TimeText()));
    } else {
        Add(std::make_shared<Label>(message, UIStyles::logLabel));
    }
}

void LogFoldout::ShowRemoved() {
    if (removedCount == 0) return;
    if (!statusLabel) {
        constexpr Color Grey{0.53f, 0.53f, 0.53f, 1};
        statusLabel = std::make_shared<Label>("", UIStyles::logLabel);
        statusLabel->SetFontSize(9);
        statusLabel->SetColor(Grey);
        Insert(0, statusLabel);
    }
    statusLabel->SetText(Format("{0} lines removed", removedCount));
}

void LogFoldout::Fade() {
    auto around = factory.lock();
    if (!around || !around->IsBranchExpanded()) return;
    opacity = 1;
    if (std::exchange(isFading, true)) return;  // the running fade continues from the new opacity
    EachFrame([this] {
        SetOpacity(opacity);
        opacity -= Clock::Current().Delta() * LogFadeSpeed;
        isFading = opacity > MinimumLogOpacity;
        return isFading;
    });
}

}  // namespace Veltrane::TesterGUI
