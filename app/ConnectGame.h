#pragma once

namespace platform {
class App;
}

/// Registers the types of the SDK and of the game, and starts the SDK with the first scene. If this start
/// fails, the program ends, because the game needs the SDK. To simulate the vendors' kits, create a
/// `Vendors` object before the App.
void ConnectGame(platform::App& app);
