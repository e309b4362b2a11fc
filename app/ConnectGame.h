#pragma once

namespace platform {
class App;
}

/// Registers the types of the SDK and of the game. The game can't go on without the SDK: when its start
/// fails, the program ends. Make `Vendors` before the application, if the game is to have any.
void ConnectGame(platform::App& app);
