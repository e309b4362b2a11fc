#pragma once

#include <memory>
#include <string>

#include "tests/game/town/Pilot.h"

namespace platform {
class App;
class Window;
}  // namespace platform

namespace Game {

/// What whoever changes missions wants to know of one that was played. AUTOPILOT_TRACE=1 tells where the
/// pilot was and what happened to him, AUTOPILOT_PICTURES=FOLDER shows what he saw every four seconds and as
/// each step begins.
class Logbook {
public:
    explicit Logbook(App& app);
    ~Logbook();

    void Look(const std::string& mission, double seconds, int part, Pilot& pilot);  ///< ten times a second
    bool HasCamera() const { return window != nullptr; }
    void Photograph(const std::string& mission, double seconds, int part);

private:
    void TellPlace(double seconds, int part, Pilot& pilot) const;
    void TellOthers(const Pilot& pilot) const;
    void TellTraffic() const;
    void TellCrash(double seconds);

    std::unique_ptr<Window> window;
    std::string folder;
    bool isTraced;
    int looks = 0, carHealth = 0, seenPart = -1;
    float own = 0;  ///< health
};

}  // namespace Game
