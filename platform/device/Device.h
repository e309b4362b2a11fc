#pragma once

#include <string>

#include "platform/core/Reachable.h"
#include "platform/core/Signal.h"

namespace platform {

enum class Reachability { None, MobileNetwork, LocalNetwork };

/// What a program says about itself when it creates its App.
struct ProgramFacts {
    std::string name, maker;          ///< to show to people
    std::string packageId;            ///< for example "com.example.game"
    std::string version;              ///< numbers with dots between them, for example "1.4"
    bool isDevelopmentBuild = false;  ///< true: for developers and testers; false: a release
};

/// Facts about the device. Tests can set them as they like.
struct DeviceFacts {
    std::string language = "en";  ///< two-letter code, or three letters for languages that have none
    std::string region = "US";    ///< two-letter code of the country
    std::string model;
    std::string system;  ///< name and version of the operating system, to show to people
    std::string deviceId;
    std::string installer;     ///< package name of the store that installed the program; can be empty
    bool isBatchMode = false;  ///< runs without a window
    Reachability reachability = Reachability::LocalNetwork;
};

/// The device that the program runs on, and the program's identity and state on it.
class Device : public Reachable<Device> {
public:
    Device(DeviceFacts facts, ProgramFacts program) : facts(std::move(facts)), program(std::move(program)) {}
    /// Reads the facts of this machine. Its `deviceId` is different for each package id.
    static DeviceFacts ReadFacts(const std::string& packageId);
    static Reachability ReadReachability();  ///< the current connection; doesn't update `facts`

    DeviceFacts facts;
    ProgramFacts program;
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
