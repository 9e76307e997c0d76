#include "engine/render/Graphics.h"

#include <SDL2/SDL.h>
#include <epoxy/gl.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/render/Environment.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/render/Solids.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Terrain.h"
#include "engine/render/ViewBlocker.h"
#include "engine/render/Window.h"
#include "engine/render/WorldText.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "support/FreshProcess.h"
#include "support/TestWorld.h"

using namespace engine;

// A square that faces the camera, which looks along z.
static MeshRef Square(float half = 0.5f) {
    auto mesh = std::make_shared<Mesh>();
    mesh->vertices = {{-half, -half, 0}, {-half, half, 0}, {half, half, 0}, {half, -half, 0}};
    mesh->normals.assign(4, Vector3::Back);
    mesh->uv = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    mesh->triangles = {0, 1, 2, 0, 2, 3};
    return mesh;
}

static float Brightness(Color color) { return (color.r + color.g + color.b) / 3; }

// A world that draws into a window of 64 by 64 pixels in memory.
class GraphicsTest : public testing::Test {
protected:
    GraphicsTest() {
        Graphics().Attach(&window);
        camera.clear = Camera::Clear::Color;
        camera.fieldOfView = 90;  // at distance 1 the view is 2 wide
    }

    MeshRenderer& Show(Color color, Vector3 position, float half = 0.5f) {
        auto& renderer = GameObject::Create("Square").AddComponent<MeshRenderer>();
        renderer.mesh = Square(half);
        renderer.transform.SetPosition(position);
        renderer.materials = {std::make_shared<Material>("Paint", color)};
        renderer.materials[0]->unlit = true;
        return renderer;
    }
    Color At(int x, int y) {
        if (pictureOf != world.Time().Frame()) picture = Graphics().Capture();
        pictureOf = world.Time().Frame();
        return picture->GetPixel(x, y);
    }
    void Frame() { world.Step(1.0 / 60); }

    Window window{{.title = "Test", .width = 64, .height = 64, .offscreen = true}};
    TestWorld world;
    Camera& camera = GameObject::Create("Camera").AddComponent<Camera>();
    TextureRef picture;
    int64_t pictureOf = -1;
};

TEST_F(GraphicsTest, DrawsWhatTheCameraSees) {
    auto& front = Show(Color::Red, {-0.5f, 0.5f, 1});
    auto& behind = Show(Color::Green, {-1, 1, 2}, 1);  // twice as far away and twice as large
    auto& turned = Show(Color::Blue, {0.5f, -0.5f, 1});
    turned.transform.SetEulerAngles({0, 180, 0});
    Frame();
    EXPECT_EQ(At(16, 48), Color::Red);
    EXPECT_EQ(At(48, 16), Color::Black);  // seen from behind

    turned.OwnMaterial().twoSided = true;
    front.transform.SetPosition({-1.5f, 1.5f, 3});
    camera.background = Color::Yellow;
    Frame();
    EXPECT_EQ(At(48, 16), Color::Blue);
    EXPECT_EQ(At(16, 48), Color::Green);
    EXPECT_NEAR(At(48, 60).g, Color::Yellow.g, 0.01f);

    behind.gameObject.SetActive(false);
    Destroy(&turned.gameObject);
    Frame();
    EXPECT_EQ(At(16, 48), Color::Red);
    EXPECT_NE(At(48, 16), Color::Blue);
}

TEST_F(GraphicsTest, LettersShowOnlyFromTheirFront) {
    auto& sign = GameObject::Create("Sign").AddComponent<WorldText>();
    sign.transform.SetPosition({0, 0, 1});
    sign.text = "MMMM";
    sign.lineHeight = 2;
    const auto isWritten = [&] {
        Frame();
        for (int x = 0; x < 64; ++x)
            if (Brightness(At(x, 32)) > 0.5f) return true;
        return false;
    };
    EXPECT_TRUE(isWritten());
    sign.transform.SetEulerAngles({0, 180, 0});
    EXPECT_FALSE(isWritten());
}

TEST_F(GraphicsTest, WhoDivesSeesAllInTheColourOfTheWater) {
    Show(Color::White, {0, 0, 30}, 20).materials[0]->unlit = false;
    Environment::Current().waters = {{{{0, -10, 0}, {50, 10, 50}}, Color(0, 0.6f, 0.7f)}};
    camera.transform.SetPosition({0, 1, 0});
    Frame();
    EXPECT_NEAR(At(32, 32).r, At(32, 32).b, 0.2f);
    camera.transform.SetPosition({0, -1, 0});
    Frame();
    EXPECT_LT(At(32, 32).r, 0.1f);
    EXPECT_GT(At(32, 32).b, 0.2f);
}

