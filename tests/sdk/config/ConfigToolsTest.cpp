#include <csignal>
#include <gmock/gmock.h>
#include <nlohmann/json.hpp>
#include <optional>
#include <random>
#include <sys/resource.h>
#include <zlib.h>

#include "platform/core/EngineLog.h"
#include "sdk/config/ConfigTools.h"
#include "sdk/core/Core.h"
#include "sdk/json/Json.h"
#include "sdk/util/CryptographyUtility.h"
#include "tests/support/TestApp.h"

using namespace Veltrane;
using Serialization::Json;
using Utility::CryptographyUtility;

namespace {

constexpr const char* Shipped = R"({"a":"1","b":"1","sounds":{"click":"on"}})";

std::string Gzip(const std::string& text) {
    std::string file(1024, '\0');
    z_stream stream{};
    deflateInit2(&stream, 9, Z_DEFLATED, MAX_WBITS + 16, 9, Z_DEFAULT_STRATEGY);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
    stream.avail_in = static_cast<uInt>(text.size());
    stream.next_out = reinterpret_cast<Bytef*>(file.data());
    stream.avail_out = static_cast<uInt>(file.size());
    deflate(&stream, Z_FINISH);
    file.resize(stream.total_out);
    deflateEnd(&stream);
    return file;
}

/// A program that can end and start again on the same device.
class ConfigToolsTest : public testing::Test {
protected:
    ConfigToolsTest() { Restart(Shipped); }
    ~ConfigToolsTest() override {
        Core::Reset();
        ConfigTools::ConfigHash = "";
    }

    void Restart(std::optional<std::string> shipped, std::string hash = "digest") {
        Core::Reset();
        app.reset();
        app.emplace(folder);
        ConfigTools::ConfigHash = std::move(hash);
        Resources::Current().Provide("Core/config", std::move(shipped));
        log.Clear();
    }
    std::string Text() { return Json::GetJsonFromPropertyTree(*ConfigTools::LoadConfig()); }
    std::filesystem::path Persistent(const char* name) { return Files::Current().Roots().persistent / name; }

