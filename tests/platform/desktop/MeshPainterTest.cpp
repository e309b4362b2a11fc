/*
 * Draws small scenes into an 80 by 60 window and checks single pixels to pin down how meshes,
 * shadows, fog, glass, skins, particles and pictures look. A test builds objects through World,
 * changes fields of the views or of the shared Scenery, and reads the result with PixelAt or
 * HueAt, which draw a new frame per call. Fades need both drawing and time: a draw lets a change
 * be noticed, then app.Advance lets it proceed, which is why some tests call HueAt and drop its
 * result. Blue mostly means that the background is visible.
 */
#include "platform/render/Light.h"
#include "platform/render/Particles.h"
#include "platform/render/PictureView.h"
#include "platform/render/Scenery.h"
#include "platform/render/SkinnedView.h"
#include "platform/render/Sky.h"
#include "tests/platform/desktop/WindowFixture.h"

using namespace std::chrono_literals;

namespace platform {
namespace {

class MeshPainterTest : public WindowFixture {
protected:
    // Tests start at high quality, so one that is about low quality has to switch by itself.
    MeshPainterTest() { Scenery::Current().quality = PictureQuality::High; }

    // Unlike AddCamera, this leaves the background at its default, so a test that uses it can't
    // take Blue for an empty pixel.
    static SceneObject* AddCameraAt(const Vector3& position, const Vector3& turn) {
        auto camera = World::Current().Create("Camera");
        camera->Add<Camera>();
        camera->SetPosition(position);
        camera->SetLocalEuler(turn);
        return camera;
    }
    static Light* AddSun(const Vector3& turn) {
        auto light = World::Current().Create("Sun")->Add<Light>();
        light->Owner().SetLocalEuler(turn);
        return light;
    }
    // The sum runs from 0 to 3 and leaves out alpha, so a limit of 0.3 is a tenth of the range
    // between black and white.
    static float Brightness(const Color& color) { return color.red + color.green + color.blue; }
    /// A mesh of one colour that covers the middle of the screen.
    static std::shared_ptr<Mesh> Pane(const Color& color, bool isSeeThrough) {
        // A copy, because the box from Mesh::Of is shared and giving it a new material would
        // change it for its other users.
        auto mesh = std::make_shared<Mesh>(*Mesh::Of(Shape::Box));
        mesh->materials = {std::make_shared<Material>(Material{"pane", color, 0, 0, isSeeThrough})};
        if (isSeeThrough) mesh->solidIndices = 0;
        return mesh;
    }
};

TEST_F(MeshPainterTest, ThingsThrowShadowsAwayFromTheSun) {
    AddCameraAt({0, 10, 0}, {90, 0, 0});  // from above: x to the right, z up
    AddSun({45, 90, 0});                  // shines down and to the right
    AddMesh(Shape::Plane, {}, White)->Owner().SetLocalScale({30, 1, 30});
    auto thing = AddMesh(Shape::Box, {0, 2, 0}, White);
    // The box floats 2 above the ground and the light falls at 45 degrees, so the middle of its
    // shadow lies 2 to the right of it. Column 52 is 12 pixels right of the centre and meets the
    // shadow; column 28 is as far to the left and stays lit.
    auto shade = Brightness(PixelAt(52, 30)), sun = Brightness(PixelAt(28, 30));
    EXPECT_LT(shade, sun - 0.3f);
    EXPECT_NEAR(Brightness(PixelAt(52, 50)), sun, 0.05f);

    // The shadow's edges don't flicker: when the camera moves a little, the shadow moves like everything
    // else.
    thing->Owner().SetPosition({0, 2, 2});
    // The box went 2 up the screen and took its shadow along, so this pixel must be lit at once,
    // with nothing left of the old shadow.
    EXPECT_NEAR(Brightness(PixelAt(52, 30)), sun, 0.05f);

    Scenery::Current().quality = PictureQuality::Low;
    thing->Owner().SetPosition({0, 2, 0});
    // At low quality a box that hasn't been given the role Still throws no shadow, so both sides
    // are equally bright.
    EXPECT_NEAR(Brightness(PixelAt(52, 30)), Brightness(PixelAt(28, 30)), 0.05f);
}

TEST_F(MeshPainterTest, LowQualityShowsShadowsOfWhatStandsStillOnTheGround) {
    Scenery::Current().quality = PictureQuality::Low;
    AddCameraAt({0, 10, 0}, {90, 0, 0});
    AddSun({45, 90, 0});
    auto ground = AddMesh(Shape::Plane, {}, White);
    ground->Owner().SetLocalScale({30, 1, 30});
    ground->role = MeshView::Role::Ground;
    // The ground needs its own copy of the plane, since its material gets the Ground finish. This
    // test gives the ground both that finish and the role Ground before it expects a shadow at low
    // quality.
    auto worn = std::make_shared<Mesh>(*Mesh::Of(Shape::Plane));
    auto asphalt = std::make_shared<Material>(Material{"asphalt", White});
    asphalt->finish = Material::Finish::Ground;
    worn->materials = {asphalt};
    ground->mesh = worn;
    auto thing = AddMesh(Shape::Box, {0, 2, 0}, White);
    auto darker = [&] { return Brightness(PixelAt(28, 30)) - Brightness(PixelAt(52, 30)); };
    EXPECT_LT(darker(), 0.2f);

    thing->role = MeshView::Role::Still;
    // The shadow of a still thing needn't appear in the next frame. The loop draws more frames
    // than the painter may take to notice it; with fewer, the check below could come too early.
    for (int frame = 0; frame < 130; ++frame) window.Draw();  // it is noticed after a while
    EXPECT_GT(darker(), 0.3f);
}

TEST_F(MeshPainterTest, ShadowsReachAsFarAsTheSettingsSay) {
    AddCameraAt({0, 55, 0}, {90, 0, 0});
    AddSun({45, 90, 0});
    // The scene of the first shadow test made 5.5 times larger: the camera is at 10 * 5.5 = 55,
    // the box at 2 * 5.5 = 11 and the ground is 30 * 5.5 = 165 wide. The picture keeps its
    // proportions, so columns 28 and 52 still compare light with shadow.
    AddMesh(Shape::Plane, {}, White)->Owner().SetLocalScale({165, 1, 165});
    AddMesh(Shape::Box, {0, 11, 0}, White)->Owner().SetLocalScale({5.5f, 5.5f, 5.5f});
    auto darker = [&] { return Brightness(PixelAt(28, 30)) - Brightness(PixelAt(52, 30)); };
    EXPECT_GT(darker(), 0.3f);
    // A lower resolution may coarsen the shadow but mustn't shorten its reach.
    Scenery::Current().settings.shadowResolution = ShadowResolution::Low;
    EXPECT_GT(darker(), 0.3f);
    // The ground is 55 away from the camera, far beyond 10, so the shadow has to vanish.
    Scenery::Current().settings.shadowDistance = 10;
    EXPECT_NEAR(darker(), 0, 0.05f);
}

TEST_F(MeshPainterTest, FogTakesTheColorOfTheSkyBehind) {
    AddCamera();
    auto sky = World::Current().Create("Sky")->Add<Sky>();
    sky->top = sky->horizon = Blue;
    for (auto quality : {PictureQuality::Low, PictureQuality::High}) {
        Scenery::Current().quality = quality;
        auto thing = AddMesh(Shape::Box, {0, 0, 5}, Red);
        EXPECT_EQ(HueAt(40, 30), Red);
        thing->Owner().SetPosition({0, 0, 900});
        // Made 300 wide, the box still covers the middle of the picture from 900 away. Without
        // that, Blue could simply mean that the pixel missed it.
        thing->Owner().SetLocalScale({300, 300, 1});
        EXPECT_EQ(HueAt(40, 30), Blue);
        sky->fog = 0;
        EXPECT_EQ(HueAt(40, 30), Red);
        // Fog has to be back before the next quality is tried, or the far box would stay red
        // there.
        sky->fog = 0.0026f;
        thing->Owner().DestroyNow();
    }
}

TEST_F(MeshPainterTest, GlassShowsWhatIsBehindWhateverTheOrder) {
    AddCamera();
    auto add = [&](std::shared_ptr<const Mesh> mesh, float ahead) {
        auto view = AddMesh(Shape::Box, {0, 0, ahead}, White);
        // The mesh set here is drawn in place of the shape that AddMesh was given.
        view->mesh = std::move(mesh);
        return view;
    };
    for (auto quality : {PictureQuality::Low, PictureQuality::High}) {
        Scenery::Current().quality = quality;
        auto near = add(Pane({1, 0, 0, 0.6f}, true), 2), far = add(Pane({0, 1, 0, 0.6f}, true), 4);
        auto solid = add(Pane(Blue, false), 6);
        // Blending by alpha 0.6 gives, before lighting, 0.6 red, 0.4 * 0.6 = 0.24 green and 0.4 *
        // 0.4 = 0.16 blue. That is the order checked below, and it leaves blue above 0.1.
        auto mixed = PixelAt(40, 30);
        EXPECT_GT(mixed.red, mixed.green);  // the nearer pane covers the farther one
        EXPECT_GT(mixed.green, mixed.blue);
        EXPECT_GT(mixed.blue, 0.1f);

        // At 5 the red pane is now behind the green one at 4, though it was created first. The
        // order must come from the distance and not from the order of creation.
        near->Owner().SetPosition({0, 0, 5});
        auto turned = PixelAt(40, 30);
        EXPECT_GT(turned.green, turned.red);

        // A solid material may become transparent, and the other way round.
        far->OwnMaterial("pane")->isSeeThrough = false;
        EXPECT_EQ(HueAt(40, 30), Green);
        far->Owner().SetActive(false);
        near->Owner().SetActive(false);
        *solid->OwnMaterial("pane") = {"pane", {0, 0, 1, 0}, 0, 0, true};
        // PixelAt doesn't round, so a pane with alpha 0 must leave the blue background exactly as
        // it is.
        EXPECT_EQ(PixelAt(40, 30), Blue);
        solid->Owner().DestroyNow();
    }
}

TEST_F(MeshPainterTest, LeavesOutOnlyWhatIsOutOfSight) {
    AddCamera();
    // Only the rim of a large thing reaches into the picture, its middle lies far outside.
    auto wide = AddMesh(Shape::Box, {-52, 0, 20}, Green);
    // The box reaches from x -102 to -2, so only its right end is in view.
    wide->Owner().SetLocalScale({100, 1, 1});
    EXPECT_EQ(HueAt(30, 30), Green);
    wide->Owner().SetPosition({0, -1, -60});  // a long path that begins far behind the camera
    // With its middle at z -60 and a length of 130 the path ends at z 5, just in front of the
    // camera. Its top is at y -0.5, so it shows in the lower part of the picture and leaves the
    // middle free.
    wide->Owner().SetLocalScale({1, 1, 130});
    EXPECT_EQ(HueAt(40, 50), Green);

    auto hidden = AddMesh(Shape::Box, {0, 0, 2}, Red);
    EXPECT_EQ(HueAt(40, 30), Red);
    hidden->Owner().SetLayer(7);
    // The mask has all bits set but bit 7, so this camera skips the layer that the red box was
    // just put in.
    Scenery::Current().CurrentCamera()->layers = ~(1u << 7);
    EXPECT_EQ(HueAt(40, 30), Blue);
}

TEST_F(MeshPainterTest, SkinFollowsItsBones) {
    AddCamera();
    auto mesh = std::make_shared<Mesh>(*Mesh::Of(Shape::Box));
    mesh->skin.resize(mesh->vertices.size());
    for (size_t i = 0; i < mesh->skin.size(); ++i) {
        if (mesh->vertices[i].position.x > 0)
            mesh->skin[i].bones[0] = 1;  // the right half follows the second bone
    }
    mesh->toBones.resize(2);
    // The inverse takes vertices from the mesh into the space of the second bone, which rests at x
    // 0.5. A vertex at x 0.5 becomes 0 there, and with the bone at 0.5 it ends up at 0.5 again, so
    // the box starts undistorted.
    mesh->toBones[1] = Matrix4::FromPose({0.5f, 0, 0}, {}, {1, 1, 1}).Inverse();

    auto object = World::Current().Create("Doll");
    auto view = object->Add<SkinnedView>();
    view->mesh = mesh;
    view->color = Green;
    for (int i = 0; i < 2; ++i) view->bones.push_back(World::Current().Create("Bone"));
    view->bones[0]->SetPosition({0, 0, 4});
    view->bones[1]->SetPosition({0.5f, 0, 4});
    EXPECT_EQ(HueAt(40, 30), Green);
    EXPECT_EQ(HueAt(60, 30), Blue);
    view->bones[1]->SetPosition({2, 0, 4});  // pulls the right side along
    EXPECT_EQ(HueAt(60, 30), Green);

    for (auto& skin : mesh->skin) {
        // The right edge now mixes two bones: 0.6 * 2 + 0.4 * 0.5 = 1.4 instead of 2, which no
        // longer reaches column 66.
        if (skin.bones[0] == 1) skin.weights = {0.6f, 0.4f, 0, 0};
    }
    // The skin was changed in place, so the pointer is the same; the new version tells the painter
    // that its copy is out of date.
    ++mesh->version;
    EXPECT_EQ(HueAt(66, 30), Blue);  // the first bone holds it back
    Scenery::Current().settings.bonesPerVertex = 1;
    // With one bone per vertex the first one counts in full and not just by 0.6, so the edge is
    // back at x 2.
    EXPECT_EQ(HueAt(66, 30), Green);
    object->SetPosition({100, 0, 0});  // no vertex follows the object itself, only its bones
    EXPECT_EQ(HueAt(40, 30), Green);
}

TEST_F(MeshPainterTest, ShowsSimplerMeshesFromAfarAndDentsAtOnce) {
    AddCamera();
    auto view = AddMesh(Shape::Box, {0, 0, 4}, White);
    view->mesh = Pane(Red, false);
    view->farMesh = Pane(Green, false);
    EXPECT_EQ(HueAt(40, 30), Red);
    app.Advance(1s);  // nothing is drawn in this second, so the mesh then changes at once, without fading
    view->farFrom = 2;
    // The view is 4 away, which is beyond farFrom, so the simpler green mesh takes over.
    EXPECT_EQ(HueAt(40, 30), Green);
    app.Advance(1s);
    // The mesh is part of a larger object that begins nearer to the camera.
    view->wholeBounds = {{0, 0, 3}, 2};
    // Distance is now measured to the whole object, which begins nearer than farFrom, so the
    // detailed mesh returns although the view itself hasn't moved.
    EXPECT_EQ(HueAt(40, 30), Red);
    app.Advance(1s);
    view->wholeBounds = {};
    // An empty mesh is a valid simpler mesh and draws nothing, whereas the null pointer below
    // means that there is none and the detailed mesh stays at this distance.
    view->farMesh = std::make_shared<Mesh>();
    EXPECT_EQ(HueAt(40, 30), Blue);

    app.Advance(1s);
    view->farMesh = nullptr;
    auto shared = view->mesh;
    // OwnMesh gives this view a mesh of its own to change. The pointer kept in shared shows at the
    // end that the original vertices weren't touched.
    auto& dented = view->OwnMesh();
    EXPECT_EQ(HueAt(40, 30), Red);
    // The pane spanned x -0.5 to 0.5 and now spans 0.7 to 1.7, so it leaves the middle and covers
    // column 56.
    for (auto& vertex : dented.vertices) vertex.position.x += 1.2f;
    ++dented.version;
    EXPECT_EQ(HueAt(40, 30), Blue);
    EXPECT_EQ(HueAt(56, 30), Red);
    EXPECT_EQ(shared->vertices[0].position, Mesh::Of(Shape::Box)->vertices[0].position);
}

TEST_F(MeshPainterTest, MeshesMakeRoomForSimplerOnesPixelByPixel) {
    AddCamera();
    auto view = AddMesh(Shape::Box, {0, 0, 4}, White);
    view->mesh = Pane(Red, false);
    view->farMesh = Pane(Green, false);
    // Counts over eight neighbouring columns, with a new frame for each. The sums below hold only
    // because the fade stands still until app.Advance is called.
    auto count = [&](const Color& hue) {
        int found = 0;
        for (int x = 36; x < 44; ++x) found += HueAt(x, 30) == hue;
        return found;
    };
    for (auto quality : {PictureQuality::High, PictureQuality::Low}) {
        Scenery::Current().quality = quality;
        view->farFrom = 40;
        view->goneFrom = 50;
        // Nothing is drawn during this second, so the limits just set apply without a fade. In the
        // second round this also ends the state in which the mesh was gone.
        app.Advance(1s);
        EXPECT_EQ(count(Red), 8);
        view->farFrom = 1;
        // These draws also start the fade. Without them the time that follows would pass undrawn,
        // and the mesh would change at once.
        EXPECT_GT(count(Red), 6);  // the change to the simpler mesh has only begun
        app.Advance(200ms);
        EXPECT_GT(count(Red), 1);
        EXPECT_GT(count(Green), 1);
        EXPECT_EQ(count(Red) + count(Green), 8);  // each pixel shows one of the two meshes
        app.Advance(200ms);
        EXPECT_EQ(count(Green), 8);
        // The view is 4 away and so beyond goneFrom; the simpler mesh gives way to the background
        // in the same gradual manner.
        view->goneFrom = 2;
        EXPECT_GT(count(Green), 6);
        app.Advance(200ms);
        EXPECT_GT(count(Green), 1);
        EXPECT_GT(count(Blue), 1);
        app.Advance(200ms);
        EXPECT_EQ(count(Blue), 8);
    }
}

TEST_F(MeshPainterTest, WhatStandsBeforeTheCameraMakesRoomWhenItMay) {
    AddCamera();
    auto view = World::Current().Create("Figure")->Add<SkinnedView>();
    view->Owner().SetPosition({0, 0, 1.5f});
    view->mesh = Pane(Red, false);
    EXPECT_EQ(HueAt(40, 30), Red);
    view->hiddenWithin = 2;
    for (auto quality : {PictureQuality::Low, PictureQuality::High}) {
        Scenery::Current().quality = quality;
        auto seen = [&](float away) {
            view->Owner().SetPosition({0, 0, away});
            // Drawn only so that the new distance is noticed and the fade begins; the next 400 ms
            // let it finish before the pixels are counted.
            HueAt(40, 30);
            app.Advance(400ms);
            int found = 0;
            for (int x = 36; x < 44; ++x) found += HueAt(x, 30) == Red;
            return found;
        };
        EXPECT_EQ(seen(1.5f), 0);
        // A remainder of 0 allows just 0 or 8 red pixels. The figure may be gone or whole at each
        // distance, but it must never come to rest half faded.
        for (auto away = 3.6f; away > 1; away -= 0.2f) EXPECT_EQ(seen(away) % 8, 0) << "half of it, " << away;
        EXPECT_EQ(seen(3.6f), 8);
    }
}

TEST_F(MeshPainterTest, TheFootOfWhatIsInTheWayStays) {
    AddCamera();
    AddMesh(Shape::Box, {0, 0, 9}, Green)->Owner().SetLocalScale({20, 20, 0.1f});
    auto wall = AddMesh(Shape::Box, {0, 0, 5}, White);
    wall->Owner().SetLocalScale({4, 4, 0.1f});
    wall->mesh = Pane(Red, false);
    wall->farMesh = Pane(Blue, false);
    constexpr int Above = 24, Below = 36;  // pixels from the top of the screen
    for (auto quality : {PictureQuality::Low, PictureQuality::High}) {
        Scenery::Current().quality = quality;
        // The wall is 5 away: farFrom 40 shows its red mesh and farFrom 1 the blue one, so the
        // fade is tried with both.
        for (auto& [farFrom, hue] : {std::pair(40.0f, Red), std::pair(1.0f, Blue)}) {
            wall->farFrom = farFrom;
            // Draws once and waits, so that the change between the two meshes is over before the
            // wall starts to fade.
            HueAt(40, Above);
            app.Advance(1s);
            wall->isInTheWay = true;
            // Height 0 is level with the camera, so the wall stays below the middle row of the
            // screen and gives way above it.
            wall->staysBelow = 0;
            EXPECT_EQ(HueAt(40, Above), hue) << "it has only begun to fade";
            app.Advance(1s);
            EXPECT_EQ(HueAt(40, Above), Green);
            EXPECT_EQ(HueAt(40, Below), hue);
            wall->isInTheWay = false;
            EXPECT_EQ(HueAt(40, Below), hue);
            app.Advance(1s);
            EXPECT_EQ(HueAt(40, Above), hue);
            // Once the wall is whole again the height is reset for it, so each round has to set
            // staysBelow anew.
            EXPECT_EQ(wall->staysBelow, MeshView::Nowhere);
        }
        // The wall now reaches from z -5 to 15 around the camera. Row 5 looks up through its top
        // and row 55 down at its bottom. Red is expected although farFrom is still 1, because from
        // inside the distance is less than that.
        wall->Owner().SetLocalScale({4, 4, 20});  // the camera is inside the house
        wall->isInTheWay = true;
        wall->staysBelow = 0;
        HueAt(40, 5);
        app.Advance(1s);
        EXPECT_EQ(HueAt(40, 5), Green);
        EXPECT_EQ(HueAt(40, 55), Red);
        wall->isInTheWay = false;
        // The next quality starts with the thin wall again.
        wall->Owner().SetLocalScale({4, 4, 0.1f});
    }
}

/// The camera looks through a wall that its plane hides. A thing that crosses the plane looks solid.
TEST_F(MeshPainterTest, ShowsOnlyWhatIsBeforeTheCut) {
    AddCamera();
    AddMesh(Shape::Box, {0, 0, 2}, Red)->Owner().SetLocalScale({20, 20, 0.1f});
    AddMesh(Shape::Box, {3, 0, 4}, Blue)->Owner().SetLocalScale({3, 3, 6});
    AddMesh(Shape::Box, {0, 0, 9}, Green)->Owner().SetLocalScale({20, 20, 0.1f});
    auto camera = Scenery::Current().CurrentCamera();
    for (auto quality : {PictureQuality::Low, PictureQuality::High}) {
        Scenery::Current().quality = quality;
        camera->cut = Camera::NoCut;
        EXPECT_EQ(HueAt(40, 30), Red);
        // The plane is z - 4 = 0, and what gives a positive value stays. The red wall at 2 gives
        // -2 and is hidden, the green one at 9 gives 5. The blue box spans z 1 to 7, so the plane
        // cuts it open, yet it must still look solid.
        camera->cut = {0, 0, 1, -4};
        EXPECT_EQ(HueAt(40, 30), Green);
        EXPECT_EQ(HueAt(70, 30), Blue);
    }
}

TEST_F(MeshPainterTest, WhomThePlayerFollowsShinesThroughWhatHidesHim) {
    AddCamera();
    // Only the first wall hides the player, who stands at 5; the one at 6 is behind him.
    auto wall = AddMesh(Shape::Box, {0, 0, 3}, Green), back = AddMesh(Shape::Box, {0, 0, 6}, Blue);
    for (auto hides : {wall, back}) hides->Owner().SetLocalScale({4, 4, 0.1f});
    auto player = AddMesh(Shape::Box, {0, 0, 5}, Red);
    for (auto quality : {PictureQuality::Low, PictureQuality::High}) {
        Scenery::Current().quality = quality;
        auto seen = [&] {
            HueAt(40, 30);
            int found = 0;
            for (int x = 36; x < 44; ++x) found += HueAt(x, 30) == Red;
            return found;
        };
        Scenery::Current().followed = {};
        EXPECT_EQ(seen(), 0);
        Scenery::Current().followed = {&player->Owner()};
        // Some pixels of the player come through and others still show the wall, so he can be made
        // out without the wall seeming to be gone.
        EXPECT_GT(seen(), 1);
        EXPECT_LT(seen(), 7);
        wall->Owner().SetActive(false);
        EXPECT_EQ(seen(), 8);
        wall->Owner().SetActive(true);
    }
}

TEST_F(MeshPainterTest, TheWindMovesWhatIsLoose) {
    AddCamera();
    auto loose = Pane(Red, false), firm = Pane(Green, false);
    for (auto& vertex : loose->vertices) vertex.sway = 60'000;
    AddMesh(Shape::Box, {-0.9f, 0, 6}, White)->mesh = loose;
    AddMesh(Shape::Box, {0.9f, 0, 6}, White)->mesh = firm;
    int here = 0;
    for (int i = 0; i < 10; ++i) {
        // Looks at ten moments, because at a single one the loose pane might just be in its usual
        // place. The firm pane must be there each time.
        app.Advance(700ms);
        here += HueAt(36, 30) == Red;
        EXPECT_EQ(HueAt(44, 30), Green);
    }
    EXPECT_LT(here, 5);
}

TEST_F(MeshPainterTest, CutsNoHolesIntoCrowns) {
    AddCamera();
    auto leaf = Pane(Red, false);
    // The least sway, next to the 60'000 of the test before: the mesh counts as loose but hardly
    // moves. Even this near to the camera its middle has to stay filled.
    for (auto& vertex : leaf->vertices) vertex.sway = 1;
    AddMesh(Shape::Box, {0, 0, 3}, White)->mesh = leaf;
    for (auto quality : {PictureQuality::Low, PictureQuality::High}) {
        Scenery::Current().quality = quality;
        EXPECT_EQ(HueAt(40, 30), Red);
    }
}

TEST_F(MeshPainterTest, LampsShineBehindSomeWindowsOnly) {
    AddCamera();
    auto sky = World::Current().Create("Sky")->Add<Sky>();
    auto house = AddMesh(Shape::Box, {0, 0, 20}, White);
    house->Owner().SetLocalScale({60, 40, 1});
    auto windows = Pane({0, 0, 0, 1}, false);
    auto pane = std::make_shared<Material>(*windows->materials[0]);
    pane->finish = Material::Finish::Window;
    windows->materials = {pane};
    house->mesh = windows;
    auto lit = [&] {
        int found = 0;
        // Samples 16 columns, from 2 to 77. The checks below want between 2 and 13 of them lit,
        // which means some windows but not nearly all.
        for (int x = 2; x < 80; x += 5) found += Brightness(PixelAt(x, 30)) > 0.8f;
        return found;
    };
    // Fog would mix the sky's colour into the black house and could be mistaken for light.
    sky->fog = 0;
    EXPECT_EQ(lit(), 0);
    sky->lamps = 1;
    EXPECT_GT(lit(), 1);
    EXPECT_LT(lit(), 14);
}

TEST_F(MeshPainterTest, ParticlesCoverOrBrightenWhatIsBehindThem) {
    AddCamera();
    auto object = World::Current().Create("Smoke");
    object->SetPosition({0, 0, 4});
    auto smoke = object->Add<Particles>();
    smoke->size = {20, 20};
    smoke->speed = {0, 0};
    smoke->color = {1, 0, 0, 1};
    // No steady flow and a burst of one leave a single large particle, which stays where it is as
    // its speed is 0.
    smoke->rate = 0;
    smoke->burst = 1;
    smoke->Stop();
    // Starts afresh, so that the burst happens with the settings made above.
    smoke->Play();
    app.Advance(100ms);
    EXPECT_EQ(HueAt(40, 30), Red);
    smoke->isBright = true;
    // A bright particle is added to what is behind it: red and the blue background give magenta
    // here, red and the green wall give yellow below.
    EXPECT_EQ(HueAt(40, 30), (Color{1, 0, 1, 1}));

    auto wall = AddMesh(Shape::Box, {0, 0, 2}, Green);
    EXPECT_EQ(HueAt(40, 30), Green);
    wall->Owner().SetPosition({0, 0, 7});
    EXPECT_EQ(HueAt(40, 30), (Color{1, 1, 0, 1}));

    smoke->Stop(true);
    object->SetPosition({0, 0, 1});
    smoke->Play();
    app.Advance(100ms);
    EXPECT_EQ(HueAt(40, 30), Green) << "smoke around the camera would hide everything";
}

TEST_F(MeshPainterTest, ShowsPicturesOnSignsAndOnTheGround) {
    AddCameraAt({0, 0, -4}, {});
    auto sign = World::Current().Create("Sign")->Add<PictureView>();
    sign->picture = std::make_shared<Picture>(2, 1);  // red at the left, green at the right
    // Two pixels of four bytes each, in the order red, green, blue, alpha.
    std::ranges::copy(std::array<uint8_t, 8>{255, 0, 0, 255, 0, 255, 0, 255},
                      sign->picture->Change().begin());
    sign->size = {4, 2};
    EXPECT_EQ(HueAt(22, 30), Red);
    EXPECT_EQ(HueAt(58, 30), Green);
    sign->Owner().SetLocalEuler({0, 180, 0});  // from behind
    // Seen from behind the picture is mirrored, so green is now at the left. With facesCamera the
    // sign's own turn no longer matters.
    EXPECT_EQ(HueAt(22, 30), Green);
    sign->facesCamera = true;
    EXPECT_EQ(HueAt(22, 30), Red);

    // A corner that the sign doesn't reach, kept as the colour of an empty pixel.
    auto nothing = PixelAt(2, 2);
    sign->largest = 0.2f;  // at most 12 pixels, however near the camera is
    // 0.2 of the height of 60 is 12 pixels, so the sign covers columns 34 to 46: 32 is just
    // outside, 37 inside its left half.
    EXPECT_EQ(PixelAt(32, 30), nothing);
    EXPECT_EQ(HueAt(37, 30), Red);
    sign->largest = 0;
    sign->replacesShadow = true;
    auto faint = PixelAt(22, 30);
    EXPECT_GT(faint.red, nothing.red);
    Scenery::Current().quality = PictureQuality::Low;
    // A picture that replaces a shadow is only faint at high quality and must be stronger at low
    // quality.
    EXPECT_GT(PixelAt(22, 30).red, faint.red);
    EXPECT_EQ(HueAt(22, 30), Red);

    auto sky = World::Current().Create("Sky")->Add<Sky>();
    sky->top = sky->horizon = Blue;
    sign->isLamplight = true;
    // Lamplight adds nothing while the sky's lamps are at 0, so just the sky is seen.
    EXPECT_EQ(HueAt(22, 30), Blue);
    sky->lamps = 1;
    EXPECT_EQ(HueAt(22, 30), (Color{1, 0, 1, 1}));  // the lamp's light is added to the colour behind it
}

TEST_F(MeshPainterTest, PaintsInFewerPixelsThanTheScreenHas) {
    AddCamera();
    AddMesh(Shape::Box, {0, 0, 2}, Red);
    Scenery::Current().worldResolution = Vector2{8, 6};
    // Each painted pixel fills 10 by 10 pixels of the window. Positions are still given in window
    // pixels, since the finished frame keeps its width of 80.
    EXPECT_EQ(HueAt(40, 30), Red);
    EXPECT_EQ(HueAt(3, 3), Blue);
    EXPECT_EQ(window.LastFrame()->Width(), 80);
}

}  // namespace
}  // namespace platform
