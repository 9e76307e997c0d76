// The button on the play screen, with the key R, that turns a building part before it is placed.

#include "catalogue/IGravityGun.h"
#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "engine/base/World.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Widgets.h"
#include "online/building/addons/InputHandlers.h"
#include "player/KeyCap.h"
#include "player/LocalPlayer.h"
#include "player/MainUIManager.h"
#include "world/BuildingComponent.h"

namespace game::BrevaltCOnline {

namespace {

// The building part that the gravity gun holds, or null. Parts of the rooms' construction kit are never held, as they
// are only shown as a ghost. Also null on devices without a keyboard: there, arrows around the held part turn it.
BuildingComponent* PartInHand() {
    const LocalPlayer* player = LocalPlayer::Instance();
    const IGravityGun* gun = player && Platform().device.kind == DeviceKind::Computer ? player->GravityGun() : nullptr;
    return gun && gun->buildingMode ? gun->currentBuildingComponent.Get() : nullptr;
}

// Shows the button while there is a part to turn.
class TurnPartSwitch : public Component {
public:
    Ref<GameObject> button;

    void Update() override {
        const auto placer = BuildingPlacer::Instance();
        const bool builds = PartInHand() || (placer && placer->GetCurrentPreview());
        if (button->ActiveSelf() != builds) button->SetActive(builds);
    }
};

const PlayLayer controls(420, "Construction Controls", [](Scene& layer) {
    using namespace Widgets;
    const auto* hud = FindComponent<MainUIManager>(layer);
    if (!hud || !hud->mainPlayScreen) return;
    auto& place = Place(*hud->mainPlayScreen, "ConstructionControls");
    place.Stretch();
    auto& turn = MakeIconButton(place.gameObject, "TurnPartButton", Glyph("reload"), PanelColor);
    const bool hasKeys = Platform().device.kind == DeviceKind::Computer;
    turn.GetComponent<CanvasRect>()->Pin({hasKeys ? 0.5f : 1, 0}, hasKeys ? Vector2(180, 20) : Vector2(-387, 162),
                                         {64, 64});
    AddKey(turn.gameObject, "R");
    auto& kit = place.gameObject.AddComponent<AndroidInputHandler>();
    turn.OnClick.Add(kit, [&kit] {
        if (BuildingComponent* part = PartInHand())
            part->rotationOffset.y += 90;
        else
            kit.RotatePreview();
    });
    turn.gameObject.SetActive(false);
    place.gameObject.AddComponent<TurnPartSwitch>().button = turn.gameObject;
});

}  // namespace

}  // namespace game::BrevaltCOnline