    TestFolder folder;
    std::optional<TestApp> app;
    LogCapture log;
};

TEST_F(ConfigToolsTest, EachPatchReplacesTheOneBeforeAcrossRestarts) {
    for (auto restarts : {false, true}) {
        Restart(Shipped);
        ConfigTools::ApplyPatch(R"({"a":"2","sounds":null})");
        EXPECT_EQ(Text(), R"({"a":"2","b":"1","sounds":null})");
        if (restarts) Restart(Shipped);
        EXPECT_EQ(Text(), R"({"a":"2","b":"1","sounds":null})");

        ConfigTools::ApplyPatch(R"({"b":"3"})");
        auto tree = ConfigTools::LoadConfig();
        EXPECT_EQ(tree->GetProperty("a")->Value(), "1");
        EXPECT_EQ(tree->GetProperty("b")->Value(), "3");
        EXPECT_EQ(tree->GetProperty("sounds/click")->Value(), "on");
        EXPECT_EQ(Files::ReadText(Persistent("lastCounterPatch.json")), R"({"b":"1"})");
        EXPECT_EQ(Files::ReadText(Persistent("lastPatch.json")), R"({"b":"3"})");
        EXPECT_EQ(log.Count(LogLevel::Error), 0u);
        ConfigTools::DeleteLastConfigPatch();
    }
}

/// The JSON without null and empty values, so that equivalent configurations are equal.
nlohmann::json Plain(const nlohmann::json& json) {
    if (!json.is_object()) return json;
    auto plain = nlohmann::json::object();
    for (auto& [key, value] : json.items()) {
        auto below = Plain(value);
        if (!below.is_null() && !(below.is_object() && below.empty())) plain[key] = below;
    }
    return plain;
}

/// A simple model of the documented behaviour: applies one patch to the shipped configuration.
void Merge(nlohmann::json& config, const nlohmann::json& patch) {
    for (auto& [key, value] : patch.items()) {
        auto slash = key.find('/');
        if (slash != key.npos) {
            auto below = nlohmann::json::object({{key.substr(slash + 1), value}});
            Merge(config, {{key.substr(0, slash), below}});
            continue;
        }
        auto& target = config[key];
        if (value.is_object()) {
            if (!target.is_object()) target = nlohmann::json::object();
            Merge(target, value);
        } else if (value.is_null() || !target.is_object()) {
            target = value;
        }
    }
}

TEST_F(ConfigToolsTest, WhatIsInForceIsAlwaysTheShippedOneWithTheLastPatch) {
    std::mt19937 random(7);
    auto chance = [&](unsigned of) { return random() % of; };
    std::function<nlohmann::json(int)> makeTree = [&](int depth) {
        auto tree = nlohmann::json::object();
        for (auto name : {"a", "b", "c", "d"}) {
            if (chance(2) == 0) continue;
            if (depth > 0 && chance(2) == 0) {
                tree[name] = makeTree(depth - 1);
            } else {
                tree[name] = std::to_string(1 + chance(5));
            }
        }
        return tree;
    };
    std::function<void(nlohmann::json&)> addNulls = [&](nlohmann::json& tree) {
        for (auto& [key, value] : tree.items()) {
            if (chance(6) == 0) value = nullptr;
            if (value.is_object()) addNulls(value);
        }
    };
    for (int round = 0; round < 20; ++round) {
        auto shipped = makeTree(2);
        Restart(shipped.dump(), "digest " + std::to_string(round));
        for (int i = 0; i < 4; ++i) {
            auto patch = makeTree(2);
            addNulls(patch);
            if (chance(3) == 0) {
                // With "a" and "a/b", the patch would name the same place twice, and either could win.
                patch.erase("a");
                patch["a/b"] = std::to_string(6 + chance(3));
            }
            ConfigTools::ApplyPatch(patch.dump());
            auto model = shipped;
            Merge(model, patch);
            auto running = Text();
            ASSERT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty()) << shipped.dump() << patch.dump();
            ConfigTools::KeepPatch();
            if (chance(2) == 0) Restart(shipped.dump(), "digest " + std::to_string(round));
            auto told = shipped.dump() + "\nwith " + patch.dump();
            EXPECT_EQ(Plain(nlohmann::json::parse(running)), Plain(model)) << told;
            ASSERT_EQ(Plain(nlohmann::json::parse(Text())), Plain(model)) << told;
            ConfigTools::KeepPatch();
        }
    }
}

/// A listener that is told of a patch may apply the next one.
TEST_F(ConfigToolsTest, APatchFromWithinAnotherReplacesIt) {
    struct Sounds : ConfigNode {
        std::string_view Key() const override { return "sounds"; }
    };
    auto node = ConfigTools::LoadConfig()->GetConfigNode<Sounds>("sounds");
    ScopedConnection once = node->UpdatedExternally.Add([&] {
        once.Disconnect();
        ConfigTools::ApplyPatch(R"({"b":"3"})");
    });
    ConfigTools::ApplyPatch(R"({"a":"2","sounds":{"click":"off"}})");
    EXPECT_EQ(Text(), R"({"a":"1","b":"3","sounds":{"click":"on"}})");
    Restart(Shipped);
    EXPECT_EQ(Text(), R"({"a":"1","b":"3","sounds":{"click":"on"}})");
}

TEST_F(ConfigToolsTest, WhatAPatchAddedToAnObjectGoesWithThePatch) {
    struct Sounds : ConfigNode {
        std::string_view Key() const override { return "sounds"; }
        static void Describe(TypeBuilder<Sounds>& type) { type.Field<&Sounds::levels>(); }
        std::vector<int32_t> levels;
    };
    for (auto shipped : {R"({"sounds":{"levels":[3]}})", "{}"}) {
        Restart(shipped);
        auto levels = ConfigTools::LoadConfig()->GetConfigNode<Sounds>("sounds")->levels;
        ConfigTools::ApplyPatch(R"({"sounds":{"levels":[3,4]}})");
        auto node = ConfigTools::LoadConfig()->GetConfigNode<Sounds>("sounds");
        EXPECT_EQ(node->levels, std::vector({3, 4}));
        ConfigTools::ApplyPatch(R"({"a":"2"})");
        EXPECT_EQ(node->levels, levels) << shipped;
        ConfigTools::DeleteLastConfigPatch();
    }
}

