#include "engine/render/Graphics.h"

#include <gtest/gtest.h>

#include "engine/render/Environment.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Window.h"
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

// A world that draws into a window of 64 by 64 pixels in memory.
class GraphicsTest : public testing::Test {
protected:
    GraphicsTest() {
        Graphics().Attach(&window);
        camera.clear = Camera::Clear::Color;
        camera.fieldOfView = 90;  // at distance 1 the picture is 2 wide
    }

    MeshRenderer& Show(Color color, Vector3 position, float half = 0.5f) {
        auto& renderer = GameObject::Create("Square").AddComponent<MeshRenderer>();
        renderer.mesh = Square(half);
        renderer.transform.SetPosition(position);
        renderer.materials = {std::make_shared<Material>("Paint", color)};
        renderer.materials[0]->unlit = true;
        return renderer;
    }
    Color At(int x, int y) { return Graphics().Capture()->GetPixel(x, y); }

    Window window{{.title = "Test", .width = 64, .height = 64, .offscreen = true}};
    TestWorld world;
    Camera& camera = GameObject::Create("Camera").AddComponent<Camera>();
};

TEST_F(GraphicsTest, DrawsWhatTheCameraSees) {
    Show(Color::Red, {-0.5f, 0.5f, 1});
    world.Step(1.0 / 60);
    EXPECT_EQ(At(16, 48), Color::Red);
    EXPECT_EQ(At(48, 16), Color::Black);
}
