#include "online/session/hud/NamePlates.h"

#include "catalogue/MainKelvaryPanel.h"
#include "core/Glyphs.h"
#include "engine/data/Resources.h"
#include "engine/net/RealtimeClient.h"
#include "engine/render/Camera.h"
#include "engine/render/Palette.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/WorldText.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasBrush.h"
#include "engine/ui/Widgets.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "online/session/bl_NamePlateStyle.h"
#include "online/session/match/bl_FlagPoint.h"

namespace game::TarnwickOnline {

const Camera* NamePlates::TargetCamera() {
    const auto* catalogue = MainKelvaryPanel::Instance();
    return catalogue && catalogue->gameObject.ActiveInHierarchy() ? nullptr : bl_NamePlateDrawer::TargetCamera();
}

void NamePlates::LateUpdate() {
    const Camera* camera = TargetCamera();
    for (bl_NamePlateDrawer* plate : FindComponents<bl_NamePlateDrawer>()) plate->UpdateAdsIcon(camera);
}

// Shows players where both flags are. A player who carries a flag does not see its sign.
static void DrawFlags(CanvasBrush& brush, const Camera& camera, float unitsPerPixel) {
    constexpr float size = 32, overFlag = 3.5f;  // metres
    static const SpriteRef sign = Glyph("flag");
    for (const bl_FlagPoint* flag : FindComponents<bl_FlagPoint>()) {
        const Vector3 onScreen = camera.WorldToScreenPoint(flag->transform.Position() + Vector3::Up * overFlag);
        if (onScreen.z <= 0 || flag->IsCarriedBy(Realtime().Me().Number())) continue;
        const Vector2 place = Vector2(onScreen) * unitsPerPixel;
        brush.Quad(sign->texture, {place.x - size / 2, place.y, size, size}, sign->part,
                   bl_Extensions::GetTeamColor(flag->flagTeam));
    }
}

void NamePlates::Paint(CanvasBrush& brush) {
    const Camera* camera = TargetCamera();
    if (!camera) return;
    const float unitsPerPixel = 1 / GetRect().GetCanvas()->ScaleFactor();
    const Rect screen = GetRect().LocalRect();
    // Places count from the lower left corner.
    brush.place = brush.place * Matrix4::Compose({screen.x, screen.y, 0}, {}, Vector3::One);
    const auto plates = FindComponents<bl_NamePlateDrawer>();
    for (bl_NamePlateDrawer* plate : plates) plate->FindPlace(*camera, unitsPerPixel);
    for (const bl_NamePlateDrawer* plate : plates) plate->DrawBar(brush);
    for (bl_NamePlateDrawer* plate : plates) plate->DrawName(brush);
    DrawFlags(brush, *camera, unitsPerPixel);
}

void NamePlates::OnEnable() {
    bl_EventHandler::onRoundEnd->Add(*this, &NamePlates::HideAll);
    bl_EventHandler::onMatchStart->Add(*this, &NamePlates::ShowAll);
    ShowAll();
}

void NamePlates::OnDisable() {
    bl_EventHandler::onRoundEnd->Remove(*this, &NamePlates::HideAll);
    bl_EventHandler::onMatchStart->Remove(*this, &NamePlates::ShowAll);
}

void NamePlates::HideAll() { bl_NamePlateDrawer::RoundIsOver = true; }
void NamePlates::ShowAll() { bl_NamePlateDrawer::RoundIsOver = false; }

// --- Looks of the plates ---

namespace {

// The icon above players who watch an ad: a yellow disc with letters, and an arrow that runs round it.
GameObject* MakeAdsIcon() {
    GameObject& icon = GameObject::CreateTemplate("AdsIcon");
    const auto add = [&](const char* name, const SpriteRef& sprite, Color color, float size,
                         float depth) -> GameObject& {
        GameObject& part = icon.AddChild(name);
        auto& picture = part.AddComponent<SpriteRenderer>();
        picture.sprite = sprite;
        picture.color = color;
        part.GetTransform().SetLocalScale(Vector3::One * (size / std::max(picture.Size().x, 0.01f)));
        part.GetTransform().SetLocalPosition({0, 0, depth});
        return part;
    };
    add("Disc", Widgets::DiscSprite(), Widgets::Accent, 0.26f, 0.01f);
    add("Arrow", Glyph("reload"), Color::White, 0.44f, 0).AddComponent<NamePlateAdsIconRotator>();
    auto& text = icon.AddChild("Text").AddComponent<WorldText>();
    text.text = "AD";
    text.bold = true;
    text.lineHeight = 0.13f;
    text.color = Widgets::OnAccent;
    text.transform.SetLocalPosition({0, 0, -0.01f});
    return &icon;
}
const ResourceMaker<GameObject> adsIcon("Presets/AdsIcon", MakeAdsIcon);

std::function<std::shared_ptr<bl_NamePlateStyle>()> Style(Color name, const char* bar) {
    return [=] {
        auto made = std::make_shared<bl_NamePlateStyle>();
        made->style.size = 18;
        made->style.bold = true;
        made->style.wraps = made->style.markup = false;  // names are what players typed
        made->style.color = name;
        made->IndicatorIcon = Widgets::DiscSprite();
        made->IndicatorIconSize = 8;
        made->HealthBarColor = PaletteColor(bar)->WithAlpha(0.9f);
        made->AdsIconPrefab = Ref<GameObject>(Resources().Load<GameObject>("Presets/AdsIcon"));
        return made;
    };
}
const ResourceMaker<bl_NamePlateStyle> usual("Presets/NamePlate", Style(Color::White, "green"));
// Friend and foe may each be the blue team or the red one: these colours belong to no team.
const ResourceMaker<bl_NamePlateStyle> allies("Presets/AlliesTeamNamePlate", Style({0.7f, 1, 0.55f}, "green"));
const ResourceMaker<bl_NamePlateStyle> enemies("Presets/EnemyTeamNamePlate", Style({1, 0.88f, 0.4f}, "yellow"));

}  // namespace

}  // namespace game::TarnwickOnline