TEST_F(GraphicsTest, WhatAHouseHidesIsNotDrawn) {
    for (int i = 0; i < 5; ++i) Show(Color::Red, {0.3f * float(i), 0, 20});
    Frame();
    const size_t all = Graphics().LastCost().triangles;
    auto& house = GameObject::Create("House").AddComponent<ViewBlocker>();
    house.boxes = {{{0, 0, 10}, {5, 5, 3}}};
    Frame();
    EXPECT_EQ(Graphics().LastCost().triangles, 0u);
    camera.transform.SetPosition({0, 0, 2});
    Frame();
    EXPECT_EQ(Graphics().LastCost().triangles, all) << "through the windows, as the viewer is close to the house";
    camera.transform.SetPosition(Vector3::Zero);
    house.transform.SetPosition({9, 0, 0});
    Frame();
    EXPECT_EQ(Graphics().LastCost().triangles, all);
}

TEST_F(GraphicsTest, CamerasDrawOneOverTheOther) {
    Show(Color::Red, {0, 0, 1}, 2);
    Show(Color::Green, {0, 0, 5}, 1).gameObject.SetLayer(5);
    camera.layerMask = ~(1u << 5);
    auto& second = GameObject::Create("Second").AddComponent<Camera>();
    second.depth = 1;
    second.layerMask = 1 << 5;
    // The picture of the second camera covers the first one's picture, whatever its distance.
    second.clear = Camera::Clear::Depth;
    Frame();
    EXPECT_EQ(At(32, 32), Color::Green);
    EXPECT_EQ(At(4, 4), Color::Red);

    second.clear = Camera::Clear::Nothing;  // now the things that the first camera has drawn hide it
    Frame();
    EXPECT_EQ(At(32, 32), Color::Red);

    second.clear = Camera::Clear::Color;
    second.background = Color::Blue;
    second.viewport = {0.5f, 0, 0.5f, 1};
    Frame();
    EXPECT_EQ(At(4, 32), Color::Red);
    EXPECT_EQ(At(48, 60), Color::Blue);
    EXPECT_EQ(At(48, 32), Color::Green);
}

TEST_F(GraphicsTest, BlendsFromBehindToTheFront) {
    // The near square is made first, so the order of drawing must not depend on that.
    auto& near = Show(Color::Red.WithAlpha(0.5f), {0, 0, 1}, 2);
    auto& far = Show(Color::Green, {0, 0, 2}, 4);
    near.materials[0]->transparent = far.materials[0]->transparent = true;
    Frame();
    EXPECT_NEAR(At(32, 32).r, 0.5f, 0.02f);
    EXPECT_NEAR(At(32, 32).g, 0.5f, 0.02f);

    far.sortingOrder = 1;
    Frame();
    EXPECT_EQ(At(32, 32), Color::Green);

    far.materials[0]->transparent = false;
    near.materials[0]->additive = true;
    near.transform.SetPosition({0, 0, 3});
    Frame();
    EXPECT_EQ(At(32, 32), Color::Green);  // solid things hide blended ones behind them
    near.materials[0]->onTop = true;
    Frame();
    EXPECT_NEAR(At(32, 32).r, 0.5f, 0.02f);
    EXPECT_NEAR(At(32, 32).g, 1, 0.02f);
}

TEST_F(GraphicsTest, PaintHidesPanesBehindItButNoFlamesInFront) {
    struct Sheet {
        Color color;
        float distance;
        int order;
    };
    for (const auto& [color, distance, order] : {Sheet{Color::Red.WithAlpha(0.5f), 1, 0},  // a flame
                                                 Sheet{Color::Green, 1.99f, -1},           // the newest paint
                                                 Sheet{Color::Blue, 1.99f, -2}, Sheet{Color::White, 2, 0}}) {
        auto& sheet = Show(color, {0, 0, distance}, 4);
        sheet.materials[0]->transparent = true;
        sheet.sortingOrder = order;
    }
    Frame();
    EXPECT_NEAR(At(32, 32).r, 0.5f, 0.02f);
    EXPECT_NEAR(At(32, 32).g, 0.5f, 0.02f);
    EXPECT_NEAR(At(32, 32).b, 0, 0.02f);
}

