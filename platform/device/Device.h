#pragma once

#include <string>

#include "platform/core/Reachable.h"
#include "platform/core/Signal.h"

namespace platform {

enum class Reachability { None, MobileNetwork, LocalNetwork };

/// Facts about the device and the application. Tests can set them as they like.
struct DeviceFacts {
    std::string language = "en";  ///< two-letter code, or three letters for languages that have none
    std::string region = "US";    ///< two-letter code of the country
    std::string model;
    std::string system;  ///< name and version of the operating system, to show to people
    std::string deviceId;
    std::string appVersion = "1.0";
    std::string appId = "com.veltrane.game";
    std::string installer;     ///< package name of the store that installed the application; can be empty
    bool isBatchMode = false;  ///< runs without a window
    Reachability reachability = Reachability::LocalNetwork;
};

/// The device that the application runs on, and the state of the application on it.
class Device : public Reachable<Device> {
public:
    explicit Device(DeviceFacts facts) : facts(std::move(facts)) {}
    static DeviceFacts ReadFacts();          ///< reads the facts of this machine
    static Reachability ReadReachability();  ///< the current connection; doesn't update `facts`

    DeviceFacts facts;
    bool isPaused = false, hasFocus = true;  ///< isPaused: while the window is minimized
    Signal<bool> PauseChanged;
    Signal<bool> FocusChanged;
    Signal<> Quitting;
    Signal<> Vibrating;  ///< call Raise() to make the device vibrate once

    /// Shows a page in the player's browser. Only opens http and https addresses, because others could start
    /// any program. Returns false if the address was refused.
    bool OpenWebAddress(const std::string& address);
    Signal<const std::string&> OpeningWebAddress;  ///< raised for a valid address; the window opens it
};

}  // namespace platform
