#include <csignal>
#include <gtest/gtest.h>
#include <map>
#include <optional>
#include <random>
#include <stdexcept>
#include <sys/resource.h>

#include "server/Accounts.h"
#include "tests/support/TestFolder.h"

namespace MasterServer {
namespace {

/// Limits the size of all files, as if the disk were full.
class FullDisk {
public:
    explicit FullDisk(rlim_t bytes) : quiet(std::signal(SIGXFSZ, SIG_IGN)) {
        getrlimit(RLIMIT_FSIZE, &usual);
        auto full = usual;
        full.rlim_cur = bytes;
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &usual);
        std::signal(SIGXFSZ, quiet);
    }

private:
    rlimit usual{};
    void (*quiet)(int);
};

TEST(AccountsTest, KeepWhatTheyPromisedOnAFullDisk) {
    std::mt19937 chance{1};
    auto draw = [&](unsigned of) { return chance() % of; };
    TestFolder folder;
    std::optional<Accounts> accounts;
    std::map<std::string, int64_t> promised;
    auto failures = 0;
    for (int i = 0; i < 3000; ++i) {
        std::optional<FullDisk> full;
        if (draw(2)) full.emplace(draw(200'000));
        auto name = "player" + std::to_string(draw(600));
        try {
            if (draw(50) == 0) accounts.reset();
            if (!accounts) accounts.emplace(folder / "accounts");
            auto id = accounts->Create(name, name + "@mail.com", {});
            EXPECT_EQ(id.has_value(), !promised.contains(name)) << name;
            if (id) promised[name] = *id;
        } catch (const std::runtime_error&) {
            ++failures;
        }
    }
    EXPECT_GT(failures, 0);
    accounts.emplace(folder / "accounts");
    for (int i = 0; i < 600; ++i) {
        auto name = "player" + std::to_string(i);
        auto known = accounts->Find(name + "@mail.com");
        auto made = promised.find(name);
        ASSERT_EQ(known.has_value(), made != promised.end()) << name;
        EXPECT_TRUE(!known || known->id == made->second) << name;
    }
}

}  // namespace
}  // namespace MasterServer
