#include "menu/ScreenSettings.h"

#include <algorithm>

#include "core/Format.h"
#include "engine/platform/Platform.h"
#include "engine/render/Graphics.h"
#include "online/session/bl_RuntimeSettingsProfile.h"

namespace game::ScreenSettings {

namespace {

struct Look {
    bool fullscreen = false;
    int width = 0, height = 0;  // 0: the default size

    bool operator==(const Look&) const = default;
};
const Static<Look> lastLook;  // the values that were last applied to the window

std::string NameOfSize(std::pair<int, int> size) { return Format("{0} X {1}", size.first, size.second); }

// Returns what the player has chosen. A resolution that this screen doesn't have is ignored.
Look ChosenLook() {
    auto& settings = TarnwickOnline::bl_RuntimeSettingsProfile::Current();
    Look look{.fullscreen = settings.Get<int>("Display Mode") == 1};
    const auto name = settings.Get<std::string>("Resolution");
    for (const auto& size : engine::Window::ScreenSizes(Graphics().GetWindow()))
        if (NameOfSize(size) == name) std::tie(look.width, look.height) = size;
    return look;
}

}  // namespace

engine::Window::Options ForWindow() {
    lastLook = ChosenLook();
    engine::Window::Options options;
    options.fullscreen = lastLook->fullscreen;
    if (lastLook->width > 0 || lastLook->fullscreen) {
        options.width = lastLook->width;
        options.height = lastLook->height;
    }
    return options;
}

void Apply() {
    auto& settings = TarnwickOnline::bl_RuntimeSettingsProfile::Current();
    Graphics().SetQuality(settings.Get<int>("Quality"));
    Graphics().frameCap = std::max(0, settings.Get<int>("Frame Rate"));
    engine::Window* window = Graphics().GetWindow();
    if (!window || window->IsOffscreen() || Platform().device.kind != DeviceKind::Computer) return;
    const Look look = ChosenLook();
    if (look == *lastLook) return;
    lastLook = look;
    const engine::Window::Options usual;
    if (look.fullscreen)
        window->FillScreen(look.width, look.height);
    else
        window->SetSize(look.width > 0 ? look.width : usual.width, look.height > 0 ? look.height : usual.height);
}

std::vector<std::string> Resolutions() {
    std::vector<std::string> names{"Default"};
    const engine::Window* window = Graphics().GetWindow();
    if (window && !window->IsOffscreen())
        for (const auto& size : engine::Window::ScreenSizes(window)) names.push_back(NameOfSize(size));
    auto& settings = TarnwickOnline::bl_RuntimeSettingsProfile::Current();
    if (!std::ranges::count(names, settings.Get<std::string>("Resolution")))
        settings.SetSettingOf("Resolution", names.front(), false);
    return names;
}

}  // namespace game::ScreenSettings
