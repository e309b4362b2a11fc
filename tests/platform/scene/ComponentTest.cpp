#include "tests/platform/scene/SceneTest.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

namespace platform {
namespace {

std::vector<std::string> events;

class Witness : public Component {
public:
    void OnCreate() override { Tell("create"); }
    void OnEnable() override { Tell("enable"); }
    void OnStart() override { Tell("start"); }
    void OnStep() override { Tell("step"); }
    void OnFrame() override { Tell("frame"); }
    void OnLateFrame() override { Tell("late"); }
    void OnDisable() override { Tell("disable"); }
    void OnDestroy() override { Tell("destroy"); }

private:
    void Tell(const std::string& what) { events.push_back(Owner().Name() + " " + what); }
};

class ComponentTest : public SceneTest {
protected:
    void SetUp() override { events.clear(); }
    std::vector<std::string> Taken() { return std::exchange(events, {}); }
};

TEST_F(ComponentTest, GoesThroughItsLifeInOrder) {
    auto object = world.CreateInactive("A");
    auto witness = object->Add<Witness>();
    EXPECT_THAT(Taken(), IsEmpty());
    object->SetActive(true);
    EXPECT_THAT(Taken(), ElementsAre("A create", "A enable"));
    AdvanceFrames(1);
    EXPECT_THAT(Taken(), ElementsAre("A start", "A step", "A frame", "A late"));
    witness->SetEnabled(false);
    AdvanceFrames(1);
    EXPECT_THAT(Taken(), ElementsAre("A disable"));
    witness->SetEnabled(true);
    AdvanceFrames(1);
    EXPECT_THAT(Taken(), ElementsAre("A enable", "A step", "A frame", "A late"));
    object->Destroy();
    EXPECT_THAT(Taken(), IsEmpty());
    AdvanceFrames(1);
    EXPECT_THAT(Taken(), ElementsAre("A step", "A frame", "A late", "A disable", "A destroy"));
}

}  // namespace
}  // namespace platform
