#pragma once

#include <string>

#include "platform/core/Reachable.h"
#include "platform/core/Signal.h"

namespace platform {

enum class Reachability { None, MobileNetwork, LocalNetwork };

/// What the program is told about the device and itself. All of it can be set by a test.
struct DeviceFacts {
    std::string language = "en";  ///< two-letter code; three letters where there is none
    std::string region = "US";    ///< two-letter code
    std::string model;
    std::string system;  ///< operating system and version, for people
    std::string deviceId;
    std::string appVersion = "1.0";
    std::string appId = "com.veltrane.game";
    std::string installer;     ///< the store that installed it, empty when none did
    bool isBatchMode = false;  ///< runs without a window
    Reachability reachability = Reachability::LocalNetwork;
};

class Device : public Reachable<Device> {
public:
    explicit Device(DeviceFacts facts) : facts(std::move(facts)) {}
    static DeviceFacts ReadFacts();          ///< of the machine that it runs on
    static Reachability ReadReachability();  ///< now; whoever keeps `facts` up to date asks again

    DeviceFacts facts;
    bool isPaused = false, hasFocus = true;  ///< the program
    Signal<bool> PauseChanged;
    Signal<bool> FocusChanged;
    Signal<> Quitting;
    Signal<> Vibrating;  ///< the game wants it to, once; what can't doesn't listen

    /// Shows a page in the player's browser. Other addresses than http and https are refused: they could
    /// start any program.
    bool OpenWebAddress(const std::string& address);
    Signal<const std::string&> OpeningWebAddress;  ///< for who has a browser
};

}  // namespace platform
