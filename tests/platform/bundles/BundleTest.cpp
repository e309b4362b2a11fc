#include <gtest/gtest.h>

#include "platform/bundles/Bundle.h"
#include "platform/core/EngineLog.h"
#include "tests/support/BundleFile.h"
#include "tests/support/TestApp.h"

using namespace platform;

namespace {

class BundleTest : public testing::Test {
protected:
    std::shared_ptr<Bundle> Load(const std::filesystem::path& file) {
        auto task = Bundle::Load(file);
        MainThread::Current().WaitForBackground();
        app.Advance(std::chrono::milliseconds(20));
        return task.Result();
    }
    static std::string TextOf(const std::optional<Bytes>& bytes) {
        return bytes ? std::string(reinterpret_cast<const char*>(bytes->data()), bytes->size()) : "none";
    }

    TestFolder folder;
    TestApp app;
    LogCapture log;
};

TEST_F(BundleTest, GivesWhatIsInTheArchive) {
    std::string large(2'500'000, 'x');
    WriteBundle(folder / "city", "city", {{"assets/Sounds/horn.ogg", "tut"}, {"b", large}, {"empty", ""}});
    auto bundle = Load(folder / "city");
    ASSERT_TRUE(bundle);
    EXPECT_EQ(bundle->Name(), "city");
    EXPECT_EQ(bundle->AssetNames(), (std::vector<std::string>{"assets/sounds/horn.ogg", "b", "empty"}));
    EXPECT_EQ(TextOf(bundle->Read("Assets/Sounds/Horn.ogg")), "tut");
    EXPECT_EQ(TextOf(bundle->Read("b")), large);
    EXPECT_EQ(TextOf(bundle->Read("empty")), "");
    EXPECT_FALSE(bundle->Read("assets"));
}

TEST_F(BundleTest, IsLoadedOnceForAsLongAsItIsHeld) {
    WriteBundle(folder / "city", "city", {{"a", "1"}});
    auto bundle = Load(folder / "city");
    EXPECT_EQ(Bundle::FindLoaded("city"), bundle);
    EXPECT_FALSE(Load(folder / "city"));
    bundle.reset();
    EXPECT_FALSE(Bundle::FindLoaded("city"));
    EXPECT_TRUE(Load(folder / "city"));
}

TEST_F(BundleTest, RefusesDamagedFiles) {
    EXPECT_THROW(Load(folder / "missing"), FormatError);
    Files::Write(folder / "text", "no archive");
    EXPECT_THROW(Load(folder / "text"), FormatError);

    std::string content(5000, 'x');
    WriteBundle(folder / "city", "city", {{"a", content}});
    auto whole = Files::ReadText(folder / "city");
    Files::Write(folder / "half", whole.substr(0, whole.size() / 2));
    EXPECT_THROW(Load(folder / "half"), FormatError);

    whole[45] ^= 0x55;  // within the packed content
    Files::Write(folder / "bent", whole);
    EXPECT_FALSE(Load(folder / "bent")->Read("a"));
}

}  // namespace
