#pragma once

#include <algorithm>
#include <chrono>

#include "platform/app/App.h"
#include "tests/support/TestFolder.h"

/// The program that tests pretend to be. The campaigns in server/campaigns are for this package id.
inline const platform::ProgramFacts TestProgram{.name = "Test program",
                                                .maker = "Testers",
                                                .packageId = "com.veltrane.game",
                                                .version = "1.0",
                                                .isDevelopmentBuild = true};

/// An application whose world outside is in the test's hands: time stands still until Advance(), chance
/// repeats itself, files lie in a folder that goes with it, and no resources exist but those that the test
/// provides.
///
///     TestApp app;
///     auto door = platform::World::Current().Create("Door")->Add<Door>();
///     app.Advance(1s);
///
/// Storage is in memory. To test a restart, make one after the other on the same TestFolder: storage and
/// files lie there then, and stay.
class TestApp : private TestFolder, public platform::App {
public:
    TestApp() : TestApp(*this, "", new platform::ManualTime) {}
    explicit TestApp(const TestFolder& kept) : TestApp(kept, kept / "storage", new platform::ManualTime) {}

    /// Runs frames of 20 ms until `duration` has passed, at least one.
    void Advance(std::chrono::duration<double> duration) {
        auto left = std::chrono::round<platform::Ticks>(duration);
        do {
            auto step = std::min<platform::Ticks>(left, std::chrono::milliseconds(20));
            time.Advance(step);
            left -= step;
            BeginFrame();
            EndFrame();
        } while (left > platform::Ticks(0));
    }

    platform::ManualTime& Time() { return time; }  ///< lets time pass without running a frame

private:
    TestApp(const TestFolder& folder, const std::filesystem::path& storageFile, platform::ManualTime* time)
        : App(SetupIn(folder, storageFile, time)), time(*time) {}

    static platform::AppSetup SetupIn(const TestFolder& folder, const std::filesystem::path& storageFile,
                                      platform::ManualTime* time) {
        platform::AppSetup setup(TestProgram);
        setup.time.reset(time);
        setup.randomSeed = 1;
        setup.device = {};
        setup.roots = {folder / "data", folder / "persistent", folder / "cache", folder / "streaming"};
        setup.assets = folder / "assets";
        setup.storageFile = storageFile;
        return setup;
    }

    platform::ManualTime& time;
};
