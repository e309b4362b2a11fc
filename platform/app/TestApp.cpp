#include "platform/app/TestApp.h"

#include <cstdlib>
#include <system_error>

namespace platform {
namespace {

constexpr Ticks FrameLength = std::chrono::milliseconds(20);

AppSetup SetupIn(const std::filesystem::path& folder, ManualTime* time) {
    AppSetup setup;
    setup.time.reset(time);
    setup.randomSeed = 1;
    setup.device = {};
    setup.roots = {folder / "data", folder / "persistent", folder / "cache", folder / "streaming"};
    setup.assets = folder / "assets";
    for (auto& path : {setup.roots.data, setup.roots.persistent, setup.roots.cache,
                       setup.roots.streamingAssets, setup.assets}) {
        std::filesystem::create_directories(path);
    }
    return setup;
}

AppSetup SetupKeptIn(const std::filesystem::path& folder, ManualTime* time) {
    auto setup = SetupIn(folder, time);
    setup.storageFile = folder / "storage";
    return setup;
}

}  // namespace

TestFolder::TestFolder() {
    auto name = (std::filesystem::temp_directory_path() / "veltrane-test-XXXXXX").string();
    if (!mkdtemp(name.data())) throw std::system_error(errno, std::generic_category(), name);
    path = name;
}

TestFolder::~TestFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(path, ignored);
}

TestApp::TestApp(const TestFolder* kept, ManualTime* time)
    : App(kept ? SetupKeptIn(kept->Path(), time) : SetupIn(TestFolder::Path(), time)), time(*time) {}

void TestApp::Advance(std::chrono::duration<double> duration) {
    auto left = std::chrono::round<Ticks>(duration);
    do {
        auto step = std::min(left, FrameLength);
        time.Advance(step);
        left -= step;
        BeginFrame();
        EndFrame();
    } while (left > Ticks(0));
}

}  // namespace platform
