#include "online/play/AvatarJetpack.h"

#include "engine/base/Clock.h"
#include "online/session/NetPlayer.h"
#include "player/JumpButton.h"
#include "player/RolesConfig.h"
#include "weapons/JeckPackBahavior.h"

namespace game::TarnwickOnline {

void AvatarJetpack::Start() {
    auto* player = GetComponent<NetPlayer>();
    if (player->Health) player->Health->MyOnDied.Add(*this, &AvatarJetpack::PutOut);
    if (player != NetPlayer::Instance()) return;
    tank = gameObject.AddComponent<JeckPackBahavior>([](JeckPackBahavior& own) {
        own.fuelConsumptionRate = 0.25f;
        own.boostForce = 10;
    });
    player->Jetpack = tank;
}

void AvatarJetpack::Update() {
    if (body) body->SetBool("Jetpack", flies);
    if (!tank) return Show(hasFuel, flies && !isOut);
    hasFuel = tank->Fuel() > 0.1f;
    flies = hasFuel && tank->IsThrusting();
    RefillFireman();
}

// Puts out the flame of a player who has died.
void AvatarJetpack::PutOut() {
    isOut = true;
    Show(hasFuel, false);
}

// Fills the tank of a firefighter again by itself, but not while the jump button is held: each drop would lift the
// player at once, without end. Only the first time that the tank is empty, this begins after a while.
void AvatarJetpack::RefillFireman() {
    const RolesConfig::Role* role = NetPlayer::OwnRole();
    if (!role || role->type != RolesConfig::Firefighter || tank->IsThrusting() || tank->Fuel() >= 1) return;
    if (const auto button = JumpButton::Instance(); button && button->IsPressed()) return;
    constexpr float pause = 2;  // seconds
    if (!tank->HasFuel() && emptyFor < pause) {
        emptyFor += Time().Delta();
        return;
    }
    tank->Refill(0.1f * tank->fuelConsumptionRate * Time().RealDelta());
}

void AvatarJetpack::Show(bool body, bool flame) {
    if (_jetpackBody && _jetpackBody->ActiveSelf() != body) _jetpackBody->SetActive(body);
    if (_jetpackFlame && _jetpackFlame->IsPlaying() != flame) flame ? _jetpackFlame->Play() : _jetpackFlame->Stop();
}

void AvatarJetpack::Stream(NetworkStream& stream) {
    stream.Sync(hasFuel);
    stream.Sync(flies);
}

}  // namespace game::TarnwickOnline
