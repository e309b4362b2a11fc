#include <csignal>
#include <cstdlib>
#include <iostream>
#include <pwd.h>
#include <unistd.h>

#include "app/ConnectGame.h"
#include "app/FirstScene.h"
#include "app/GameLock.h"
#include "app/Options.h"
#include "app/ScratchFolder.h"
#include "game/multiplayer/MSClient.h"
#include "platform/app/App.h"
#include "platform/core/EngineLog.h"
#include "platform/desktop/Loudspeaker.h"
#include "platform/desktop/Window.h"
#include "platform/device/Screen.h"
#include "platform/fonts/Font.h"
#include "platform/render/Scenery.h"
#include "platform/web/Web.h"
#include "sdk/ui/KeyChoice.h"
#include "sdk/vendors/NotificationStrip.h"
#include "sdk/vendors/Vendors.h"

using namespace platform;

namespace {

std::filesystem::path UserFolder(const char* variable, const char* fallback, const std::string& game) {
    auto chosen = std::getenv(variable);
    if (chosen && std::filesystem::path(chosen).is_absolute()) return std::filesystem::path(chosen) / game;
    auto home = std::getenv("HOME");
    auto user = home ? nullptr : getpwuid(getuid());
    return std::filesystem::path(home ? home : user ? user->pw_dir : "/") / fallback / game;
}

AppSetup SetupForPlayer(const Options& options) {
    AppSetup setup({.name = "Veltrane",
                    .maker = "Quillfen",
                    .packageId = "com.veltrane.game",
                    .version = VELTRANE_VERSION,
                    .isDevelopmentBuild = options.isDevelopmentBuild});
    auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    // The variants of the game use the same keys for their progress, so each needs its own folder.
    auto game = options.scene == "Police" ? "veltrane-police" : "veltrane";
    setup.assets = program.parent_path() / "share/veltrane";
    setup.roots = {program, UserFolder("XDG_DATA_HOME", ".local/share", game),
                   UserFolder("XDG_CACHE_HOME", ".cache", game), setup.assets / "streaming"};
    setup.storageFile = setup.roots.persistent / "storage";
    setup.screenWidth = options.width;
    setup.screenHeight = options.height;
    return setup;
}

/// Makes the game start without the player's progress. What it writes goes to a temporary folder.
void KeepNothing(AppSetup& setup, const std::filesystem::path& folder) {
    setup.roots.persistent = folder / "persistent";
    setup.roots.cache = folder / "cache";
    setup.storageFile.clear();
}

/// For --headless: the clock is set by hand, random numbers are the same each time, and nothing is stored.
AppSetup SetupWithoutPlayer(const Options& options, const std::filesystem::path& folder) {
    auto setup = SetupForPlayer(options);
    setup.time = std::make_unique<ManualTime>();
    setup.randomSeed = 1;
    setup.device = {};
    setup.device.isBatchMode = true;
    KeepNothing(setup, folder);
    return setup;
}

/// The time at which a frame begins with --headless. The first frame is number 1.
Ticks TimeOf(int64_t frame) {
    constexpr int FramesPerSecond = 60;
    return frame * Ticks(std::chrono::seconds(1)) / FramesPerSecond;
}

/// Checks every two seconds whether the device has a network.
void FollowReachability() {
    constexpr float SecondsBetween = 2;
    Device::Current().facts.reachability = Device::ReadReachability();
    MainThread::Current().PostAfter(SecondsBetween, FollowReachability);
}

/// Sets the screen's safe area, now and after each change of the window's size.
void CutSafeArea(Options::Insets from) {
    auto cut = [from] {
        auto& screen = Screen::Current();
        Rect safe{float(from.left), float(from.bottom), float(screen.Width() - from.left - from.right),
                  float(screen.Height() - from.bottom - from.top)};
        screen.Resize(screen.Width(), screen.Height(), safe);
    };
    cut();
    Screen::Current().Changed.Add(cut);
}

/// When the terminal in which the game was started is closed, the game ends properly, as if its window
/// was closed.
void QuitWithTerminal() {
    auto before = std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
    if (before == SIG_IGN) std::signal(SIGHUP, SIG_IGN);  // nohup started the game: keep ignoring the signal
}

/// Runs the game until the player quits or `options.frames` is reached. `time` is null if the real clock is
/// used. Otherwise, each frame waits for all background jobs and then advances `time` by 1/60 second, so that
/// the result doesn't depend on the machine's speed.
void RunFrames(App& app, Window& window, const Options& options, ManualTime* time) {
    auto deed = options.deeds.begin();
    for (int frame = 0; !app.IsQuitting() && (!options.frames || frame < *options.frames); ++frame) {
        if (time) {
            MainThread::Current().WaitForBackground();
            time->Advance(TimeOf(frame + 1) - time->SinceStart());
        }
        window.ReadEvents();
        for (; deed != options.deeds.end() && deed->frame <= frame; ++deed) deed->act();
        app.BeginFrame();
        window.Draw();
        app.EndFrame();
    }
    if (!options.screenshot.empty()) Files::Write(options.screenshot, window.LastFrame()->EncodePng());
}

int Play(const Options& options) {
    std::optional<ScratchFolder> scratch;
    std::optional<GameLock> lock;
    ManualTime* time = nullptr;
    auto isRefused = false;
    auto setup =
        options.isHeadless ? SetupWithoutPlayer(options, scratch.emplace().Path()) : SetupForPlayer(options);
    if (options.isHeadless) {
        time = static_cast<ManualTime*>(setup.time.get());
    } else {
        try {
            lock.emplace(setup.roots.persistent);
        } catch (const GameRunning& refusal) {  // show the scene "AlreadyOpen", which tells the player
            std::cerr << refusal.what() << '\n';
            isRefused = true;
            KeepNothing(setup, scratch.emplace().Path());
        }
    }

    if (!Files::FolderExists(setup.assets)) {
        throw std::runtime_error("The game's scenes, models and sounds are missing. They should be in " +
                                 setup.assets.string() + ".");
    }
    setenv("ALSOFT_CONF", (setup.assets / "sounds/openal.conf").c_str(), false);
    auto vendors = options.isHeadless || isRefused ? Veltrane::Vendors() : Veltrane::Vendors(options.partner);
    App app(std::move(setup));
    ConnectGame(app);
    auto font = Resources::Current().LoadFont("fonts/DejaVuSans");
    if (!font) EngineLog::Error("The font is missing: no text can be seen.");
    Font::SetDefault(font);
    Window window(app, Device::Current().program.name,
                  options.isHeadless ? Window::Place::Offscreen : Window::Place::Desktop);
    if (options.safeArea) CutSafeArea(*options.safeArea);
    if (options.quality) Scenery::Current().quality = *options.quality;
    if (!options.certificate.empty()) Web::Current().TrustOnLocalhost(options.certificate);
    MasterServer::MSClient::server = options.server;
    std::optional<Veltrane::NotificationStrip> notifications;
    if (!options.isHeadless) {
        // A desktop has a keyboard: mark the button that Enter presses as soon as the first window opens.
        Veltrane::UI::KeyChoice::NoticeKeys();
        notifications.emplace();
        QuitWithTerminal();
        Audio::Current().SetOutput(OpenLoudspeaker());
    }
    if (options.isOffline) {
        Device::Current().facts.reachability = Reachability::None;
    } else if (!options.isHeadless) {
        FollowReachability();
    }
    if (!OpenFirstScene(app, isRefused ? "AlreadyOpen" : options.scene)) return 1;
    RunFrames(app, window, options, time);
    return isRefused ? 1 : app.ExitCode();
}

}  // namespace

int main(int count, char** arguments) {
    try {
        auto options = Options::Read({arguments + 1, arguments + count});
        if (options.wantsHelp) {
            std::cout << Options::Help;
            return 0;
        }
        return Play(options);
    } catch (const OptionError& error) {
        std::cerr << error.what() << "\n--help lists the options.\n";
        return 2;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
