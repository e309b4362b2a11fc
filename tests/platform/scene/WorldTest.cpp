#include "platform/scene/World.h"
#include "tests/platform/scene/SceneTest.h"
#include "tests/platform/scene/Witness.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace platform {
namespace {

class WorldTest : public SceneTest {
protected:
    void SetUp() override {
        AddComponent<Witness>(TypeRegistry::Instance(), "Test.Witness");
        Witness::Taken();
        scenes["Town"] = R"({"objects": [
            { "name": "House", "components": [{ "Test.Witness": {} }],
              "children": [{ "name": "Door", "components": [{ "Test.Witness": {} }] }] },
            { "name": "Tree", "components": [{ "Test.Witness": {} }] } ]})";
        scenes["Sky"] = R"({"objects": [{ "name": "Cloud" }]})";
    }

    void WriteDownScenes() {
        world.SceneLoaded.Add(
            [this](const SceneHandle& scene, LoadMode) { told.push_back("+" + scene->Name()); });
        world.SceneUnloaded.Add([this](const SceneHandle& scene) { told.push_back("-" + scene->Name()); });
    }
    std::vector<std::string> SceneNames() {
        std::vector<std::string> names;
        for (auto& scene : world.Scenes()) names.push_back(scene->Name());
        return names;
    }

    std::vector<std::string> told;
};

TEST_F(WorldTest, LoadCreatesAllThenTellsThenStarts) {
    std::vector<std::string> before;
    world.SceneLoaded.Add([&](const SceneHandle& scene, LoadMode) {
        EXPECT_TRUE(scene->IsLoaded());
        before = Witness::Taken();
    });
    auto load = world.Load("Town");
    AdvanceFrames(1);
    EXPECT_GT(load->Progress(), 0);
    EXPECT_FALSE(load->IsDone());
    EXPECT_EQ(world.FindByName("Tree"), nullptr);
    AdvanceFrames(1);
    EXPECT_TRUE(load->IsDone());
    EXPECT_EQ(load->Progress(), 1);
    EXPECT_EQ(load->Target(), world.ActiveScene());
    EXPECT_THAT(before, ElementsAre("House create", "House enable", "Door create", "Door enable",
                                    "Tree create", "Tree enable"));
    EXPECT_THAT(Witness::Taken(), IsEmpty());
    AdvanceFrames(1);
    EXPECT_THAT(Witness::Taken(), ElementsAre("House start", "Door start", "Tree start", "House step",
                                              "Door step", "Tree step", "House frame", "Door frame",
                                              "Tree frame", "House late", "Door late", "Tree late"));
}

TEST_F(WorldTest, ReloadEndsTheOldObjectsBeforeTheNewOnesBegin) {
    auto old = world.LoadNow("Town");
    WriteDownScenes();
    Witness::Taken();
    world.LoadNow("Town");
    EXPECT_FALSE(old->IsValid() || old->IsLoaded());
    EXPECT_THAT(Witness::Taken(),
                ElementsAre("House disable", "Door disable", "House destroy", "Door destroy", "Tree disable",
                            "Tree destroy", "House create", "House enable", "Door create", "Door enable",
                            "Tree create", "Tree enable"));
    EXPECT_THAT(told, ElementsAre("-Town", "+Town"));
}

TEST_F(WorldTest, ScenesComeAndGoBesideOthers) {
    world.LoadNow("Town");
    WriteDownScenes();
    auto sky = world.LoadNow("Sky", LoadMode::Additive);
    EXPECT_TRUE(world.FindByName("Cloud") && world.FindByName("Tree"));
    EXPECT_EQ(world.ActiveScene()->Name(), "Town");
    world.SetActiveScene(sky);
    EXPECT_EQ(world.Create("Bird")->InScene(), sky.get());

    auto unload = world.Unload(sky);
    ASSERT_TRUE(unload);
    AdvanceFrames(1);
    EXPECT_TRUE(unload->IsDone());
    EXPECT_FALSE(sky->IsValid());
    EXPECT_EQ(world.FindByName("Bird"), nullptr);
    EXPECT_EQ(world.ActiveScene()->Name(), "Town");
    EXPECT_THAT(told, ElementsAre("+Sky", "-Sky"));
    EXPECT_EQ(world.Unload(sky), nullptr);
    EXPECT_EQ(world.Unload(world.KeptScene()), nullptr);
}

TEST_F(WorldTest, KeptObjectsSurviveLoads) {
    auto top = world.Create("Top");
    Ref<SceneObject> kept = world.Create("Host", top);
    kept->SetPosition({1, 0, 0});
    kept->Add<Witness>();
    Witness::Taken();
    kept->KeepThroughLoads();
    EXPECT_EQ(kept->Parent(), nullptr);
    world.LoadNow("Sky");
    EXPECT_TRUE(kept && kept->IsActive());
    EXPECT_THAT(Witness::Taken(), IsEmpty());
    EXPECT_EQ(world.FindByName("Top"), nullptr);
}

TEST_F(WorldTest, ABadSceneChangesNothing) {
    scenes["Bad"] =
        R"({"objects": [{ "name": "Cloud", "components": [{ "Test.Witness": {} }, { "X": {} }] }]})";
    world.LoadNow("Town");
    Witness::Taken();
    LogCapture log;
    for (auto name : {"Bad", "Missing", ""}) {
        auto load = world.Load(name);
        bool isTold = false;
        load->Done.Add([&] { isTold = true; });
        AdvanceFrames(2);
        EXPECT_TRUE(load->HasFailed() && load->IsDone() && isTold);
        EXPECT_EQ(world.LoadNow(name), nullptr);
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 6u);
    EXPECT_TRUE(world.FindByName("House"));
    EXPECT_THAT(SceneNames(), ElementsAre("Kept", "Town"));
}

TEST_F(WorldTest, ACallbackCanLoadOverItsOwnScene) {
    class Leaver : public Component {
    public:
        void OnDisable() override {
            EXPECT_TRUE(World().FindByName("Other"));
            World().LoadNow("Sky");
        }
    };
    Ref<SceneObject> leaver = world.Create("Leaver");
    leaver->Add<Leaver>();
    world.Create("Other");
    world.LoadNow("Town");
    EXPECT_FALSE(leaver);
    EXPECT_THAT(SceneNames(), ElementsAre("Kept", "Sky"));
    EXPECT_TRUE(world.FindByName("Cloud"));
    EXPECT_THAT(Witness::Taken(), IsEmpty());
    AdvanceFrames(1);
}

TEST_F(WorldTest, EndsItsObjectsWithItself) {
    auto own = std::make_unique<World>(clock, nullptr);
    Ref<SceneObject> object = own->Create("A");
    object->Add<Witness>();
    own->Load("Town");
    own.reset();
    EXPECT_FALSE(object);
    EXPECT_THAT(Witness::Taken(), ElementsAre("A create", "A enable", "A disable", "A destroy"));
}

}  // namespace
}  // namespace platform
