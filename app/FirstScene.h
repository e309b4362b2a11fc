#pragma once

#include <string>

namespace platform {
class App;
}

/// Loads the first scene once the SDK runs: scenes expect its windows, sounds and texts from their first
/// frame on. While the SDK still starts, for example because its configuration waits for remote values, the
/// scene "Waiting" is shown. Returns false if a scene can't be loaded now. If loading fails later, the
/// program ends.
bool OpenFirstScene(platform::App& app, const std::string& name);