TEST_F(GraphicsTest, TexturesFollowTheirPixelsAndOffset) {
    auto texture = std::make_shared<Texture>(2, 2, Color::Blue);
    texture->smooth = false;
    texture->repeats = true;
    texture->SetPixel(0, 0, Color::Red);  // lower left
    auto& board = Show(Color::White, {0, 0, 1}, 1);
    board.materials[0]->texture = texture;
    Frame();
    EXPECT_EQ(At(16, 16), Color::Red);
    EXPECT_EQ(At(48, 48), Color::Blue);

    board.materials[0]->textureOffset = {0.5f, 0};
    texture->SetPixel(1, 1, Color::Green);
    texture->Changed();
    Frame();
    EXPECT_EQ(At(48, 16), Color::Red);
    EXPECT_EQ(At(16, 48), Color::Green);

    // Pictures in shades of grey are stored in a smaller format.
    for (Color color : {Color::Black, Color::White, Color::Blue}) {
        for (int i = 0; i < 4; ++i) texture->SetPixel(i % 2, i / 2, color);
        texture->Changed();
        Frame();
        EXPECT_EQ(At(16, 16), color);
    }
}

TEST_F(GraphicsTest, PicturesOfCamerasAreReadAndShown) {
    auto& left = Show(Color::Red, {-10, 0, 1}, 0.5f);
    auto& eye = GameObject::Create("Eye").AddComponent<Camera>();
    eye.transform.SetPosition({-10, 0, 0});
    eye.fieldOfView = 90;
    eye.clear = Camera::Clear::Color;
    eye.background = Color::Clear;
    eye.target = std::make_shared<RenderTexture>(32, 32);
    eye.SetEnabled(false);
    EXPECT_EQ(eye.target->Read()->GetPixel(16, 16), Color::Clear);
    eye.Draw();
    EXPECT_EQ(eye.target->Read()->GetPixel(16, 16), Color::Red);
    EXPECT_EQ(eye.target->Read()->GetPixel(2, 2), Color::Clear);  // the background stays transparent

    // A screen in the world shows what the camera `eye` sees in the same frame.
    Show(Color::White, {0, 0, 1}, 1).materials[0]->texture = eye.target;
    eye.SetEnabled(true);
    left.OwnMaterial().color = Color::Green;
    Frame();
    EXPECT_EQ(At(32, 32), Color::Green);
}

TEST_F(GraphicsTest, PaintsOverThePicture) {
    class Paint : public Component {
    public:
        TextureRef texture = std::make_shared<Texture>(1, 2, Color::Green);
        void LateUpdate() override {
            Painter& painter = ScreenPainter();
            painter.PushClip({0, 0, 32, 64});
            painter.PushClip({16, 16, 64, 64});
            painter.Quad(nullptr, {{0, 0}, {0, 64}, {64, 64}, {64, 0}}, {}, Color(0.2f, 0.4f, 0.6f));
            painter.PopClip();
            painter.PopClip();
            painter.Quad(texture, {{40, 40}, {40, 60}, {60, 60}, {60, 40}}, {0, 0, 1, 1}, Color::White);
            painter.Line({0, 8}, {64, 8}, 3, Color::White);
        }
    };
    auto& paint = GameObject::Create("Paint").AddComponent<Paint>();
    paint.texture->smooth = false;
    paint.texture->SetPixel(0, 1, Color::Red);  // the upper pixel
    Frame();
    EXPECT_NEAR(At(24, 32).b, 0.6f, 0.003f);  // the colour exactly as set
    EXPECT_EQ(At(8, 32), Color::Black);       // left of the inner clip
    EXPECT_EQ(At(36, 32), Color::Black);      // right of the outer clip
    EXPECT_EQ(At(50, 45), Color::Green);
    EXPECT_EQ(At(50, 55), Color::Red);
    EXPECT_EQ(At(32, 8), Color::White);
    Frame();
    EXPECT_EQ(ScreenPainter().Batches().size(), 3u);  // the painter begins anew in every frame
}

TEST_F(GraphicsTest, SunAndLampsLightAndShadowsDarken) {
    // A white wall that is lit by the sun behind the camera, and a square that shades the wall's middle.
    Environment& environment = Environment::Current();
    environment.towardsSun = {0, 1, -1};
    environment.fogMode = Atmosphere::FogMode::None;
    auto& wall = Show(Color::White, {0, 0, 4}, 4);
    wall.materials[0]->unlit = false;
    auto& square = Show(Color::White, {0, 3, 1}, 0.7f);
    square.transform.SetEulerAngles({45, 0, 0});
    Frame();
    const float lit = Brightness(At(8, 32)), shaded = Brightness(At(32, 32));
    EXPECT_GT(lit, shaded + 0.2f);
    square.castsShadows = false;
    Frame();
    EXPECT_NEAR(Brightness(At(32, 32)), lit, 0.05f);

    // At night a lamp lights what is within its range, and a spot light only what it points at.
    environment.sunIntensity = environment.ambientIntensity = 0;
    environment.towardsSun = {0, 1, 0};
    Frame();
    EXPECT_LT(Brightness(At(32, 32)), 0.05f);
    auto& lamp = GameObject::Create("Lamp").AddComponent<Light>();
    lamp.transform.SetPosition({-2, 0, 2});
    lamp.range = 3;
    Frame();
    EXPECT_GT(Brightness(At(16, 32)), 0.3f);
    EXPECT_LT(Brightness(At(60, 32)), 0.05f);
    lamp.kind = Light::Kind::Spot;
    lamp.transform.SetEulerAngles({0, 180, 0});
    Frame();
    EXPECT_LT(Brightness(At(16, 32)), 0.05f);
}

