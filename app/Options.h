#pragma once

#include <functional>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "platform/render/Scenery.h"
#include "sdk/vendors/VendorBehaviour.h"

/// The options of the command line. `Help` describes them all.
struct Options {
    /// A simulated input of the player, for example a key. It happens at the beginning of the frame.
    struct Deed {
        int frame;
        std::function<void()> act;
    };

    struct Insets {
        int left = 0, top = 0, right = 0, bottom = 0;
    };

    bool wantsHelp = false;
    bool isHeadless = false;
    std::string scene = "Town";
    int width = 1280, height = 720;
    std::optional<Insets> safeArea;                   ///< simulates a notch: unusable pixels at each edge
    std::optional<platform::PictureQuality> quality;  ///< empty: chosen to fit the machine
    Veltrane::VendorBehaviour partner = Veltrane::VendorBehaviour::Usual;
    bool isDevelopmentBuild = false;
    bool isOffline = false;     ///< simulates a device without a network
    std::string server;         ///< IP address of the master server; empty: as set in the scene
    std::string certificate;    ///< file with a certificate for https to localhost, or empty
    std::optional<int> frames;  ///< empty: runs until the player quits
    std::string screenshot;     ///< file for a picture of the last frame, or empty
    std::vector<Deed> deeds;    ///< in the order of their frames

    static const char* const Help;
    static Options Read(std::span<char*> arguments);  ///< throws OptionError
};

class OptionError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};
