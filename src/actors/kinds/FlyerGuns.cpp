// The guns of flying enemies.

#include <algorithm>
#include <cmath>

#include "actors/ActorGun.h"
#include "actors/Moves.h"
#include "actors/SimpleWeapon.h"
#include "actors/kinds/FlyingEnemy.h"
#include "actors/powers/AngleAndRadiusHandler.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Palette.h"
#include "weapons/Bullet.h"
#include "weapons/Pool.h"

namespace game {

namespace {

GameObject& MakeShot(const MoveSite& site) {
    const MoveRow& row = site.row;
    GameObject& shot = MakeActorShot();
    auto& bolt = *shot.GetComponent<MeshRenderer>();
    if (!row.model.empty()) {
        bolt.mesh = nullptr;
        site.Looks(shot.GetTransform(), "ball", 0.6f);
        shot.GetComponent<SphereCollider>()->SetRadius(0.2f * site.size);
    } else if (const auto color = row.colors.empty() ? std::nullopt : PaletteColor(row.colors[0])) {
        auto glowing = std::make_shared<Material>("Shot", *color);
        glowing->glow = *color * 1.8f;
        bolt.materials = {glowing};
    }
    if (!row.effect.empty()) site.Effect(row.effect, shot.GetTransform(), 0.6f).SetActive(true);
    auto& bullet = *shot.GetComponent<Bullet>();
    if (row.speed > 0) bullet.speed = row.speed;
    if (!row.strike.empty()) bullet.impact = site.Effect(row.strike, shot.GetTransform()).GetTransform();
    return shot;
}

const MoveMaker gun("SimpleWeapon", [](const MoveSite& site) {
    auto* flyer = site.actor.GetComponent<FlyingEnemy>();
    if (!flyer || !flyer->weapon) return;
    SimpleWeapon& weapon = *flyer->weapon;
    if (site.row.damage > 0) flyer->damage = std::round(site.row.damage * site.size);
    if (site.row.every > 0) weapon.ratio = site.row.every;
    if (!site.row.sound.empty()) weapon.fireSound->clip = MakeSound(site.row.sound, unsigned(flyer->gameObjectType));
    weapon.pool->orig = MakeShot(site);
    // Enough shots for four seconds, as none flies for longer.
    weapon.pool->capacity = std::clamp(int(std::ceil(4 / weapon.ratio)), 3, 12);
    if (site.row.reach > 0) flyer->GetComponent<AngleAndRadiusHandler>()->attackRadius = site.row.reach;
});

}  // namespace

}  // namespace game
