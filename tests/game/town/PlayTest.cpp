/*
 * Lets scenes run for a minute or longer of the game's clock and checks that they hold up: a
 * player who presses keys at random, cars at a traffic light, and the traffic of a whole city.
 * Each test begins with Open, which starts the scene and empties the log. The destructor of the
 * fixture then expects that no error was logged since.
 */
#include <map>
#include <random>

#include "game/world/bots/TrafficCar.h"
#include "game/world/bots/TrafficController.h"
#include "game/world/city/CityMap.h"
#include "game/world/city/TrafficLights.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleEnter.h"
#include "platform/input/Input.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

/// Somebody at the keys who knows no better.
class PlayTest : public TownTest {
protected:
    ~PlayTest() override { EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty()); }
    using TownTest::Pass;
    // The using line above is needed, since this overload would otherwise hide the one for
    // durations that it calls.
    void Pass(float seconds) { Pass(std::chrono::duration<double>(seconds)); }
    // A failed ASSERT leaves only this function, so tests call it within ASSERT_NO_FATAL_FAILURE
    // to stop as well.
    void Open(const std::string& scene) {
        ASSERT_TRUE(app.Start(scene));
        Pass(1);
        log.Clear();  // the program's own windows are not known here
    }
    static void Hold(Key key, bool isDown) {
        auto& keys = Input::Current();
        // Only changes are sent, so a key that stays down over several steps is not pressed again.
        if (isDown == keys.IsDown(key)) return;
        isDown ? keys.Press(key) : keys.Release(key);
    }

    static Vector3 NearestVehicle(const Vector3& place) {
        Vector3 nearest;
        auto least = std::numeric_limits<float>::infinity();
        for (auto zone : World::Current().FindAll<VehicleEnter>()) {
            auto away = (zone->Owner().Position() - place).Length();
            if (away >= least) continue;
            least = away;
            nearest = zone->Owner().Position();
        }
        return nearest;
    }
};

/// PLAY_MINUTES lets it play longer than the tests have time for.
TEST_F(PlayTest, WhoeverWalksDrivesAndJumpsOutAtRandomIsNeverCaught) {
    ASSERT_NO_FATAL_FAILURE(Open("Cars"));
    auto minutes = std::getenv("PLAY_MINUTES");
    auto end = Clock::Current().Time() + 60 * (minutes ? std::atoi(minutes) : 1);
    // The fixed seed gives the same row of numbers in each run, which helps to repeat a failure.
    std::mt19937 chance(3);
    int rides = 0;
    auto player = Player::Instance->Get();
    for (bool wasInside = false; Clock::Current().Time() < end && player->healthModule->currentHealth > 0;) {
        auto isInside = PlayerInteraction::PlayerInVehicle();
        // Counts only the change from outside to inside, not each step of a ride.
        rides += isInside && !wasInside;
        wasInside = isInside;
        auto place = player->Owner().Position();
        ASSERT_GT(place.y, -1) << place.x << ' ' << place.z;
        ASSERT_LT(place.Length(), 500);

        auto goal = isInside ? Vector3{} : NearestVehicle(place);
        // The goal as he sees it: x to his right, z ahead. On foot it is the nearest vehicle, in a
        // car the middle of the scene, to which he steers back from beyond 90 m.
        auto way = player->Owner().Rotation().Inverse() * (goal - place);
        auto isLost = !isInside || place.Length() > 90;  // else he drives as he likes
        // At x = 2, z = 5 he turns right, since 2 > 1.5; at x = -1 he goes straight on. A goal
        // behind him always means right, so that he doesn't waver between both sides.
        Hold(Key::Right, isLost ? way.x > 0.3f * std::abs(way.z) || way.z < 0 : chance() % 4 == 0);
        Hold(Key::Left, isLost ? way.x < -0.3f * std::abs(way.z) && way.z > 0 : chance() % 4 == 0);
        auto isBack = isInside && chance() % 5 == 0;
        Hold(Key::Down, isBack);
        Hold(Key::Up, !isBack);
        Hold(Key::Space, isInside && chance() % 8 == 0);
        // In a car this comes about once in 25 steps of 0.4 s, every 10 s; on foot about once in 3
        // steps of 0.1 s.
        if (chance() % (isInside ? 25 : 3) == 0) Input::Current().Tap(Key::Enter);
        Pass(isInside ? 0.4f : 0.1f);
    }
    RecordProperty("rides", rides);
    if (minutes) std::printf("%d rides in %.0f s\n", rides, Clock::Current().Time());
    EXPECT_GT(rides, 0);
    // Dying is allowed and ends the test here; only a living player has to show that he can still
    // walk.
    if (player->healthModule->currentHealth <= 0) return;
    for (auto key : {Key::Up, Key::Down, Key::Left, Key::Right, Key::Space}) Hold(key, false);
    Pass(1);
    if (PlayerInteraction::PlayerInVehicle()) Input::Current().Tap(Key::Enter);
    Pass(12);
    ASSERT_FALSE(PlayerInteraction::PlayerInVehicle());
    float way = 0;
    // He tries four directions and the longest way counts, so a wall in front of him once doesn't
    // fail the test.
    for (int i = 0; i < 4; ++i) {
        auto before = player->Owner().Position();
        Hold(Key::Up, true);
        Pass(1);
        way = std::max(way, (player->Owner().Position() - before).Length());
        Hold(Key::Up, false);
        Hold(Key::Right, true);
        Pass(0.8f);
        Hold(Key::Right, false);
    }
    EXPECT_GT(way, 1.5f);
}