TEST_F(GraphicsTest, GlassInTheMiddleOfAThingThrowsNoShadow) {
    Environment& environment = Environment::Current();
    environment.towardsSun = {0, 1, -1};
    environment.fogMode = Atmosphere::FogMode::None;
    Show(Color::White, {0, 0, 4}, 4).materials[0]->unlit = false;
    auto& window = Show(Color::White, {0, 3, 1});
    window.transform.SetEulerAngles({45, 0, 0});
    window.mesh = std::make_shared<Mesh>();
    for (const float x : {-1.5f, 0.0f, 1.5f}) {
        if (x > -1) window.mesh->partStarts.push_back(uint32_t(window.mesh->triangles.size()));
        window.mesh->Append(*Square(0.75f), {{x, 0, 0}, {}});
    }
    auto glass = std::make_shared<Material>("Glass");
    glass->transparent = true;
    const auto isShaded = [&](int x) { return Brightness(At(x, 32)) + 0.1f < Brightness(At(4, 32)); };
    Frame();
    for (const int x : {20, 32, 44}) EXPECT_TRUE(isShaded(x)) << x;
    window.materials = {window.materials[0], glass, window.materials[0]};
    Frame();
    EXPECT_TRUE(isShaded(20));
    EXPECT_FALSE(isShaded(32));
    EXPECT_TRUE(isShaded(44));
}

TEST_F(GraphicsTest, ShadowsReachTheGroundFarBelow) {
    // From a tower the camera looks at the ground. A thing flies beside its view, on the side of the sun.
    Environment& environment = Environment::Current();
    environment.towardsSun = {1, 1, 0};
    environment.fogMode = Atmosphere::FogMode::None;
    const Quaternion down = Quaternion::Euler(90, 0, 0);
    camera.transform.SetPose({0, 30, 0}, down);
    auto& ground = Show(Color::White, {0, 0, 0}, 40);
    ground.transform.SetRotation(down);
    ground.materials[0]->unlit = false;
    auto& flyer = Show(Color::White, {33, 28, 0}, 3);
    flyer.transform.SetRotation(down);
    const auto shade = [&] {
        Frame();
        return Brightness(At(20, 32)) - Brightness(At(37, 32));
    };
    EXPECT_GT(shade(), 0.1f);
}

TEST_F(GraphicsTest, AWallStaysAsBrightWhenManyLampsComeIntoView) {
    Environment& environment = Environment::Current();
    environment.sunIntensity = environment.ambientIntensity = 0;
    environment.fogMode = Atmosphere::FogMode::None;
    Show(Color::White, {0, 0, 10}, 8).materials[0]->unlit = false;
    const auto addLamp = [](Vector3 place, float range, float intensity) {
        auto& lamp = GameObject::Create("Lamp").AddComponent<Light>();
        lamp.transform.SetPosition(place);
        lamp.range = range;
        lamp.intensity = intensity;
    };
    Graphics().SetQuality(5);
    for (int i = 0; i < 40; ++i) addLamp({0, 0, 80}, 2, 1);
    addLamp({0, 0, 8}, 4, 1);
    Frame();
    EXPECT_GT(Brightness(At(32, 32)), 0.3f) << "the last lamp is the nearest";
    Graphics().SetQuality(3);
    for (int i = 0; i < 16; ++i) addLamp({6, 0, 1}, 2, 16);  // nearer and brighter, but beside the view
    Frame();
    const float before = Brightness(At(32, 32));
    EXPECT_GT(before, 0.3f);
    camera.transform.SetEulerAngles({0, 30, 0});
    Frame();
    EXPECT_NEAR(Brightness(At(13, 32)), before, 0.05f);
}

