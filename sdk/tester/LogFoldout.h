#pragma once

#include "sdk/core/TesterContract.h"

namespace Veltrane::TesterGUI {

/// A foldout with the latest messages. It becomes opaque with each new message, then slowly fades again.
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
    virtual std::string TimeText() const;  ///< the time that is shown with each message
    void RemoveLines();

private:
    void AddLine(const std::string& message);
    void ShowRemoved();
    void Fade();

    /// The section's factory. It tells whether the section is open: otherwise, new messages start no fade.
    std::weak_ptr<IElementFactory> factory;
    std::string headerFormat;
    std::shared_ptr<Label> statusLabel;  ///< shows how many messages were removed; null if none were
    int logCount = 0, removedCount = 0, capacity = 10;
    bool logTimes = true, isFading = false;
    float opacity = MinimumLogOpacity;
};

}  // namespace Veltrane::TesterGUI
