// In a room: a button on the play screen, and R, that turns the ghost of a construction part before it stands.

#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "engine/base/World.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Widgets.h"
#include "online/building/addons/InputHandlers.h"
#include "player/KeyCap.h"
#include "player/MainUIManager.h"

namespace game::BrevaltCOnline {

namespace {

// Shows it while there is a ghost to turn.
class TurnPartSwitch : public Component {
public:
    Ref<GameObject> button;

    void Update() override {
        const auto placer = BuildingPlacer::Instance();
        const bool builds = placer && placer->GetCurrentPreview();
        if (button->ActiveSelf() != builds) button->SetActive(builds);
    }
};

const PlayLayer controls(420, "Construction Controls", [](Scene& layer) {
    using namespace Widgets;
    const auto* hud = PlayLayer::IsInRoom(layer) ? FindComponent<MainUIManager>(layer) : nullptr;
    if (!hud || !hud->mainPlayScreen) return;
    auto& place = Place(*hud->mainPlayScreen, "ConstructionControls");
    place.Stretch();
    auto& turn = MakeIconButton(place.gameObject, "TurnPartButton", Glyph("reload"), PanelColor);
    const bool hasKeys = Platform().device.kind == DeviceKind::Computer;
    turn.GetComponent<CanvasRect>()->Pin({hasKeys ? 0.5f : 1, 0}, hasKeys ? Vector2(180, 20) : Vector2(-387, 162),
                                         {64, 64});
    AddKey(turn.gameObject, "R");
    auto& kit = place.gameObject.AddComponent<AndroidInputHandler>();
    turn.OnClick.Add(kit, [&kit] { kit.RotatePreview(); });
    turn.gameObject.SetActive(false);
    place.gameObject.AddComponent<TurnPartSwitch>().button = turn.gameObject;
});

}  // namespace

}  // namespace game::BrevaltCOnline