TEST_F(GraphicsTest, CornersAreDarkAndWallsFarBehindAThingAreNot) {
    camera.clear = Camera::Clear::Sky;
    Environment::Current().fogMode = Atmosphere::FogMode::None;
    Show(Color::White, {0, 0, 1}, 2);  // the wall
    auto& thing = Show(Color::White, {-0.5f, 0, 0.92f}, 0.5f);
    const auto besideIt = [&] {
        Frame();
        float darkest = 1;
        for (int x = 34; x < 44; ++x) darkest = std::min(darkest, Brightness(At(x, 32)));
        return Brightness(At(60, 32)) - darkest;
    };
    EXPECT_GT(besideIt(), 0.02f);
    thing.transform.SetPosition({-0.5f, 0, 0.54f});
    EXPECT_LT(besideIt(), 0.004f);
}

TEST_F(GraphicsTest, WhatItHasTakenOverLooksAsBefore) {
    auto& ball = Show(Color::White, {0, 0, 3});
    auto mesh = std::make_shared<Mesh>(Solids::Ball(Vector3::One));
    for (Vector3 vertex : mesh->vertices) mesh->colors.push_back(vertex.x > 0 ? Color::Red : Color::Blue);
    ball.mesh = mesh;
    ball.materials[0]->unlit = false;
    const auto look = [&](float distance) {
        ball.transform.SetPosition({0, 0, distance});
        Frame();
        return Graphics().Capture()->Pixels();
    };
    // From afar the ball is drawn with fewer triangles, which are computed only when they are needed.
    const auto near = look(2), far = look(9);
    ball.mesh = std::make_shared<Mesh>(*mesh);
    Graphics().TakeOver(ball.mesh);
    EXPECT_EQ(ball.mesh->vertices.capacity(), 0) << "that is what it is for";
    EXPECT_EQ(look(2), near);
    EXPECT_EQ(look(9), far);
}

TEST_F(GraphicsTest, ThingsOfOneShapeKeepTheirOwnColoursAndEnds) {
    auto& left = Show(Color::White, {-0.5f, 0, 1});
    auto& right = Show(Color::White, {0.5f, 0, 1});
    left.mesh->colors.assign(4, Color::Red);
    right.mesh->colors.assign(4, Color::Blue);
    Frame();
    EXPECT_EQ(At(16, 32), Color::Red);
    EXPECT_EQ(At(48, 32), Color::Blue);

    for (Vector3& corner : left.mesh->vertices) corner.x /= 4;
    left.mesh->Changed();
    Frame();
    EXPECT_EQ(At(6, 32), Color::Black);
    EXPECT_EQ(At(38, 32), Color::Blue);

    Destroy(&left.gameObject);
    for (int i = 0; i < 70; ++i) Frame();  // meshes that nobody uses any more are freed once a second
    EXPECT_EQ(At(16, 32), Color::Black);
    EXPECT_EQ(At(48, 32), Color::Blue);
}

TEST_F(GraphicsTest, NoGrassGrowsThroughFloors) {
    auto& ground = GameObject::Create("Ground").AddComponent<Terrain>([](Terrain& terrain) {
        terrain.Resize(8, {8, 8});
        auto blade = std::make_shared<Mesh>(Solids::Box({0.5f, 0.2f, 0.5f}, 0));
        blade->colors.assign(blade->vertices.size(), Color::Red);
        terrain.details = {{"Grass", blade, std::vector<uint8_t>(64, 9)}};
    });
    ground.transform.SetPosition({-4, 0, -4});
    camera.transform.SetPose({0, 4, 0}, Quaternion::Euler(90, 0, 0));
    const auto reds = [&](int from) {
        Frame();
        int sum = 0;
        for (int y = 0; y < 64; ++y)
            for (int x = from; x < from + 28; ++x) sum += At(x, y).r > 1.5f * At(x, y).g;
        return sum;
    };
    const int left = reds(0), right = reds(36);
    ASSERT_GT(left, 1000);
    ground.KeepClear({Bounds::FromMinMax({-5, 0.05f, -5}, {-0.2f, 0.25f, 5}),
                      // A floor, and a roof with room for grass below it.
                      Bounds::FromMinMax({0, 2, -5}, {5, 2.2f, 5})});
    EXPECT_LT(reds(0), left / 10);
    EXPECT_NEAR(reds(36), right, right / 10);
    ground.KeepClear({});
    EXPECT_EQ(reds(0), left);
}

