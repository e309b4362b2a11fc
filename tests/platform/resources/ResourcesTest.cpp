#include <filesystem>
#include <gmock/gmock.h>
#include <unistd.h>

#include "platform/audio/Audio.h"
#include "platform/core/EngineLog.h"
#include "platform/fonts/Font.h"
#include "platform/pictures/Picture.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "tests/support/Wave.h"

namespace platform {
namespace {

struct TestFolder {
    ~TestFolder() { std::filesystem::remove_all(path); }
    std::filesystem::path path =
        std::filesystem::temp_directory_path() / ("veltrane-resources-" + std::to_string(getpid()));
};

struct Weapon {
    std::string name;
    float range = 1;
    std::shared_ptr<Picture> icon;

    static void Describe(TypeBuilder<Weapon>& type) {
        type.Field<&Weapon::name>().Field<&Weapon::range>().Field<&Weapon::icon>();
    }
};

class Badge : public Component {
public:
    std::shared_ptr<Picture> picture;

    static void Describe(TypeBuilder<Badge>& type) { type.Field<&Badge::picture>(); }
};

class ResourcesTest : public testing::Test {
protected:
    void Write(const std::string& path, std::string_view content) {
        Files::Write(folder.path / path, content);
    }
    static std::string Png(int width) {
        auto file = Picture(width, 1).EncodePng();
        return {reinterpret_cast<const char*>(file.data()), file.size()};
    }

    TestFolder folder;
    Resources resources{folder.path / "assets"};
    LogCapture log;
};

TEST_F(ResourcesTest, FindsFilesWithoutTheirExtension) {
    Write("assets/Core/config.json", "{}");
    Write("assets/Core/compressed.bytes", std::string("\0\x1F", 2));
    Write("assets/scenes/Start.scene", "scene");
    EXPECT_EQ(resources.LoadText("Core/config"), "{}");
    EXPECT_EQ(resources.LoadBytes("Core/compressed"), (Bytes{std::byte{0}, std::byte{0x1F}}));
    EXPECT_EQ(resources.SceneText("Start"), "scene");
    for (std::string film : {"webm", "mp4"}) {
        Write("assets/films/" + film + "." + film, "film");
        EXPECT_TRUE(resources.LoadBytes("films/" + film)) << film;
    }
}

TEST_F(ResourcesTest, MissingDiffersFromEmpty) {
    Write("assets/empty.txt", "");
    EXPECT_EQ(resources.LoadText("empty"), "");
    EXPECT_EQ(resources.LoadBytes("empty"), Bytes());
    EXPECT_EQ(resources.LoadText("absent"), std::nullopt);
    EXPECT_FALSE(resources.LoadPicture("absent"));
    EXPECT_THAT(log.Entries(), testing::IsEmpty());
}

TEST_F(ResourcesTest, NoPathLeavesTheFolder) {
    Write("secret.txt", "secret");
    auto absolute = (folder.path / "secret").string();
    for (std::string path : {"../secret", "Core/../../secret", "/../secret", absolute.c_str()}) {
        log.Clear();
        EXPECT_EQ(resources.LoadText(path), std::nullopt) << path;
        EXPECT_EQ(log.Count(LogLevel::Error), 1u) << path;
    }
}

TEST_F(ResourcesTest, ReadsPicturesOnceAndLetsThemGo) {
    Write("assets/logo.png", Png(3));
    auto logo = resources.LoadPicture("logo");
    ASSERT_TRUE(logo);
    EXPECT_EQ(resources.LoadPicture("logo"), logo);
    Write("assets/logo.png", Png(4));
    logo.reset();
    EXPECT_EQ(resources.LoadPicture("logo")->Width(), 4);
}

TEST_F(ResourcesTest, FindsSoundsOfAllKinds) {
    for (std::string kind : {"ogg", "mp3", "aif", "wav", "xm", "mod", "it", "s3m"}) {
        Write("assets/" + kind + "/horn." + kind, MakeWave({1, 2}, 1, 4));
        EXPECT_TRUE(resources.LoadClip(kind + "/horn")) << kind;
    }
}

TEST_F(ResourcesTest, DamagedFilesGiveNoneAndAnErrorWithTheirPath) {
    for (auto file : {"art/logo.png", "art/logo.ttf", "art/logo.ogg"}) {
        Write(std::string("assets/") + file, "damaged");
    }
    EXPECT_FALSE(resources.LoadPicture("art/logo"));
    EXPECT_FALSE(resources.LoadFont("art/logo"));
    EXPECT_FALSE(resources.LoadClip("art/logo"));
    EXPECT_THAT(log.Texts(LogLevel::Error),
                testing::AllOf(testing::SizeIs(3), testing::Each(testing::HasSubstr("'art/logo'"))));
}

TEST_F(ResourcesTest, WhatIsProvidedStandsBeforeTheFiles) {
    Write("assets/logo.png", Png(3));
    auto shipped = resources.LoadPicture("logo");
    resources.Provide("logo", Png(5));
    EXPECT_EQ(resources.LoadPicture("logo")->Width(), 5);
    resources.Provide("logo", std::nullopt);
    EXPECT_EQ(resources.LoadPicture("logo")->Width(), 3);
}

TEST_F(ResourcesTest, PicturesMayStretchAsFrames) {
    Write("assets/UI/panel.png", Png(3));
    Write("assets/UI/panel.frame.json", R"({ "border": [1, 2, 3, 4] })");
    EXPECT_EQ(resources.LoadPicture("UI/panel")->border, (Vector4{1, 2, 3, 4}));
}

TEST_F(ResourcesTest, SettingsAreReadIntoTheirType) {
    Write("assets/icon.png", Png(3));
    Write("assets/settings/bow.json", R"({ "range": 30.5, "icon": "icon" })");
    auto bow = resources.LoadSettings<Weapon>("settings/bow");
    ASSERT_TRUE(bow);
    EXPECT_EQ(bow->range, 30.5f);
    EXPECT_EQ(bow->icon, resources.LoadPicture("icon"));
    EXPECT_FALSE(resources.LoadSettings<Weapon>("settings/absent"));
}

TEST_F(ResourcesTest, BadSettingsGiveNoneAndAnErrorWithTheirPath) {
    for (auto text : {R"({ "range": )", R"({ "range": "far" })", R"({ "icon": "absent" })", "[]"}) {
        log.Clear();
        resources.Provide("settings/bow", text);
        EXPECT_FALSE(resources.LoadSettings<Weapon>("settings/bow")) << text;
        EXPECT_THAT(log.Texts(LogLevel::Error), testing::ElementsAre(testing::HasSubstr("'settings/bow'")))
            << text;
    }
}

class ResourcesInScenesTest : public ResourcesTest {
protected:
    ResourcesInScenesTest() {
        AddComponent<Badge>(TypeRegistry::Instance(), "Test.Badge");
        resources.Serve(world);
        resources.Provide("icon", Png(3));
        resources.Provide(
            "Badge", R"({ "name": "Badge", "components": [ { "Test.Badge": { "picture": "icon" } } ] })");
    }

