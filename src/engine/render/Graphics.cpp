#include "engine/render/Graphics.h"

#include <algorithm>
#include <thread>

#include "engine/render/Finisher.h"
#include "engine/render/PaintDrawer.h"
#include "engine/render/SceneDrawer.h"
#include "engine/render/Window.h"

namespace engine {

GraphicsSystem& Graphics() { return World::Current().Module<GraphicsSystem>(); }

Painter& ScreenPainter() { return Graphics().painter; }

GraphicsSystem::GraphicsSystem() = default;

GraphicsSystem::~GraphicsSystem() { Attach(nullptr); }

void GraphicsSystem::Attach(Window* newWindow) {
    if (window) {
        window->MakeCurrent();
        sceneDrawer.reset();
        finisher.reset();
        paintDrawer.reset();
        screen.reset();
    }
    window = newWindow;
    if (!window) return;
    window->MakeCurrent();
    sceneDrawer = std::make_unique<SceneDrawer>(window->Device());
    finisher = std::make_unique<Finisher>(window->Device());
    paintDrawer = std::make_unique<PaintDrawer>(window->Device());
    painter.size = {float(window->Width()), float(window->Height())};
}

const std::vector<std::string>& GraphicsSystem::QualityNames() {
    static const std::vector<std::string> names{"Very Low", "Low", "Medium", "High", "Very High", "Ultra"};
    return names;
}

void GraphicsSystem::SetQuality(int level) { quality = std::clamp(level, 0, int(QualityNames().size()) - 1); }

void GraphicsSystem::ReadInput() {
    painter.Clear();
    if (window) painter.size = {float(window->Width()), float(window->Height())};
}

void GraphicsSystem::Draw() {
    if (!window || painter.size.x < 1 || painter.size.y < 1) return;
    window->MakeCurrent();
    window->Device().Sweep();
    const int width = int(painter.size.x), height = int(painter.size.y);
    if (!screen || screen->Width() != width || screen->Height() != height)
        screen = std::make_shared<RenderTexture>(width, height);

    std::vector<const Camera*> cameras;
    for (const Camera* camera : Camera::All())
        if (camera->IsActiveAndEnabled() && !camera->IsDestroying()) cameras.push_back(camera);
    std::sort(cameras.begin(), cameras.end(),
              [](auto* a, auto* b) { return a->depth != b->depth ? a->depth < b->depth : a->Id() < b->Id(); });
    // Textures first: the screen may show them.
    while (true) {
        const auto next = std::find_if(cameras.begin(), cameras.end(), [](auto* camera) { return camera->target; });
        if (next == cameras.end()) break;
        const RenderTextureRef target = (*next)->target;
        std::vector<const Camera*> together;
        for (const Camera* camera : cameras)
            if (camera->target == target) together.push_back(camera);
        std::erase_if(cameras, [&](auto* camera) { return camera->target == target; });
        DrawCameras(together, target);
    }
    if (!drawsScreen) return;
    DrawCameras(cameras, screen);

    const GLuint picture = window->Device().GetTarget(screen).framebuffer;
    paintDrawer->Draw(painter, picture, width, height);
    if (window->IsOffscreen()) {
        glFlush();
        return;
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, picture);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    window->Swap();
    if (frameCap > 0) {
        std::this_thread::sleep_until(nextFrame);
        const auto now = std::chrono::steady_clock::now();
        nextFrame =
            std::max(nextFrame, now - std::chrono::milliseconds(5)) + std::chrono::nanoseconds(1000000000LL / frameCap);
    }
}

void GraphicsSystem::DrawCameras(const std::vector<const Camera*>& cameras, const RenderTextureRef& target) {
    GraphicsDevice& device = window->Device();
    const GLuint picture = device.GetTarget(target).framebuffer;
    // Several samples a pixel cost a processor much more than smoothing the edges afterwards.
    const bool smoothEdges = antialiasing > 0 && device.IsSoftware() && quality < 4;
    const auto& canvas = device.GetCanvas(target->Width(), target->Height(), smoothEdges ? 0 : antialiasing);
    const bool onScreen = target == screen;
    glBindFramebuffer(GL_FRAMEBUFFER, canvas.framebuffer);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);

    Finisher::Work work;
    work.smoothEdges = smoothEdges;
    for (const Camera* camera : cameras) {
        const bool glows = sceneDrawer->Draw(*camera, canvas, !onScreen, {quality, anisotropic});
        if (onScreen) {
            work.bloom |= effects.bloom && glows;
            if (effects.motionBlur && !work.motion && camera->clear == Camera::Clear::Sky) work.motion = camera;
        } else if (camera->clear == Camera::Clear::Color && camera->background.a < 1) {
            work.unmultiply = true;
        }
    }
    work.aberration = onScreen && effects.chromaticAberration;
    finisher->Finish(canvas, picture, work);
}

TextureRef GraphicsSystem::Capture() const {
    if (!screen) return nullptr;
    const TextureRef picture = Read(*screen);
    auto& pixels = picture->Pixels();
    for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;  // on the screen alpha has another meaning
    return picture;
}

TextureRef GraphicsSystem::Read(const RenderTexture& texture) const {
    auto picture = std::make_shared<Texture>(texture.Width(), texture.Height());
    const GLuint framebuffer = window ? window->Device().FindTarget(texture) : 0;
    if (!framebuffer) return picture;
    window->MakeCurrent();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
    glReadPixels(0, 0, texture.Width(), texture.Height(), GL_RGBA, GL_UNSIGNED_BYTE, picture->Pixels().data());
    return picture;
}

}  // namespace engine
