#include "modes/arena/pvp/ActorHealthBar.h"

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/Palette.h"
#include "engine/ui/Widgets.h"
#include "world/BillboardCustom.h"

namespace game {

Routine ActorHealthBar::WaitForHealth() {
    const auto* actor = GetComponentInParent<CombatActorBase>(true);
    while (actor && !actor->health) co_await NextFrame();
    if (!actor) co_return;
    _health = actor->health;
    _health->OnHealthChanged.Add(*this, &ActorHealthBar::RedrawUI);
}

void ActorHealthBar::RedrawUI() {
    SetFill(_health->currentHp / _health->maxHP);
    _health->currentHp > 0 ? Show() : Hide();
}

void ActorHealthBar::SetFill(float value) { _fillRect->transform.SetLocalScale({Math::Clamp01(value), 1, 1}); }

void ActorHealthBar::SetShown(bool shown) {
    for (Transform* part : transform.Children()) part->gameObject.SetActive(shown);
}

namespace {

using namespace Widgets;

GameObject* MakeHealthBar() {
    constexpr Vector2 size{2, 0.32f};  // metres
    GameObject& bar = GameObject::CreateTemplate("HealthBar");
    bar.AddComponent<CanvasRect>().SetSizeDelta(size * 100);
    bar.AddComponent<Canvas>().inWorld = true;
    bar.GetTransform().SetLocalScale(Vector3::One * 0.01f);
    Image& frame = Panel(bar, "Frame", OnAccent, 12);
    frame.GetRect().Stretch();
    CanvasRect& track = Place(frame.gameObject, "Fill");
    track.Stretch(5, 5, 5, 5);
    track.SetPivot({0, 0.5f});
    Image& fill = Panel(track.gameObject, "Color", Color::White, 8);
    fill.GetRect().Stretch();
    bar.AddComponent<ActorHealthBar>([&](ActorHealthBar& made) {
        made._fill = fill;
        made._fillRect = track;
        made._blue = *PaletteColor("blue");
        made._red = *PaletteColor("red");
    });
    bar.AddComponent<BillboardCustom>();
    return &bar;
}

const ResourceMaker<GameObject> healthBar("Prefabs/Arena/HealthBar", MakeHealthBar);

}  // namespace

}  // namespace game