TEST_F(PlayTest, TrafficWaitsAtRedLightsAndForThePlayer) {
    ASSERT_NO_FATAL_FAILURE(Open("Cars"));
    auto& lane = World::Current().FindAny<TrafficController>()->lanes[1];  // it leads west along z = 47
    lane.phase = lane.junction = 0;
    auto line = lane.points[0].x;
    std::map<TrafficCar*, float> before;
    int onGreen = 0, onRed = 0;
    for (int i = 0; i < 400; ++i) {
        Pass(0.2f);
        auto isRed = TrafficLights::Now(lane) == TrafficLight::Red;
        for (auto car : World::Current().FindAll<TrafficCar>()) {
            auto place = car->Owner().Position();
            auto last = std::exchange(before[car], place.x);
            // Counts a car that passed the line westwards in this step: with the line at -30, from
            // -28 to -31. Steps over 5 m, which is 25 m/s, are left out. The last place was
            // already stored, so skipped cars stay up to date.
            if (std::abs(place.z - 47) > 2 || last <= line || place.x > line || last - place.x > 5) continue;
            isRed ? ++onRed : ++onGreen;
        }
    }
    // Without cars that cross on green, no crossing on red would prove nothing.
    EXPECT_GT(onGreen, 2);
    EXPECT_EQ(onRed, 0);

    lane.phase = -1;
    auto& player = *Player::Instance->Get();
    const Vector3 onTheStreet{-45, 0.1f, 47};
    auto isFree = [&] {
        return std::ranges::none_of(World::Current().FindAll<TrafficCar>(), [&](auto car) {
            return (car->Owner().Position() - onTheStreet).Length() < 15;
        });
    };
    // Waits up to 40 s for a gap of 15 m around the place, so that he isn't put into a car or
    // right in front of one.
    for (int i = 0; i < 200 && !isFree(); ++i) Pass(0.2f);
    player.Teleport(onTheStreet);
    Pass(0.2f);
    // Read only after a short step, so that settling on the ground doesn't count as being pushed.
    auto place = player.Owner().Position();
    Pass(25);
    EXPECT_LT((player.Owner().Position() - place).Length(), 0.3f);
}

TEST_F(PlayTest, TheCitysTrafficFlows) {
    ASSERT_NO_FATAL_FAILURE(Open("Drive"));
    struct Trip {
        Ref<TrafficCar> car;
        Vector3 last;
        float metres = 0;
    };
    std::vector<Trip> trips;
    for (auto car : World::Current().FindAll<TrafficCar>()) trips.push_back({car, car->Owner().Position()});
    ASSERT_GT(trips.size(), 20u);
    for (int second = 0; second < 90; ++second) {
        Pass(1);
        for (auto& trip : trips) {
            auto way = (trip.car->Owner().Position() - trip.last).Length();
            if (way < 30) trip.metres += way;  // else it has been put elsewhere
            // Also set after a jump, so that the next second is measured from the new place.
            trip.last = trip.car->Owner().Position();
        }
    }
    int slow = 0, overturned = 0;
    for (auto& trip : trips) {
        slow += trip.metres < 60;
        // The y of the car's upward axis is the cosine of its tilt, so below 0.5 it leans by more
        // than 60 degrees.
        overturned += trip.car->IsDriving() && (trip.car->Owner().Rotation() * Vector3{0, 1, 0}).y < 0.5f;
        RecordProperty("metres", std::to_string(trip.metres));
        if (std::getenv("PLAY_MINUTES"))
            std::printf("%.0f %s %.0f,%.0f\n", trip.metres, trip.car->Owner().Name().c_str(), trip.last.x,
                        trip.last.z);
    }
    EXPECT_LE(slow, 5);
    EXPECT_EQ(overturned, 0);
}

}  // namespace
}  // namespace Game
