#include "player/CrosshairController.h"

#include <algorithm>

#include "core/Format.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/math/MathHelpers.h"
#include "engine/ui/CanvasBrush.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/Widgets.h"
#include "online/session/NetCore.h"
#include "weapons/Character.h"
#include "weapons/WeaponNames.h"

namespace game {

using Ombrevo::Kestrune::Character;
using Ombrevo::Kestrune::WeaponType;

namespace {

template <class Data>
GameObject* FindCrosshair(const std::vector<Data>& crosshairs, const auto& weapon, const std::string& problem) {
    for (const Data& data : crosshairs)
        if (std::ranges::count(data.WeaponTypes, weapon)) return data.Crosshair.Get();
    Log::Error("[CrosshairConfig]" + problem + ", returning default");
    return crosshairs.empty() ? nullptr : crosshairs.front().Crosshair.Get();
}

}  // namespace

GameObject* CrosshairConfig::GetCrosshairDataForWeapon_Offline(WeaponType type) const {
    return FindCrosshair(
        crosshairs, type,
        Format("(Mult) No crosshair data found for weapon type: {0}", Ombrevo::Kestrune::NameOf(type)));
}

GameObject* CrosshairConfig::GetCrosshairDataForWeapon_Online(int id) const {
    return FindCrosshair(crosshairsOnline, id, Format("(Single) No crosshair data found for weapon id: {0}", id));
}

void CrosshairController::OnEnable() {
    Character::OnChangedWeapon->Add(*this, &CrosshairController::OnChangedWeapon_Offline);
    if (const auto player = Character::Instance()) OnChangedWeapon_Offline(player->EquippingWeaponType());
}

void CrosshairController::OnDisable() {
    Character::OnChangedWeapon->Remove(*this, &CrosshairController::OnChangedWeapon_Offline);
    StopRoutine(change);
}

void CrosshairController::Start() {
    if (TarnwickOnline::NetCore::IsOnline() && !_crosshairConfig.crosshairsOnline.empty())
        OnChangedWeapon_Online(8);  // the gravity gun
    else
        OnChangedWeapon_Offline(WeaponType::GravyGun);
}

void CrosshairController::Update() {
    _crosshairRecoil = Math::MoveTowards(_crosshairRecoil, 0, _crosshairRecoilRecoverySpeed * Time().Delta());
    _crosshairRecoilSmoothed =
        _crosshairRecoilSmoothed * (1 - _crosshairRecoilSmoothing) + _crosshairRecoilSmoothing * _crosshairRecoil;
    SetRecoil(_crosshairRecoilSmoothed);
}

void CrosshairController::AddCrosshairRecoil() {
    _crosshairRecoil = std::min(_crosshairRecoil + _crosshairRecoilPerShot, _crosshairMaxRecoil);
}

void CrosshairController::OnChangedWeapon_Offline(WeaponType type) {
    const bool portal = type == WeaponType::PortalGun;
    _content->SetActive(!portal);
    if (_oldCrosshair) _oldCrosshair->SetActive(portal);
    if (!portal) ChangeTo(_crosshairConfig.GetCrosshairDataForWeapon_Offline(type));
}

void CrosshairController::OnChangedWeapon_Online(int id) {
    ChangeTo(_crosshairConfig.GetCrosshairDataForWeapon_Online(id));
}

void CrosshairController::ChangeTo(const GameObject* wanted) {
    const auto found = std::find_if(List.begin(), List.end(), [&](const Ref<GameObject>& each) {
        return wanted && each && each->name == wanted->name;
    });
    StopRoutine(change);
    change = StartRoutine(ChangeNextFrame(found == List.end() ? -1 : int(found - List.begin())));
}

// Of several changes in one frame only the last one counts.
Routine CrosshairController::ChangeNextFrame(int index) {
    co_await NextFrame();
    ChangeCrosshair(index);
}

void CrosshairController::ChangeCrosshair(int index) {
    if (index == Index) return;
    if (index < 0 || index >= int(List.size())) {
        Log::Error("Wrong crosshair index");
        return;
    }
    for (Transform* child : _content->GetTransform().Children()) Destroy(child->gameObject);
    Instantiate(*List[index], &_content->GetTransform());
    Index = index;
}

void CrosshairShape::Paint(CanvasBrush& brush) {
    const CrosshairController* controller = CrosshairController::Instance();
    const float spread = gap + (controller ? controller->GetRecoil() * controller->RecoilMultiplierPixels : 0);
    const Vector2 middle = GetRect().LocalRect().Center();
    const auto box = [&](Vector2 center, Vector2 size, Color fill) {
        brush.Quad(nullptr, {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y}, {}, fill);
    };
    const auto shape = [&](float rim, Color fill) {
        if (dot > 0) {
            const float size = dot + rim;
            brush.Quad(Widgets::DiscSprite()->texture, {middle.x - size / 2, middle.y - size / 2, size, size},
                       {0, 0, 1, 1}, fill);
        }
        for (int i = 0; i < bars; ++i) {
            const bool sideways = bars == 4 ? i % 2 == 0 : true;
            const float side = i < 2 ? 1.0f : -1.0f;
            const float away = side * (spread + length / 2);
            box(middle + (sideways ? Vector2(away, 0) : Vector2(0, away)),
                (sideways ? Vector2(length, thickness) : Vector2(thickness, length)) + Vector2(rim, rim), fill);
        }
    };
    shape(3, Color(0, 0, 0, 0.6f));  // it shows on the sky and on snow as well
    shape(0, ShownColor());
}

}  // namespace game