TEST_F(ConfigToolsTest, AKeyThatOnlyAPatchHadReadsAsNullAfterIt) {
    ConfigTools::ApplyPatch(R"({"c":"1","d":{"e":"1"}})");
    EXPECT_EQ(Files::ReadText(Persistent("lastCounterPatch.json")), R"({"d":null,"c":null})");
    ConfigTools::ApplyPatch(R"({"a":"2"})");
    EXPECT_EQ(ConfigTools::LoadConfig()->GetProperty("c")->Value(), "null");
    EXPECT_EQ(ConfigTools::LoadConfig()->GetProperty("d")->Value(), "null");
}

TEST_F(ConfigToolsTest, TheSamePatchAgainChangesNothing) {
    ConfigTools::ApplyPatch(R"({"a":"2"})");
    EXPECT_EQ(Storage::Current().GetString("Core_LastPatchId"), CryptographyUtility::MD5(R"({"a":"2"})"));
    EXPECT_EQ(Storage::Current().GetString("Core_PatchedConfigHash"), "digest");
    ConfigTools::LoadConfig()->AddOrUpdateProperty("a", "5");
    ConfigTools::ApplyPatch(R"({"a":"2"})");
    EXPECT_TRUE(log.Has(LogLevel::Info, "New patch is identical to currently applied one"));
    EXPECT_EQ(ConfigTools::LoadConfig()->GetProperty("a")->Value(), "5");
}

TEST_F(ConfigToolsTest, APatchThatIsNotPermanentEndsWithTheProgram) {
    ConfigTools::ApplyPatch(R"({"a":"2"})");
    ConfigTools::ApplyPatch(R"({"b":"3"})", false);
    EXPECT_EQ(Text(), R"({"a":"1","b":"3","sounds":{"click":"on"}})");
    ConfigTools::ApplyPatch(R"({"a":"2"})");
    EXPECT_EQ(Text(), R"({"a":"2","b":"1","sounds":{"click":"on"}})") << "the stored patch was sent again";
    ConfigTools::ApplyPatch(R"({"b":"3"})", false);
    Restart(Shipped);
    EXPECT_EQ(Text(), R"({"a":"2","b":"1","sounds":{"click":"on"}})");
}

TEST_F(ConfigToolsTest, ABadPatchChangesNothing) {
    ConfigTools::ApplyPatch(R"({"a":"2"})");
    ConfigTools::ApplyPatch(R"({a:1})");
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    EXPECT_EQ(ConfigTools::LoadConfig()->GetProperty("a")->Value(), "2");
    EXPECT_EQ(Files::ReadText(Persistent("lastPatch.json")), R"({"a":"2"})");
}

TEST_F(ConfigToolsTest, APatchThatWasCutOffAnywhereChangesNothing) {
    const std::string whole = R"({"a":"2","sounds":{"click":[1,{"x":true}]},"b":3})";
    for (size_t length = 1; length < whole.size(); ++length) {
        ConfigTools::ApplyPatch(whole.substr(0, length));
        ASSERT_EQ(Text(), Shipped) << whole.substr(0, length);
    }
    EXPECT_FALSE(Files::Exists(Persistent("lastPatch.json")));
    for (auto liberal : {R"(,{"a":"3",,"b":"1",} and more)", R"("a":"4",)"}) {
        ConfigTools::ApplyPatch(liberal);
        EXPECT_EQ(Files::ReadText(Persistent("lastPatch.json")), liberal);
    }
    EXPECT_EQ(ConfigTools::LoadConfig()->GetProperty("a")->Value(), "4");
}

TEST_F(ConfigToolsTest, APatchThatCannotBeStoredIsNotInForce) {
    // A folder is in the way of the new file.
    std::filesystem::create_directories(Persistent("lastPatch.json.new"));
    ConfigTools::ApplyPatch(R"({"a":"2"})");
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    EXPECT_EQ(Storage::Current().GetString("Core_LastPatchId"), "");
    EXPECT_EQ(Text(), Shipped);
}

