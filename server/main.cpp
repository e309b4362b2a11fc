#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <limits>
#include <thread>
#include <unistd.h>

#include "platform/core/MainThread.h"
#include "platform/core/Text.h"
#include "server/MasterServer.h"

namespace {

volatile std::sig_atomic_t mustStop = 0;

/// Writes the reason for a crash to the log. Then the signal ends the program as usual, with a core dump.
void TellFault(int signal) {
    for (auto words : {"The server ends, by a fault in it: ", sigdescr_np(signal), "\n"}) {
        if (write(STDERR_FILENO, words, strlen(words)) < 0) break;
    }
    std::signal(signal, SIG_DFL);
    std::raise(signal);
}

constexpr auto Help = R"(The master server: accounts, and where others play.

    --port 25500           where games reach it
    --accounts FILE        SQLite, made when missing; accounts.sqlite
    --game-port 7777       where hosts let others join
    --oldest-version 10    of a game that may sign in: 1.0
The connection key is the environment's VELTRANE_CONNECTION_KEY, else the one that the game ships with.
)";

int ReadNumber(std::string_view option, const char* text, int lowest, int highest) {
    auto number = platform::ParseInteger(text);
    if (number && *number >= lowest && *number <= highest) return static_cast<int>(*number);
    std::fprintf(stderr, "%s takes a number from %d to %d, not \"%s\".\n", std::string(option).c_str(),
                 lowest, highest, text);
    std::exit(2);
}
uint16_t ReadPort(std::string_view option, const char* text) {
    return static_cast<uint16_t>(ReadNumber(option, text, 1, 65535));
}

}  // namespace

int main(int count, char** words) {
    MasterServer::ServerSetup setup;
    setup.accounts = "accounts.sqlite";
    auto key = std::getenv("VELTRANE_CONNECTION_KEY");
    setup.connectionKey = key ? key : "veltrane-town";
    for (int i = 1; i < count; i += 2) {
        std::string_view option = words[i];
        auto value = i + 1 < count ? words[i + 1] : nullptr;
        if (value && option == "--port") {
            setup.port = ReadPort(option, value);
        } else if (value && option == "--accounts") {
            setup.accounts = value;
        } else if (value && option == "--game-port") {
            setup.gamePort = ReadPort(option, value);
        } else if (value && option == "--oldest-version") {
            setup.oldestVersion = ReadNumber(option, value, 0, std::numeric_limits<int>::max());
        } else {
            std::fputs(Help, stderr);
            return option == "--help" ? 0 : 2;
        }
    }
    for (auto signal : {SIGINT, SIGTERM, SIGHUP}) {
        auto before = std::signal(signal, [](int) { mustStop = 1; });
        // If `nohup` started the server, keep ignoring the signal.
        if (before == SIG_IGN) std::signal(signal, SIG_IGN);
    }
    for (auto signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) std::signal(signal, TellFault);
    // Ignore SIGPIPE. Otherwise the next line of the log would end the server when nobody reads the log any
    // more, for example when it is piped to `head`.
    std::signal(SIGPIPE, SIG_IGN);
    try {
        platform::SystemTime time;
        platform::MainThread mainThread(time);
        MasterServer::Server server(setup);
        if (!server.Start()) {
            std::fprintf(stderr, "Port %d is taken.\n", setup.port);
            return 1;
        }
        std::fprintf(stderr, "Waiting for games on port %d. Ctrl-C ends it.\n", setup.port);
        while (!mustStop) {
            server.Poll();
            mainThread.Run();
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        mainThread.WaitForBackground();
        std::fputs("The server ends, as it was told.\n", stderr);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