TEST_F(GraphicsTest, GrassIsForgottenSomeTimeAfterSomebodyWasNear) {
    auto blade = std::make_shared<Mesh>(Solids::Box({0.5f, 0.2f, 0.5f}, 0));
    blade->colors.assign(blade->vertices.size(), Color::Red);
    auto& ground = GameObject::Create("Ground").AddComponent<Terrain>([&](Terrain& terrain) {
        terrain.Resize(32, {32, 32});
        terrain.details = {{"Grass", blade, std::vector<uint8_t>(32 * 32, 9)}};
        terrain.detailDistance = 6;
    });
    const auto grassAfterAbsence = [&](int seconds) {
        camera.transform.SetPosition({28, 4, 28});
        world.RunFrames(seconds, 1);
        camera.transform.SetPosition({4, 4, 4});
        Frame();
        return At(32, 32);
    };
    camera.transform.SetRotation(Quaternion::Euler(90, 0, 0));
    const Color red = grassAfterAbsence(0);
    ASSERT_GT(red.r, red.b);
    auto blue = std::make_shared<Mesh>(*blade);
    blue->colors.assign(blue->vertices.size(), Color::Blue);
    ground.details[0].mesh = blue;  // grass that grows from now on is blue
    EXPECT_EQ(grassAfterAbsence(1), red);
    EXPECT_GT(grassAfterAbsence(20).b, red.b);
}

TEST_F(GraphicsTest, FarThingsFadeIntoTheSky) {
    camera.clear = Camera::Clear::Sky;
    camera.farDistance = 2000;
    Environment::Current().fogDensity = 0.01f;
    Environment::Current().clouds = 0;
    Frame();
    const Color sky = At(20, 36);
    EXPECT_GT(At(32, 40).r, At(32, 62).r + 0.1f);  // the sky is a deeper blue further up
    auto& board = Show(Color::Red, {0, 0, 900}, 900);
    board.materials[0]->unlit = false;
    Frame();
    EXPECT_NEAR(At(20, 36).g, sky.g, 0.02f);
    board.transform.SetPosition({0, 0, 10});
    Frame();
    EXPECT_GT(At(20, 36).r, At(20, 36).g + 0.2f);
}

TEST_F(GraphicsTest, SkinsFollowTheirBones) {
    auto& body = GameObject::Create("Body").AddComponent<SkinnedMeshRenderer>();
    body.mesh = Square(0.2f);
    body.mesh->weights.assign(4, {{1}, {1}});
    body.materials = {std::make_shared<Material>("Skin", Color::Red)};
    body.materials[0]->unlit = true;
    auto& root = GameObject::Create("Root", &body.transform).GetTransform();
    auto& hand = GameObject::Create("Hand", &root).GetTransform();
    body.bones = {Ref<Transform>(root), Ref<Transform>(hand)};
    hand.SetPosition({0.5f, 0.5f, 1});
    Frame();
    EXPECT_EQ(At(48, 48), Color::Red);
    EXPECT_EQ(At(32, 32), Color::Black);
}

// Needed by effects such as a singer's rings of sound, which must face the way that the singer looks.
TEST_F(GraphicsTest, SolidParticlesTurnWithTheObjectThatTheyMoveWith) {
    for (const bool local : {false, true}) {
        auto& system = GameObject::Create("Effect").AddComponent<ParticleSystem>([&](ParticleSystem& made) {
            made.mesh = Square();
            made.materials = {std::make_shared<Material>("Paint")};
            made.materials[0]->unlit = true;
            made.local = local;
            made.rate = 0;
        });
        system.transform.SetPose({0, 0, 1}, Quaternion::Euler(0, 180, 0));
        Particle particle;
        particle.position = local ? Vector3::Zero : system.transform.Position();
        particle.lifetime = 10;
        system.Emit(particle);
        Frame();
        EXPECT_EQ(At(32, 32), local ? Color::Black : Color::White);  // the square is seen from behind
        system.gameObject.SetActive(false);
    }
}

TEST_F(GraphicsTest, SmokeFadesBeforeAWallAndSparksDoNot) {
    camera.clear = Camera::Clear::Sky;
    Environment::Current().fogMode = Atmosphere::FogMode::None;
    Show(Color::Black, {0, 0, 6}, 12);
    auto& smoke = GameObject::Create("Smoke").AddComponent<ParticleSystem>();
    smoke.playOnEnable = false;
    smoke.startSpeed = {0, 0};
    smoke.startColor = smoke.startColorTo = Color::White;
    const auto brightness = [&](float size, float beforeWall) {
        smoke.Stop(true);
        Particle puff;
        puff.position = {0, 0, 6 - beforeWall};
        puff.size = size;
        puff.lifetime = 10;
        smoke.Emit(puff);
        Frame();
        return Brightness(At(32, 32));
    };
    Graphics().SetQuality(5);
    for (const int samples : {0, 4}) {
        Graphics().antialiasing = samples;
        const float whole = brightness(3, 2);
        EXPECT_GT(whole, 0.5f);
        EXPECT_NEAR(brightness(3, 0.25f), whole / 2, 0.1f);
        EXPECT_LT(brightness(3, 0.02f), 0.1f);
        EXPECT_GT(brightness(0.5f, 0.02f), whole * 0.7f);
    }
    Graphics().effects.ambientOcclusion = false;
    EXPECT_GT(brightness(3, 0.02f), 0.5f) << "nothing tells how far away the wall is";
}