TEST_F(ConfigToolsTest, APatchKeepsItsPlaceWhenTheDiskHasNoRoomForTheNext) {
    ConfigTools::ApplyPatch(R"({"a":"2"})");
    auto text = Text();
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    signal(SIGXFSZ, SIG_IGN);
    // There is room for the small files of the patch, but not for the storage.
    rlimit small{50, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    ConfigTools::ApplyPatch(R"({"b":"3"})");
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_EQ(Text(), text);
    Restart(Shipped);
    EXPECT_EQ(Text(), text);
}

TEST_F(ConfigToolsTest, WithoutItsCounterPatchAPatchStays) {
    ConfigTools::ApplyPatch(R"({"a":"2"})");
    Files::Delete(Persistent("lastCounterPatch.json"));
    ConfigTools::ApplyPatch(R"({"b":"2"})");
    EXPECT_TRUE(log.Has(LogLevel::Error,
                        "Can't load last patch's counter-patch. To prevent data corruption, merge "
                        "won't happen!"));
    EXPECT_EQ(ConfigTools::LoadConfig()->GetProperty("b")->Value(), "1");
}

TEST_F(ConfigToolsTest, AnotherProgramStartsWithoutThePatch) {
    ConfigTools::ApplyPatch(R"({"a":"2"})");
    Restart(Shipped, "new digest");
    EXPECT_EQ(Text(), Shipped);
    EXPECT_EQ(Storage::Current().GetString("Core_LastPatchId"), "");
    EXPECT_EQ(Storage::Current().GetString("Core_PatchedConfigHash"), "");
    EXPECT_FALSE(Files::Exists(Persistent("lastCounterPatch.json")));

    Restart(Shipped, "");  // no digest was built in: the cleared one equals it
    EXPECT_EQ(Text(), Shipped);
    ConfigTools::ApplyPatch(R"({"b":"2"})");
    EXPECT_EQ(ConfigTools::LoadConfig()->GetProperty("b")->Value(), "2");
}

TEST_F(ConfigToolsTest, ADamagedStoredPatchIsIgnoredUntilItIsSentAgain) {
    const std::string patch = R"({"a":"2"})";
    for (std::string damaged : {"{a:1}", R"({"a":"3"})", R"({"a":)", ""}) {
        ConfigTools::ApplyPatch(patch);
        Files::Write(Persistent("lastPatch.json"), damaged);
        Restart(Shipped);
        EXPECT_EQ(Text(), Shipped) << damaged;
        EXPECT_EQ(log.Count(LogLevel::Error), 1u) << damaged;
        ConfigTools::ApplyPatch(patch);
        EXPECT_EQ(ConfigTools::LoadConfig()->GetProperty("a")->Value(), "2") << damaged;
    }
}

TEST_F(ConfigToolsTest, ReadsThePlainTextElseTheCompressedOneElseNothing) {
    auto hash = CryptographyUtility::MD5(Shipped);
    Restart(Shipped, hash);
    EXPECT_EQ(Text(), Shipped);
    EXPECT_TRUE(ConfigTools::IsConfigFileUnchanged());

    Restart(R"({"a":"changed"})", hash);
    EXPECT_EQ(Text(), R"({"a":"changed"})");
    EXPECT_FALSE(ConfigTools::IsConfigFileUnchanged());

    Restart(std::nullopt, hash);
    Resources::Current().Provide("Core/compressed_config", Gzip(Shipped));
    EXPECT_EQ(Text(), Shipped);
    EXPECT_TRUE(ConfigTools::IsConfigFileUnchanged());
    EXPECT_TRUE(log.Has(LogLevel::Info, "Loaded local config from compressed file."));

    Restart(std::nullopt, hash);
    EXPECT_EQ(Text(), "{}");
    EXPECT_TRUE(log.Has(LogLevel::Warning, "Could not load local Config"));
    EXPECT_TRUE(log.Has(LogLevel::Warning, "Local config not found"));
}

TEST_F(ConfigToolsTest, ADamagedConfigurationIsTheCallersMatter) {
    for (auto damaged : {std::string("{a:1}"), std::string(R"({"a":"1","sounds":{"click":"on"})"),
                         std::string(R"({"a":"1","b")"), Gzip(Shipped).substr(0, 20)}) {
        Restart(damaged[0] == '{' ? std::optional(damaged) : std::nullopt);
        Resources::Current().Provide("Core/compressed_config", damaged);
        EXPECT_THROW(ConfigTools::LoadConfig(), FormatError);
        EXPECT_TRUE(log.Has(LogLevel::Error, "Corrupted config file. Check config.json."));
    }
}

}  // namespace
