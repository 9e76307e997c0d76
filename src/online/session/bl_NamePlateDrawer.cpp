#include "online/session/bl_NamePlateDrawer.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "core/GameStatus.h"
#include "core/ModeRules.h"
#include "core/ShownName.h"
#include "engine/base/Clock.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "engine/render/Camera.h"
#include "engine/ui/CanvasBrush.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_NamePlateStyle.h"
#include "player/SeatOfPlayer.h"
#include "services/AdsManager.h"
#include "vehicles/CarController.h"
#include "vehicles/VehicleSeats.h"

namespace game::TarnwickOnline {

void bl_NamePlateDrawer::Wake() {
    if (!StylePresent) SetStylePreset("Presets/NamePlate");
}

static std::string NicknameOf(int player) {
    const Room* room = Realtime().CurrentRoom();
    const Player* found = room ? room->Find(player) : nullptr;
    return found ? ShownName(*found) : "";
}

void bl_NamePlateDrawer::SetName(const std::string& name) {
    if (PlayerName == name) return;
    PlayerName = name;
    set = nullptr;
}

void bl_NamePlateDrawer::SetStylePreset(const std::string& resource) {
    StylePresent = Resources().Load<bl_NamePlateStyle>(resource);
    set = nullptr;
}

void bl_NamePlateDrawer::ShowSeated(const VehicleSeats& seats) {
    const auto seat = std::ranges::find_if(seats._seats, [](const auto& each) { return each.PlayerId >= 0; });
    SetEnabled(seat != seats._seats.end() && !seats.GetPlayerSeat(SeatOfPlayer::Id()));
    if (Enabled()) SetName(NicknameOf(seat->ActorNr));
}

// This device's player may have changed sides since the plate was drawn last.
void bl_NamePlateDrawer::ChooseSide() {
    if (!ModeRules::Current().FightsInTeams()) return;
    const auto* player = GetComponent<NetPlayer>();
    const auto* actor = player ? nullptr : GetComponent<CombatActorBase>();
    const TeamType team = player ? player->Team : actor ? actor->Team : TeamType::None;
    const NetPlayer* me = NetPlayer::Instance();
    const char* now = me && me->Team == team ? "Presets/AlliesTeamNamePlate" : "Presets/EnemyTeamNamePlate";
    if (team == TeamType::None || now == side) return;
    side = now;
    SetStylePreset(side);
}

// --- Camera and visibility ---

const Camera* bl_NamePlateDrawer::TargetCamera() { return GameStatus::IsOnline() ? Camera::OnScreen() : nullptr; }

Vector3 bl_NamePlateDrawer::Place() const {
    return positionReference ? positionReference->Position()
                             : transform.Position() + Vector3::Up * (height * transform.LossyScale().y);
}

// Players in vehicles have no plate: their bodies are hidden, and the vehicle has a plate of its own.
bool bl_NamePlateDrawer::IsSeen() const {
    if (*BlockDraw || *RoundIsOver || !StylePresent || !IsActiveAndEnabled()) return false;
    const auto* player = GetComponent<NetPlayer>();
    return !player || (player != NetPlayer::Instance() && player->view && player->view->ActiveInHierarchy());
}

// --- The plate ---

void bl_NamePlateDrawer::FindPlace(const Camera& camera, float unitsPerPixel) {
    view = View::Hidden;
    if (!IsSeen()) return;
    const Vector3 onScreen = camera.WorldToScreenPoint(Place());
    if (onScreen.z <= 0) return;
    ChooseSide();
    if (GetComponent<NetPlayer>()) SetName(NicknameOf(ViewOf(gameObject)->Creator()));
    screenPoint = Vector2(onScreen) * unitsPerPixel;
    const float distance = Vector3::Distance(transform.Position(), camera.transform.Position());
    view = distance >= hideDistance ? View::Sign : View::Plate;
    if (view == View::Plate) screenPoint.y += Math::Clamp(distance - 0.1f, 1, 12) * distanceModifier;
}

void bl_NamePlateDrawer::DrawBar(CanvasBrush& brush) const {
    const auto value = view == View::Plate ? HealthBarWidth() : std::nullopt;
    if (!value) return;
    const bl_NamePlateStyle& style = *StylePresent;
    constexpr float width = 100;
    const Vector2 corner = screenPoint + style.HealthBackOffset - Vector2(width / 2, style.HealthBarThickness);
    brush.Quad(nullptr, {corner.x, corner.y, width, style.HealthBarThickness}, {}, style.HealthBackColor);
    brush.Quad(nullptr, {corner.x, corner.y, *value, style.HealthBarThickness}, {}, style.HealthBarColor);
}

// The shadow keeps the name readable in front of the sky.
static std::shared_ptr<const TypesetText> SetWithShadow(const std::string& name, const TextStyle& style, float scale) {
    auto set = std::make_shared<TypesetText>(LayOutText(name, style, 0, scale));
    for (auto& batch : set->batches) {
        auto shadow = batch.vertices;
        for (PaintVertex& vertex : shadow) {
            vertex.position += Vector2(1.2f, -1.2f);
            vertex.color = {0, 0, 0, 0.7f};
        }
        batch.vertices.insert(batch.vertices.begin(), shadow.begin(), shadow.end());
    }
    return set;
}

void bl_NamePlateDrawer::DrawName(CanvasBrush& brush) {
    if (view == View::Hidden) return;
    const bl_NamePlateStyle& style = *StylePresent;
    if (view == View::Sign) {
        const float size = style.IndicatorIconSize;
        if (style.IndicatorIcon)
            brush.Quad(style.IndicatorIcon->texture, {screenPoint.x - size / 2, screenPoint.y - size / 2, size, size},
                       style.IndicatorIcon->part, style.style.color);
        return;
    }
    const float scale = brush.PixelsPerUnit();
    if (!set || std::abs(pixelsPerUnit - scale) > 0.02f * scale) {
        set = SetWithShadow(PlayerName, style.style, scale);
        pixelsPerUnit = scale;
    }
    const Vector2 corner = screenPoint + Vector2(-set->size.x / 2, set->size.y / 2 + (HealthBarWidth() ? 10 : 5));
    const Matrix4 outer = brush.place;
    brush.place = outer * Matrix4::Compose(Vector3(corner), {}, Vector3::One);
    for (const auto& batch : set->batches) brush.Triangles(batch.texture, batch.vertices);
    brush.place = outer;
}

// Returns the length of the bar. That of a car may be wider than its frame. Aircraft and other craft have no hit
// points, and so no bar.
std::optional<float> bl_NamePlateDrawer::HealthBarWidth() const {
    if (!bl_GameData::Instance().ShowTeamMateHealthBar) return std::nullopt;
    if (const auto* car = GetComponent<Trundor::CarController>()) return car->health;
    if (const auto* actor = GetComponent<CombatActorHealth>())
        return actor->maxHP > 0 ? Math::Clamp01(actor->currentHp / actor->maxHP) * 100 : 0;
    const auto* player = GetComponent<bl_PlayerHealthManagerBase>();
    return player ? std::optional(float(player->GetHealth())) : std::nullopt;
}

// --- The sign above players who watch an ad ---

void bl_NamePlateDrawer::UpdateAdsIcon(const Camera* camera) {
    const auto* player = GetComponent<NetPlayer>();
    const bool watches = player && AdsManager::IsNetPlayerWatchingAd(player);
    if (!watches && !_adsIconPrefabInstance) return;
    if (!watches || !IsSeen()) camera = nullptr;
    const float distance = camera ? Vector3::Distance(transform.Position(), camera->transform.Position()) : 0;
    SetAdsIcon(camera && distance < hideDistance && camera->WorldToScreenPoint(Place()).z > 0, distance);
    if (camera && _adsIconPrefabInstance)
        _adsIconPrefabInstance->GetTransform().SetRotation(camera->transform.Rotation());
}

void bl_NamePlateDrawer::OnDisable() { SetAdsIcon(false, 0); }

GameObject* bl_NamePlateDrawer::AdsIcon() {
    const Ref<GameObject> source = StylePresent ? StylePresent->AdsIconPrefab : Ref<GameObject>();
    if (_adsIconPrefabInstance && _adsIconPrefabSource != source) Destroy(*_adsIconPrefabInstance);
    if (source && (!_adsIconPrefabInstance || _adsIconPrefabSource != source))
        _adsIconPrefabInstance = Instantiate(*source, positionReference ? &*positionReference : &transform);
    _adsIconPrefabSource = source;
    return source ? _adsIconPrefabInstance.Get() : nullptr;
}

void bl_NamePlateDrawer::SetAdsIcon(bool visible, float distance) {
    GameObject* icon = visible ? AdsIcon() : _adsIconPrefabInstance.Get();
    if (!icon) return;
    icon->SetActive(visible);
    if (!visible) return;
    const bl_NamePlateStyle& style = *StylePresent;
    const float d = Math::Clamp(distance - 0.1f, 1, 12);
    const Vector3 above = positionReference ? Vector3::Zero : Vector3::Up * height;
    icon->GetTransform().SetLocalPosition(above + style.AdsIconPrefabOffset +
                                          Vector3::Up * (d * style.AdsIconPrefabYOffsetByDistance));
    const float scale = style.AdsIconPrefabScaleByDistance
                            ? Math::Lerp(style.AdsIconPrefabMinScale, style.AdsIconPrefabMaxScale, (d - 1) / 11)
                            : 1;
    icon->GetTransform().SetLocalScale(style.AdsIconPrefab->GetTransform().LocalScale() * scale);
}

void NamePlateAdsIconRotator::Update() {
    const float seconds = _useUnscaledTime ? Time().RealDelta() : Time().Delta();
    transform.Rotate({0, 0, _degreesPerSecond * seconds});
}

}  // namespace game::TarnwickOnline