TEST_F(GraphicsTest, EffectsEatSurfacesAway) {
    auto& square = Show(Color::White, {0, 0, 1}, 1);
    square.materials[0]->hiddenAbove = 0.5f;
    Frame();
    EXPECT_EQ(At(32, 16), Color::White);
    EXPECT_EQ(At(32, 48), Color::Black);

    square.materials[0]->hiddenAbove = 0;
    auto& picture = GameObject::Create("Picture").AddComponent<SpriteRenderer>();
    picture.sprite = MakeSprite(std::make_shared<Texture>(4, 4, Color::White));
    picture.sprite->pixelsPerUnit = 2;
    picture.transform.SetPosition({0, 0, 1});
    for (Renderer* surface : std::initializer_list<Renderer*>{&square, &picture}) {
        SCOPED_TRACE(surface->Name());
        square.SetEnabled(surface == &square);
        picture.SetEnabled(surface == &picture);
        int left[3];
        for (int i = 0; i < 3; ++i) {
            surface->OwnMaterial(0).dissolve = i * 0.5f;
            Frame();
            left[i] = 0;
            for (int y = 0; y < 64; ++y)
                for (int x = 0; x < 64; ++x) left[i] += At(x, y).r > 0.1f;
        }
        EXPECT_GT(left[0], 4000);
        EXPECT_LT(left[1], left[0] * 3 / 4);
        EXPECT_GT(left[1], left[0] / 4);
        EXPECT_EQ(left[2], 0);
    }
}

const SceneBuilder nextScene("TestNextScene", 1, "Nothing", [](Scene&) {});

TEST_F(GraphicsTest, WorldsShareTheWindow) {
    auto& square = Show(Color::Red, {0, 0, 1}, 1);
    Frame();
    {
        TestWorld other;
        Graphics().Attach(&window);
        auto& eye = GameObject::Create("Camera").AddComponent<Camera>();
        eye.clear = Camera::Clear::Color;
        auto& same = GameObject::Create("Same").AddComponent<MeshRenderer>();
        same.mesh = square.mesh;
        same.materials = {std::make_shared<Material>("Paint", Color::Green)};
        same.materials[0]->unlit = true;
        same.transform.SetPosition({0, 0, 1});
        other.Step(1.0 / 60);
        EXPECT_EQ(Graphics().Capture()->GetPixel(32, 32), Color::Green);
        const auto next = GetScenes().Load("TestNextScene");  // frees what the old scene was drawn with
        ASSERT_TRUE(other.RunUntil([&] { return next->IsDone(); }));
    }
    EXPECT_EQ(At(32, 32), Color::Red);
    Frame();
    EXPECT_EQ(At(32, 32), Color::Red);
}

TEST_F(GraphicsTest, PortraitsShowTemplatesAlone) {
    Show(Color::Blue, {0, 0, 1}, 50);
    GameObject& chair = GameObject::CreateTemplate("Chair");
    auto add = [&](Color color, Vector3 place) -> GameObject& {
        auto& part = GameObject::Create("Part", &chair.GetTransform());
        auto& renderer = part.AddComponent<MeshRenderer>();
        renderer.mesh = Square(0.5f);
        renderer.materials = {std::make_shared<Material>("Paint", color)};
        renderer.materials[0]->unlit = true;
        part.GetTransform().SetPosition(place);
        return part;
    };
    add(Color::Red, {100, 0.5f, 0});
    add(Color::Green, {100, -0.5f, 0});
    add(Color::White, {100, 1.5f, 0}).SetActive(false);
    const TextureRef portrait = Graphics().Portrait(chair, 64, Quaternion::Identity);
    EXPECT_EQ(portrait->GetPixel(32, 48), Color::Red);
    EXPECT_EQ(portrait->GetPixel(32, 16), Color::Green);
    EXPECT_EQ(portrait->GetPixel(4, 32).a, 0);
    EXPECT_GT(portrait->GetPixel(32, 61).a, 0.5f);  // the chair fills the picture
}

TEST(Graphics, WithoutAWindowPicturesAreBlank) {
    TestWorld world;
    auto& camera = GameObject::Create("Camera").AddComponent<Camera>();
    camera.target = std::make_shared<RenderTexture>(8, 4);
    camera.Draw();
    world.Step(1.0 / 60);
    EXPECT_EQ(Graphics().Capture(), nullptr);
    EXPECT_EQ(camera.target->Read()->Width(), 8);
    EXPECT_EQ(Graphics().Portrait(camera.gameObject, 16)->Width(), 16);
}

