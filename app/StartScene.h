#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/Math.h"
#include "platform/scene/Component.h"
#include "sdk/core/BackRequest.h"
#include "sdk/ui/StandardWindow.h"

namespace Veltrane::Audio {
class ICoreAudioSource;
}

/// The car of the start scene. It turns slowly, and a button changes its colour.
class TurningCar : public platform::Component {
public:
    static void Describe(platform::TypeBuilder<TurningCar>& type);

    /// Colours of the paint, in the order in which ShowNextColor() shows them.
    std::vector<platform::Color> colors;
    float speed = 30;  ///< degrees per second

    void ShowNextColor();
    void OnFrame() override;

private:
    static platform::Routine FadeTo(TurningCar& car, platform::Color target);

    size_t shown = 0;
    platform::Routine fading;
};

/// Shows the loading window until the SDK has started. Then it opens the scene's windows.
class Opening : public platform::Component {
public:
    static void Describe(platform::TypeBuilder<Opening>& type);

    std::vector<std::string> windows;  ///< keys of the windows to open, from back to front
    std::string music;                 ///< key of the music that plays until the scene ends

    void OnStart() override { StartRoutine(Open(*this)); }
    void OnDestroy() override;

private:
    std::shared_ptr<Veltrane::Audio::ICoreAudioSource> playing;
    static platform::Routine Open(Opening& opening);
};

/// The main window of the start scene. Its back key asks whether to leave the program.
class HomeWindow : public Veltrane::UI::StandardWindow, public Veltrane::UI::IBackRequestHandler {
public:
    static void Describe(platform::TypeBuilder<HomeWindow>& type);

    void ProcessBackRequest() override;
    static void AskToLeave();
    static void Leave();
    static void GoOut();  ///< loads the scene "Drive"
    static void ShowNextLanguage();
    static void SwitchMusic();
};

/// Returns to the start scene when the back key is pressed.
class WayBack : public platform::Component {
public:
    void OnFrame() override;
};

void RegisterStartTypes(platform::TypeRegistry& types);
