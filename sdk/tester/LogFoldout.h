#pragma once

#include "sdk/core/TesterContract.h"

namespace Veltrane::TesterGUI {

/// It lights up with each message, and sinks back.
class LogFoldout : public Foldout, public Foldouts::ILogFoldout {
public:
    static constexpr float MinimumLogOpacity = 0.7f;
    static constexpr float LogFadeSpeed = 0.6f;  ///< opacity per second
    static constexpr auto LeftArrow = "← ", RightArrow = "→ ";

    LogFoldout(IElementFactory& factory, const std::string& name, bool startOpen = false);

    bool LogTimes() const override { return logTimes; }
    void SetLogTimes(bool value) override { logTimes = value; }
    int Capacity() const override { return capacity; }
    void SetCapacity(int value) override { capacity = value; }
    void Log(const std::string& message) override;
    void Clear() override;
    void LogIncoming(const std::string& message) override { Log(LeftArrow + message); }
    void LogSent(const std::string& message) override { Log(RightArrow + message); }
    VisualElementRef GetVisualElement() override { return shared_from_this(); }

protected:
    virtual std::string TimeText() const;  ///< before a line
    void RemoveLines();

private:
    void AddLine(const std::string& message);
    void ShowRemoved();
    void Fade();

    std::weak_ptr<IElementFactory> factory;  ///< nothing is seen while that is closed
    std::string headerFormat;
    std::shared_ptr<Label> statusLabel;  ///< how many lines are gone
    int logCount = 0, removedCount = 0, capacity = 10;
    bool logTimes = true, isFading = false;
    float opacity = MinimumLogOpacity;
};

}  // namespace Veltrane::TesterGUI