TEST_F(GraphicsTest, PicturesOfScreensInTheWorldGoWithThem) {
    GameObject& screen = CreateCanvasObject("Screen", nullptr);
    screen.GetTransform().SetPosition({0, 0, 1});
    screen.GetComponent<CanvasRect>()->SetSizeDelta({1, 1});
    screen.AddComponent<Canvas>([](Canvas& canvas) { canvas.inWorld = true; });
    GameObject& shown = CreateCanvasObject("Picture", &screen.GetTransform());
    shown.GetComponent<CanvasRect>()->Stretch();
    auto picture = std::make_shared<Texture>(4, 4, Color::Red);
    const std::weak_ptr<Texture> known = picture;
    shown.AddComponent<RawImage>().texture = std::move(picture);
    Frame();
    EXPECT_EQ(At(32, 32), Color::Red);
    Destroy(&screen);
    Frame();
    Frame();
    EXPECT_TRUE(known.expired());
}

// The driver that draws on the processor can pretend to be a card, or an old one. It reads these variables once, so
// each of the following tests needs a process of its own.
struct WorldOnCard {
    const int pretends = setenv("force_gl_renderer", "A graphics card", 1);
    Window window{{.title = "Test", .width = 64, .height = 64, .offscreen = true}};
    TestWorld world;
    Camera& camera = GameObject::Create("Camera").AddComponent<Camera>();
    WorldOnCard() { Graphics().Attach(&window); }
};

TEST(GraphicsCard, IsNotWaitedForWhenThingsAreSeenFromAfar) {
    if (!IsFreshProcess()) return;
    WorldOnCard card;
    auto& ball = GameObject::Create("Ball").AddComponent<MeshRenderer>();
    ball.mesh = std::make_shared<Mesh>(Solids::Ball(Vector3::One));
    Graphics().TakeOver(ball.mesh);
    epoxy_glGetBufferSubData = [](GLenum, GLintptr, GLsizeiptr, void*) { ADD_FAILURE() << "reads from the card"; };
    ball.transform.SetPosition({0, 0, 9});
    card.world.Step(1.0 / 60);
}

TEST(GraphicsCard, CompilesOnceForAllMaps) {
    if (!IsFreshProcess()) return;
    WorldOnCard card;
    card.world.Step(1.0 / 60);
    Graphics().Tidy();
    epoxy_glCompileShader = [](GLuint) { ADD_FAILURE() << "compiles again"; };
    card.world.Step(1.0 / 60);
}

TEST(GraphicsCard, DrawsOneSampleAPixelAtLowQuality) {
    if (!IsFreshProcess()) return;
    WorldOnCard card;
    Graphics().SetQuality(1);
    epoxy_glRenderbufferStorageMultisample = [](GLenum, GLsizei samples, GLenum, GLsizei, GLsizei) {
        ADD_FAILURE() << samples << " samples";
    };
    card.world.Step(1.0 / 60);
}

TEST(GraphicsCard, MayRefuseSeveralSamplesAPixel) {
    if (!IsFreshProcess()) return;
    setenv("GALLIUM_DRIVER", "softpipe", 1);  // another driver that draws on the processor, and has no samples
    WorldOnCard card;
    card.camera.clear = Camera::Clear::Color;
    card.camera.background = Color::Red;
    card.world.Step(1.0 / 60);
    EXPECT_EQ(Graphics().Capture()->GetPixel(32, 32), Color::Red);
}

TEST(GraphicsCard, WhenTooOldIsNamedWithAWayOut) {
    if (!IsFreshProcess()) return;
    setenv("MESA_GL_VERSION_OVERRIDE", "3.1", 1);
    try {
        Window window{{.title = "Test", .offscreen = true}};
        GTEST_SKIP() << "this driver doesn't pretend";
    } catch (const std::exception& error) {
        EXPECT_NE(std::string(error.what()).find("LIBGL_ALWAYS_SOFTWARE=1 ./play"), std::string::npos) << error.what();
    }
}

TEST(Window, LetsTheScreenGoDarkWhileThePlayerDoesSomethingElse) {
    Window window{{.title = "Test", .offscreen = true}};
    for (const bool hasFocus : {false, true}) {
        SDL_Event event{.type = SDL_WINDOWEVENT};
        event.window.event = hasFocus ? SDL_WINDOWEVENT_FOCUS_GAINED : SDL_WINDOWEVENT_FOCUS_LOST;
        SDL_PushEvent(&event);
        window.ForEvents([](const SDL_Event&) {});
        EXPECT_NE(SDL_IsScreenSaverEnabled() == SDL_TRUE, hasFocus);
    }
}
