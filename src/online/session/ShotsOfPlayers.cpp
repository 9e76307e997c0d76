#include "online/session/ShotsOfPlayers.h"

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "core/Layers.h"
#include "core/ModeRules.h"
#include "engine/base/Static.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_Extensions.h"
#include "player/GamePlayStatsTracker.h"

namespace game::TarnwickOnline {

uint32_t HittableLayers() {
    uint32_t layers = 0;
    for (int layer = 0; layer < 32; ++layer)
        if (Physics().LayersCollide(Layer::AllyShots, layer)) layers |= 1u << layer;
    return layers & ~Layer::Mask(Layer::IgnoreRaycast, Layer::UI, Layer::AllyShots, Layer::EnemyShots, Layer::Garbage);
}

Component& Shooter() {
    if (NetPlayer* player = NetPlayer::Instance()) return *player;
    static const Static<Ref<NetworkView>> fallen;
    if (!*fallen) {
        *fallen = GameObject::Create("Fallen shooter").AddComponent<NetworkView>();
        (*fallen)->SetOwnerHere(Realtime().Me().Number());
    }
    return **fallen;
}

TeamType TeamOfShooter() {
    if (const NetPlayer* player = NetPlayer::Instance()) return player->Team;
    const Team team = bl_Extensions::GetPlayerTeam(Realtime().Me());
    return team == Team::Team1 ? TeamType::Alpha : team == Team::Team2 ? TeamType::Delta : TeamType::None;
}

Hit HitOf(const BulletData& shot, float amount, Vector3 point) {
    Hit hit;
    hit.amount = amount;
    hit.gun = shot.WeaponID;
    hit.point = point;
    hit.origin = shot.Position;
    hit.cause = DamageCause::Player;
    hit.from = Realtime().Me().Nickname();
    hit.by = Shooter();
    return hit;
}

bool IsTeamMate(const Component* striker, const game::CombatActorBase& actor) {
    const auto* player = actor.IsInTeam() && striker ? striker->GetComponentInParent<NetPlayer>(true) : nullptr;
    return player && player->Team == actor.Team;
}

static bool IsMate(const game::CombatActorBase* body) { return body && body->Team == TeamOfShooter(); }

void HurtActor(Hittable& actor, const Hit& hit, Shockwave* blast) {
    const auto* health = dynamic_cast<const CombatActorHealth*>(&actor);
    const auto* body = health ? health->GetComponentInParent<game::CombatActorBase>(true) : nullptr;
    if (IsMate(body) && ModeRules::Current().FightsInTeams()) return;
    blast ? blast->Strike(actor, hit) : actor.TakeHit(hit);
}

void CountKillOf(const game::CombatActorBase* body) {
    const RulesInForce& rules = ModeRules::Current();
    const bool mate = IsMate(body);
    if (mate && rules.FightsInTeams()) return;
    if (auto* statistics = GamePlayStatsTracker::Instance()) statistics->AddKilledEnemy(1);
    const int kills = (mate ? 0 : 1) + (rules.FightsBosses() ? 1 : 0);
    if (kills > 0) bl_Extensions::PostKill(Realtime().Me(), kills);
}

}  // namespace game::TarnwickOnline
