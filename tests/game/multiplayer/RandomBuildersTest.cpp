#include <random>
#include <sys/mman.h>

#include "tests/game/multiplayer/Builder.h"

namespace Game {
namespace {

// The host and the guest build different kinds of pieces, to tell them apart.
constexpr const char *OfHost = "Floor", *OfGuest = "Wall";

/// The number of things on the island, as one of its programs sees them.
struct Things {
    int nails = 0, lamps = 0, hats = 0, pieces = 0;
    friend bool operator==(const Things&, const Things&) = default;

    void Add(const ItemSlot& held) {
        for (auto [name, count] : {std::pair("nail", &nails), {"lamp", &lamps}, {"hat", &hats}})
            if (held.item == Item(name, 0)) *count += held.amount;
    }
    static Things Count() {
        Things all;
        for (auto drop : World::Current().FindAll<ItemDrop>()) all.Add({drop->item, drop->amount});
        for (auto player : World::Current().FindAll<IslandPlayer>()) {
            for (auto& slot : player->inventory->slots) {
                all.Add(slot);
                EXPECT_TRUE(slot.amount == 0 ||
                            (slot.itemSO() && slot.amount > 0 && slot.amount <= slot.itemSO()->stackSize));
            }
        }
        for (auto piece : World::Current().FindAll<PlaceableObject>()) {
            ++all.pieces;
            EXPECT_EQ(piece->ownerId == 0, piece->placeableSOUniqueName == OfHost);
        }
        return all;
    }
};

/// A player who acts at random, sends invalid messages and may leave at any moment.
class Fool {
public:
    Fool(Builder& program, const char* piece, unsigned seed) : program(program), piece(piece), chance(seed) {}

    void Play(double until) {
        while (Clock::Current().Time() < until) {
            if (program.Session().HasJoined() && Draw(60) == 0) ComeAnew();
            if (auto player = IslandPlayer::Local->Get()) Act(*player);
            program.app.Advance(std::chrono::milliseconds(20 + 40 * Draw(5)));
        }
    }

private:
    int Draw(int of) { return static_cast<int>(chance() % static_cast<unsigned>(of)); }
    float Odd() { return std::array{0.0f, 1.0f, -1.0f, 3.0f, 7.3f, 20.0f, 1e30f, -1e30f, 1e-30f}[Draw(9)]; }
    void ComeAnew() {
        program.Session().Stop();
        World::Current().LoadNow("Yard");
        program.Session().Join();
    }
    void Act(IslandPlayer& player) {
        switch (Draw(6)) {
            case 0:
                return Input::Current().Tap(Key::F);
            case 1:
                return player.Drop(Draw(26) - 1);
            case 2:
                return player.Owner().SetPosition({Draw(7) - 3.0f, 0, Draw(7) - 3.0f});
            case 3:
                BSystem::Choose(PlaceableSO::GetPlaceableSO(piece));
                return program.Click();
            case 4:
                BSystem::position = Vector3{Odd(), Odd(), Odd()};
                BSystem::rotation = Quaternion{Odd(), Odd(), Odd(), Odd()};
                for (auto times = Draw(3); times > 0; --times) BSystem::OnPlaceRequestAction.Raise();
                return;
            default:
                return player.Move(Draw(30) - 3, Draw(30) - 3);
        }
    }

    Builder& program;
    const char* piece;
    std::mt19937 chance;
};

TEST(RandomBuildersTest, LoseAndDoubleNothing) {
    constexpr unsigned Rounds = 4;
    constexpr double Playing = 20, Counting = 24;  // seconds
    auto memory = mmap(nullptr, sizeof(Things), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    auto& things = *new (memory) Things;
    for (unsigned round = 0; round < Rounds; ++round) {
        SCOPED_TRACE(round);
        OtherProgram other([&] {
            Builder host;
            host.network.loss = 0.05;
            host.network.spread = 60;
            host.Session().Host();
            host.app.Advance(100ms);
            ItemDrop::Place({"nail", 0}, 23, {1, 0, 0}, {});
            ItemDrop::Place({"nail", 0}, 4, {-1, 0, 0}, {});
            ItemDrop::Place({"lamp", 0}, 1, {0, 0, 1}, {});
            ItemDrop::Place({"hat", 0}, 1, {0, 0, 2}, {});
            Fool(host, OfHost, 2 * round).Play(Playing);
            host.app.Advance(std::chrono::duration<double>(Counting - Clock::Current().Time()));
            things = Things::Count();
            EXPECT_EQ(things, (Things{27, 1, 1, things.pieces}));
            host.app.Advance(2s);
        });
        Builder guest;
        guest.Session().Join();
        Fool(guest, OfGuest, 2 * round + 1).Play(Playing);
        guest.app.Advance(std::chrono::duration<double>(Counting + 1 - Clock::Current().Time()));
        EXPECT_TRUE(guest.Session().HasJoined());
        EXPECT_EQ(Things::Count(), things);
    }
    munmap(memory, sizeof(Things));
}

}  // namespace
}  // namespace Game
