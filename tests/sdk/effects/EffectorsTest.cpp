#include "platform/app/App.h"
#include "platform/canvas/Canvas.h"
#include "platform/canvas/Image.h"
#include "platform/render/Material.h"
#include "platform/render/MeshView.h"
#include "platform/render/Particles.h"
#include "sdk/effects/RotateEffector.h"
#include "sdk/effects/ScaleEffector.h"
#include "tests/sdk/effects/EffectTest.h"

namespace Veltrane::Effects {
namespace {

using Internal::TransformationsController;

class EffectorsTest : public EffectTest {
protected:
    EffectorsTest() { AddBehaviour(BehaviourType::Play); }

    void ShowAt(float t) {
        effect.SetProgress(t);
        app.Advance(20ms);
    }
    TransformationsController& Controller() { return *object.Find<TransformationsController>(); }
};

void ExpectNear(const Vector3& a, const Vector3& b, float distance = 0.001f) {
    EXPECT_TRUE(TransformationsController::IsNear(a, b, distance))
        << a.x << ' ' << a.y << ' ' << a.z << " is not " << b.x << ' ' << b.y << ' ' << b.z;
}

TEST_F(EffectorsTest, OffsetsAddUpAndScalesMultiply) {
    object.SetLocalPosition({1, 2, 3});
    object.SetLocalScale({2, 2, 2});
    for (auto offset : {Vector3{10, 0, 0}, {0, 5, 0}}) {
        auto& slide = AddEffector("Slide");
        slide.intValues = {0, 0};
        slide.vectorValues = {offset, {}};
    }
    auto& scale = AddEffector("Scale");
    scale.intValues = {1, 1};
    scale.floatValues = {1, 2};
    auto& narrowing = AddEffector("Scale");
    narrowing.intValues = {0, 1};
    narrowing.vectorValues = {{1, 1, 1}, {0.5f, 1, 1}};
    ShowAt(1);
    ExpectNear(object.LocalPosition(), {11, 7, 3});
    ExpectNear(object.LocalScale(), {2, 4, 4});

    Controller().SetAbsoluteScale(99, {3, 3, 3});
    app.Advance(20ms);
    ExpectNear(object.LocalScale(), {3, 6, 6});
}

TEST_F(EffectorsTest, APlaceThatOthersGaveItIsTheNewRest) {
    auto& slide = AddEffector("Slide");
    slide.intValues = {0, 0};
    slide.vectorValues = {{10, 0, 0}, {}};
    ShowAt(1);
    object.SetLocalPosition({10.04f, 0, 0});  // too small a difference to matter
    ShowAt(0.5f);
    ExpectNear(object.LocalPosition(), {5, 0, 0});
    object.SetLocalPosition({50, 0, 0});
    ShowAt(0.25f);
    ExpectNear(object.LocalPosition(), {52.5f, 0, 0});
}

TEST_F(EffectorsTest, ANewParentKeepsThePlaceThatOthersGave) {
    auto& slide = AddEffector("Slide");
    slide.intValues = {0, 0};
    slide.vectorValues = {{10, 0, 0}, {}};
    ShowAt(0);
    object.SetLocalPosition({50, 0, 0});
    Controller().Reparent(World::Current().Create("Parent"));
    ExpectNear(object.LocalPosition(), {50, 0, 0});
}

TEST_F(EffectorsTest, ACopyBeginsAtRest) {
    object.SetLocalPosition({7, 0, 0});
    object.SetLocalScale({2, 2, 2});
    object.SetLocalRotation(Quaternion::FromEuler({0, 90, 0}));
    auto& slide = AddEffector("Slide");
    slide.intValues = {0, 0};
    slide.vectorValues = {{10, 0, 0}, {}};
    AddEffector("Rotate").vectorValues = {{0, 0, 0}, {0, 0, 60}};
    auto& scale = AddEffector("Scale");
    scale.intValues = {1, 1};
    scale.floatValues = {0, 1};
    ShowAt(0.5f);
    ExpectNear(object.LocalScale(), {1, 1, 1});

    auto isAtRest = [&](const SceneObject& copy, float size) {
        ExpectNear(copy.LocalPosition(), {7, 0, 0});
        ExpectNear(copy.LocalEuler(), {0, 90, 0});
        ExpectNear(copy.LocalScale(), {size, size, size});
    };
    auto copy = World::Current().Copy(object);
    isAtRest(*copy, 2);
    copy->SetLocalScale({4, 4, 4});  // as game code does that wants a larger copy
    auto own = copy->Find<Effect>();
    own->SetProgress(0.5f);
    app.Advance(20ms);
    ExpectNear(copy->LocalScale(), {2, 2, 2});
    isAtRest(*World::Current().Copy(*copy), 4);
    ExpectNear(object.LocalScale(), {1, 1, 1});
}

TEST_F(EffectorsTest, TurnsAllTheWayHoweverFar) {
    AddEffector("Rotate").vectorValues = {{0, 0, 0}, {0, 0, 350}};
    for (auto& [t, degrees] : {std::pair{0.25f, 87.5f}, {0.5f, 175.0f}, {0.75f, 262.5f}, {1.0f, 350.0f}}) {
        ShowAt(t);
        EXPECT_NEAR(object.LocalEuler().z, degrees, 0.1f);
    }
}

TEST_F(EffectorsTest, ACurveMayLeaveItsRange) {
    AddEffector("Rotate").vectorValues = {{0, 0, 0}, {0, 0, 90}};
    effect.data.mainEffectCurve = {{{0, 0, -3, -3}, {1, 1, -3, -3}}};
    ShowAt(0.2f);
    EXPECT_NEAR(object.LocalEuler().z, 0, 0.1f);
    ShowAt(0.8f);
    EXPECT_NEAR(object.LocalEuler().z, 90, 0.1f);
}

TEST_F(EffectorsTest, OlderScalesAreAbsolute) {
    object.SetLocalScale({5, 5, 5});
    auto& scale = AddEffector("Scale");
    scale.intValues = {1};
    scale.floatValues = {1, 3};
    ShowAt(1);
    ExpectNear(object.LocalScale(), {3, 3, 3});
    EXPECT_EQ(effect.GetEffector<ScaleEffector>()->Data().intValues, (std::vector<int32_t>{1, 0}));
}

TEST_F(EffectorsTest, AShakeEndsAtRest) {
    auto& shake = AddEffector("Shake");
    shake.intValues = {4};
    shake.vectorValues = {{1, 1, 0}, {0, 0, 20}};
    auto farthest = 0.0f;
    effect.Play();
    for (int i = 0; i < 40; ++i) {
        app.Advance(20ms);
        farthest = std::max(farthest, object.LocalPosition().Length());
    }
    EXPECT_GT(farthest, 0.1f);
    EXPECT_LT(farthest, 1.5f);
    app.Advance(1s);
    ExpectNear(object.LocalPosition(), {});
    EXPECT_EQ(object.LocalRotation(), Quaternion());
}

TEST_F(EffectorsTest, SlidesInFromJustOutsideTheScreen) {
    auto canvas = World::Current().Create("Canvas");
    canvas->Add<Canvas>();
    object.SetParent(canvas);
    auto& rectangle = platform::Rectangle::Of(object);
    rectangle.SetAnchoredPosition({-300, 40});
    rectangle.SetSize({100, 50});
    object.SetLocalScale({2, 2, 2});
    auto& slide = AddEffector("Slide");
    slide.intValues = {static_cast<int>(Internal::SlideDirection::Right), 1};
    slide.vectorValues = {{}, {}};
    ShowAt(0.001f);
    auto width = platform::Rectangle::Of(*canvas).Size().x;
    EXPECT_NEAR(rectangle.AnchoredPosition().x, width / 2 + 100, 2);
    EXPECT_EQ(rectangle.AnchoredPosition().y, 40);
    ShowAt(1);
    EXPECT_EQ(rectangle.AnchoredPosition().x, -300);
}

TEST_F(EffectorsTest, FadesWhateverDrawsTheObject) {
    AddEffector("Alpha").floatValues = {0.2f, 0.6f};
    auto image = object.Add<Image>();
    auto mesh = World::Current().Create("Mesh");
    auto view = mesh->Add<MeshView>();
    auto glass = std::make_shared<Material>();
    view->materials = {glass};
    auto other = mesh->Add<Effect>();
    other->data = effect.data;
    effect.Skip();
    other->Skip();
    EXPECT_FLOAT_EQ(image->OwnColor().alpha, 0.6f);
    EXPECT_FLOAT_EQ(view->materials.front()->color.alpha, 0.6f);
    EXPECT_FLOAT_EQ(glass->color.alpha, 1);  // the shared material is unchanged: other objects use it, too
}

/// Counts how often the effect lets sparks fly.
class PlayOnceTest : public EffectorsTest {
protected:
    PlayOnceTest() {
        sparks.playsAtOnce = false;
        AddEffector("PlayParticle").objectValues = {Ref<Object>(&sparks.Owner())};
    }
    bool HavePlayed() {
        auto played = sparks.IsPlaying();
        sparks.Stop(true);
        return played;
    }
    Particles& sparks = *World::Current().Create("Sparks")->Add<Particles>();
};

TEST_F(PlayOnceTest, PlaysAgainAfterItWasBackAtTheStart) {
    sparks.Stop(true);
    effect.SetProgress(0.5f);
    EXPECT_TRUE(HavePlayed());
    effect.SetProgress(0.8f);
    EXPECT_FALSE(HavePlayed());
    effect.SetProgress(0);
    effect.SetProgress(0.1f);
    EXPECT_TRUE(HavePlayed());
}

TEST_F(PlayOnceTest, OfShowsAloneItPlaysAtEachShow) {
    effect.controlMode = ControlMode::TransitionShow;
    sparks.Stop(true);
    effect.Initialize();
    for (int i = 0; i < 2; ++i) {
        effect.BeginTransition(true);
        EXPECT_TRUE(HavePlayed());
        effect.SetProgress(0.5f);
        effect.SetProgress(1);
        EXPECT_FALSE(HavePlayed());
        effect.BeginTransition(false);  // a hide
        effect.SetProgress(1);
        EXPECT_FALSE(HavePlayed());
    }
}

}  // namespace
}  // namespace Veltrane::Effects
