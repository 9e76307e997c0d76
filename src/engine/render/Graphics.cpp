/*
 * Draws each frame of the world and shows it in the window, and also makes single pictures on
 * request. Draw groups the active cameras by their target and turns each into a Shot; Take draws
 * the shots of one target onto a shared canvas and has the Finisher turn it into the target's
 * picture. The screen is such a target too, and what the painter holds goes onto it last. Portrait
 * and DrawNow use Take outside the frame. The drawers exist only while a window is attached, and
 * its context must be current whenever they are made, used or freed.
 */
#include "engine/render/Graphics.h"

#include <algorithm>
#include <cmath>

#include "engine/render/Finisher.h"
#include "engine/render/PaintDrawer.h"
#include "engine/render/Renderer.h"
#include "engine/render/SceneDrawer.h"
#include "engine/render/Shot.h"
#include "engine/render/ViewBlocker.h"
#include "engine/render/Window.h"

namespace engine {

// Returns all that cameras may see. They share it, as a town has thousands of things.
static std::vector<Shot::Thing> ShownThings() {
    std::vector<Shot::Thing> things;
    things.reserve(Renderer::AllOn().size());
    // The bounds are worked out once here, however many cameras look.
    for (Renderer* renderer : Renderer::AllOn())
        if (!renderer->IsDestroying()) things.push_back({renderer, renderer->GetBounds(), renderer->Layer()});
    return things;
}

GraphicsSystem& Graphics() { return World::Current().Module<GraphicsSystem>(); }

Painter& ScreenPainter() { return Graphics().painter; }

GraphicsSystem::GraphicsSystem() = default;

GraphicsSystem::~GraphicsSystem() { Attach(nullptr); }

void GraphicsSystem::Attach(Window* newWindow) {
    // The old window must still be set here, as its context has to be current while the drawers
    // are freed.
    FreeDrawers();
    screen.reset();
    window = newWindow;
    if (!window) return;
    MakeDrawers();
    painter.size = {float(window->Width()), float(window->Height())};
}

void GraphicsSystem::MakeDrawers() {
    window->MakeCurrent();
    sceneDrawer = std::make_unique<SceneDrawer>(window->Device());
    finisher = std::make_unique<Finisher>(window->Device());
    paintDrawer = std::make_unique<PaintDrawer>(window->Device());
}

void GraphicsSystem::FreeDrawers() {
    if (!window) return;
    window->MakeCurrent();
    sceneDrawer.reset();
    finisher.reset();
    paintDrawer.reset();
}

const std::vector<std::string>& GraphicsSystem::QualityNames() {
    static const std::vector<std::string> names{"Very Low", "Low", "Medium", "High", "Very High", "Ultra"};
    return names;
}

void GraphicsSystem::SetQuality(int level) { quality = std::clamp(level, 0, int(QualityNames().size()) - 1); }

bool GraphicsSystem::IsSeen() const { return window && drawsScreen && !window->IsMinimized(); }

void GraphicsSystem::ReadInput() {
    painter.Clear();
    if (window) painter.size = {float(window->Width()), float(window->Height())};
}

void GraphicsSystem::Tidy() {
    if (!window) return;
    // The drawers go first and are made anew afterwards, so that none of them outlives the
    // programs and textures that Reset deletes.
    FreeDrawers();
    window->Device().Reset();
    MakeDrawers();
}

void GraphicsSystem::Draw() {
    if (!window || painter.size.x < 1 || painter.size.y < 1 || window->IsMinimized()) return;
    window->MakeCurrent();
    window->Device().Sweep();
    const int width = int(painter.size.x), height = int(painter.size.y);
    if (!screen || screen->Width() != width || screen->Height() != height)
        screen = std::make_shared<RenderTexture>(width, height);

    sceneDrawer->cost = {};
    std::vector<const Camera*> cameras;
    for (const Camera* camera : Camera::All())
        if (camera->IsActiveAndEnabled() && !camera->IsDestroying()) cameras.push_back(camera);
    // Cameras of equal depth go by their id, so that their order stays the same from frame to
    // frame.
    std::sort(cameras.begin(), cameras.end(),
              [](auto* a, auto* b) { return a->depth != b->depth ? a->depth < b->depth : a->Id() < b->Id(); });
    // Render textures come first, as the screen may show them.
    std::vector<RenderTextureRef> targets;
    for (const Camera* camera : cameras)
        if (camera->target && std::find(targets.begin(), targets.end(), camera->target) == targets.end())
            targets.push_back(camera->target);
    // Null stands for the screen, as it matches the cameras without a target. It is listed even if
    // no camera draws there, so that Take still clears the picture.
    if (drawsScreen) targets.push_back(nullptr);
    std::vector<Shot::Thing> things;
    if (!targets.empty()) things = ShownThings();
    for (const RenderTextureRef& target : targets) {
        std::vector<Shot> shots;
        for (const Camera* camera : cameras)
            if (camera->target == target) shots.push_back(ShotOf(*camera, things));
        Take(shots, target ? target : screen);
    }
    if (!drawsScreen) return;

    const GLuint picture = window->Device().GetTarget(screen).framebuffer;
    // Painted after Finish, so that bloom and the other effects leave it alone.
    paintDrawer->Draw(painter, picture, width, height);
    if (window->IsOffscreen()) {
        glFlush();
        return;
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, picture);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    const Rect area = window->PictureArea();
    const Vector2 surface = window->SurfaceSize();
    // Both edges are rounded, not the width. On a surface 1000 wide, an area at 0.1 with a width
    // of 0.8 goes from 100 to 900. A picture 800 wide is then copied pixel by pixel, while one of
    // another size is smoothed.
    const int left = int(std::lround(area.x * surface.x)), low = int(std::lround(area.y * surface.y));
    const int right = int(std::lround((area.x + area.width) * surface.x)),
              high = int(std::lround((area.y + area.height) * surface.y));
    const bool fits = right - left == width && high - low == height;
    // The copy doesn't touch the bars beside the picture, so they are made black first.
    if (left > 0 || low > 0) {
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    glBlitFramebuffer(0, 0, width, height, left, low, right, high, GL_COLOR_BUFFER_BIT, fits ? GL_NEAREST : GL_LINEAR);
    window->Swap();
}

Shot GraphicsSystem::ShotOf(const Camera& camera, const std::vector<Shot::Thing>& things) const {
    Shot shot{camera.transform.GetPose(),
              camera.fieldOfView,
              camera.nearDistance,
              camera.farDistance,
              camera.clear,
              camera.background,
              camera.viewport,
              nullptr,
              {},
              things,
              camera.layerMask,
              {}};
    const Environment& environment = Environment::Current();
    shot.atmosphere = &environment;
    // If several waters contain the camera, the last one in the list wins.
    for (const Environment::Water& water : environment.waters)
        if (water.area.Contains(shot.pose.position)) shot.water = water.color;
    // Bit n of the mask stands for layer n: a mask of 5 takes in layers 0 and 2, but not 1.
    for (const ViewBlocker* blocker : ViewBlocker::All())
        if (blocker->IsActiveAndEnabled() && camera.layerMask >> blocker->Layer() & 1) shot.blockers.push_back(blocker);
    return shot;
}

void GraphicsSystem::Take(const std::vector<Shot>& shots, const RenderTextureRef& target) {
    GraphicsDevice& device = window->Device();
    const GLuint picture = device.GetTarget(target).framebuffer;
    // Several samples a pixel cost more than smoothing the edges afterwards, and much more without a graphics
    // processor.
    const bool smoothEdges =
        antialiasing > 0 && quality < (device.IsSoftware() ? 4 : 2) && (shots.empty() || shots[0].ofWorld);
    // For shots of the world with antialiasing 4 and quality 3, a software driver gets a canvas
    // without extra samples and smoothed edges, a graphics card one with four samples.
    const auto& canvas = device.GetCanvas(target->Width(), target->Height(), smoothEdges ? 0 : antialiasing);
    const bool onScreen = target == screen;
    glBindFramebuffer(GL_FRAMEBUFFER, canvas.framebuffer);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);

    Finisher::Work work;
    work.smoothEdges = smoothEdges;
    for (const Shot& shot : shots) {
        const bool glows = sceneDrawer->Draw(shot, canvas, !onScreen, {quality, anisotropic, effects.ambientOcclusion});
        if (onScreen) {
            work.bloom |= effects.bloom && glows;
            // The first shot with a sky gives the motion. The pointer stays good because shots
            // outlives the call of Finish.
            if (effects.motionBlur && !work.motion && shot.clear == Camera::Clear::Sky) work.motion = &shot;
        } else if (shot.clear == Camera::Clear::Color && shot.background.a < 1) {
            work.unmultiply = true;
        }
    }
    work.aberration = onScreen && effects.chromaticAberration;
    finisher->Finish(canvas, picture, work);
}

void GraphicsSystem::TakeOver(const MeshRef& mesh) {
    if (!window) return;
    window->MakeCurrent();
    window->Device().TakeOver(mesh);
}

GraphicsSystem::Cost GraphicsSystem::LastCost() const { return sceneDrawer ? sceneDrawer->cost : Cost{}; }

void GraphicsSystem::DrawNow(const Camera& camera) {
    if (!window || !camera.target) return;
    window->MakeCurrent();
    const std::vector<Shot::Thing> things = ShownThings();
    Take({ShotOf(camera, things)}, camera.target);
}

TextureRef GraphicsSystem::Portrait(const GameObject& object, int size, Quaternion view) {
    auto target = std::make_shared<RenderTexture>(size, size);
    std::vector<Shot::Thing> things;
    Bounds bounds;
    for (Renderer* renderer : object.GetComponentsInChildren<Renderer>(true)) {
        bool shown = renderer->Enabled();
        // A part is left out if it or a parent below the object is switched off. The object's own
        // state isn't asked, so that one which is switched off itself can still be shown.
        for (const GameObject* part = &renderer->gameObject; part && part != &object; part = part->Parent())
            shown &= part->ActiveSelf();
        const Bounds own = renderer->GetBounds();
        if (!shown || own.extents == Vector3::Zero) continue;
        // The first box replaces the default one, which would otherwise count as part of the
        // object.
        if (things.empty()) bounds = own;
        bounds.Encapsulate(own);
        things.push_back({renderer, own, 0});
    }
    if (!window || things.empty()) return target->Read();

    static const Atmosphere day;
    Shot shot;
    shot.things = things;
    shot.atmosphere = &day;
    shot.ofWorld = false;
    shot.clear = Camera::Clear::Color;
    shot.background = Color::Clear;
    shot.fieldOfView = 20;
    // As near as possible with the whole box in the picture and a little room round it.
    const Quaternion back = view.Inverse();
    const float reach = std::tan(shot.fieldOfView * DegreesToRadians / 2) * 0.96f;
    float distance = 0;
    // Turns each corner of the box into the camera's view and asks how far back the camera must be
    // for it to fit; the bits of i choose the signs. For a box with extents of 1 seen along z,
    // reach is about 0.169. A corner 1 to the side needs 1 / 0.169 = 5.91, and as the nearest
    // corners lie 1 before the middle, the distance is 6.91. The planes below are then at 5.18 and
    // 8.64.
    for (int i = 0; i < 8; ++i) {
        const Vector3 e = bounds.extents;
        const Vector3 corner = back * Vector3(i & 1 ? e.x : -e.x, i & 2 ? e.y : -e.y, i & 4 ? e.z : -e.z);
        distance = std::max(distance, std::max(std::abs(corner.x), std::abs(corner.y)) / reach - corner.z);
    }
    const float radius = bounds.extents.Length();
    shot.pose = {bounds.center - view * Vector3::Forward * distance, view};
    // The near plane has to stay in front of the camera, even if the radius is larger than the
    // distance.
    shot.nearDistance = std::max(distance - radius, distance * 0.01f);
    shot.farDistance = distance + radius;
    window->MakeCurrent();
    Take({shot}, target);
    return target->Read();
}

TextureRef GraphicsSystem::Capture() const {
    if (!screen) return nullptr;
    const TextureRef picture = Read(*screen);
    auto& pixels = picture->Pixels();
    // In the picture of the screen alpha says how much a pixel glows.
    for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;
    return picture;
}

TextureRef GraphicsSystem::Read(const RenderTexture& texture) const {
    auto picture = std::make_shared<Texture>(texture.Width(), texture.Height());
    // FindTarget makes nothing new, so a texture that was never drawn into gives a blank picture.
    const GLuint framebuffer = window ? window->Device().FindTarget(texture) : 0;
    if (!framebuffer) return picture;
    window->MakeCurrent();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
    glReadPixels(0, 0, texture.Width(), texture.Height(), GL_RGBA, GL_UNSIGNED_BYTE, picture->Pixels().data());
    return picture;
}

}  // namespace engine
