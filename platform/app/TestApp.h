#pragma once

#include "platform/app/App.h"

#include <chrono>
#include <filesystem>

namespace platform {

/// A folder of its own for one test, gone afterwards.
class TestFolder {
public:
    TestFolder();
    ~TestFolder();
    TestFolder(const TestFolder&) = delete;
    TestFolder& operator=(const TestFolder&) = delete;

    const std::filesystem::path& Path() const { return path; }

private:
    std::filesystem::path path;
};

/// An application whose world outside is in the test's hands: time stands still until Advance(), chance
/// repeats itself, files lie in a folder that goes with it, and no resources exist but those that the test
/// provides.
///
///     TestApp app;
///     auto door = World::Current().Create("Door")->Add<Door>();
///     app.Advance(1s);
///
/// Storage is in memory. To test a restart, make one after the other on the same TestFolder: storage and
/// files lie there then, and stay.
class TestApp : private TestFolder, public App {
public:
    TestApp() : TestApp(nullptr, new ManualTime) {}
    explicit TestApp(const TestFolder& kept) : TestApp(&kept, new ManualTime) {}

    void Advance(std::chrono::duration<double> duration);  ///< in frames of 20 ms, at least one
    ManualTime& Time() { return time; }                    ///< to move it without a frame

private:
    TestApp(const TestFolder* kept, ManualTime* time);

    ManualTime& time;
};

}  // namespace platform
