#pragma once

#include <memory>
#include <string>

#include "tests/game/town/Pilot.h"

namespace platform {
class App;
class Window;
}  // namespace platform

namespace Game {

/// Records how a mission was played, for people who change missions. AUTOPILOT_TRACE=1 prints where the
/// player was and what happened to him. AUTOPILOT_PICTURES=FOLDER saves what he saw every four seconds
/// and at the start of each step.
class Logbook {
public:
    explicit Logbook(App& app);
    ~Logbook();

    /// Call ten times a second.
    void Look(const std::string& mission, double seconds, int part, Pilot& pilot);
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
    float own = 0;  ///< the player's health
};

}  // namespace Game
