#include "player/KeyCap.h"

#include "engine/platform/Platform.h"
#include "engine/ui/Font.h"
#include "engine/ui/Widgets.h"

namespace game {

void AddKey(GameObject& control, std::string_view key) {
    if (Platform().device.kind != DeviceKind::Computer) return;
    auto& cap = Widgets::Panel(control, "Key", {0, 0, 0, 0.45f}, 6);
    cap.isTarget = false;
    cap.GetRect().Pin({1, 0}, {6, -6}, {14 + float(Letters(key).size()) * 9, 24});
    Widgets::Label(cap.gameObject, "Text", key, 16).GetRect().Stretch();
}

}  // namespace game