    ManualTime time;
    Clock clock{time};
    World world{clock, [this](const std::string& name) { return resources.SceneText(name); }};
};

TEST_F(ResourcesInScenesTest, TemplatesAreReadOnceAndShareTheirPictures) {
    auto original = resources.LoadTemplate("Badge");
    ASSERT_TRUE(original) << log.Texts(LogLevel::Error).front();
    EXPECT_EQ(resources.LoadTemplate("Badge"), original);
    EXPECT_EQ(world.Copy(*original)->Find<Badge>()->picture, resources.LoadPicture("icon"));
    EXPECT_FALSE(resources.LoadTemplate("absent"));
}

TEST_F(ResourcesInScenesTest, ScenesPlaceTemplatesByPath) {
    resources.Provide("scenes/Start", R"({ "objects": [ { "template": "Badge" } ] })");
    ASSERT_TRUE(world.LoadNow("Start"));
    EXPECT_TRUE(world.FindAny<Badge>()->picture);
}

TEST_F(ResourcesInScenesTest, BadTemplatesGiveNoneAndAnErrorWithTheirPath) {
    resources.Provide("Bad",
                      R"({ "name": "Badge", "components": [ { "Test.Badge": { "picture": "absent" } } ] })");
    EXPECT_FALSE(resources.LoadTemplate("Bad"));
    EXPECT_THAT(log.Texts(LogLevel::Error), testing::ElementsAre(testing::HasSubstr("'Bad'")));
}

}  // namespace
}  // namespace platform
