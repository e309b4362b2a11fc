#pragma once

#include <functional>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "platform/render/Scenery.h"
#include "sdk/vendors/VendorBehaviour.h"

/// What the program was started with. `Help` lists it all.
struct Options {
    /// What a player would do, in the frame before which it happens.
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
    std::optional<Insets> safeArea;                   ///< from the edges of the window
    std::optional<platform::PictureQuality> quality;  ///< none: as fits the machine
    Veltrane::VendorBehaviour partner = Veltrane::VendorBehaviour::Usual;
    bool isOffline = false;     ///< whatever the device's networks are
    std::string server;         ///< the master server's address, empty for the scene's own
    std::string certificate;    ///< of this machine's own servers: a file, empty for none
    std::optional<int> frames;  ///< none: until the player quits
    std::string screenshot;     ///< a file, empty for none
    std::vector<Deed> deeds;    ///< in the order of their frames

    static const char* const Help;
    static Options Read(std::span<char*> arguments);  ///< throws OptionError
};

class OptionError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};
