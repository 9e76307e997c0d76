// The bombs of the catalogue: how strong each is, what sets it off, and what is seen and heard of it.
#include "catalogue/Catalogue.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Log.h"
#include "engine/data/Resources.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/Solids.h"
#include "online/play/NetDestroyer.h"
#include "weapons/legacy/Fireball.h"
#include "world/Foothold.h"
#include "world/Mine.h"

namespace game {

namespace {

// Returns null for objects among the bombs that don't explode, and for bombs of packs: a bomb that replaces one of ours
// explodes like that one.
const BombCharge* ChargeOf(GameObjectType type) {
    const CatalogueRow* row = FindCatalogueRow(type);
    return row && row->charge ? &*row->charge : nullptr;
}

GameObject& AddFire(GameObject& bomb) {
    GameObject& fire = bomb.AddChild("Fire");
    GameObject& steam = fire.AddChild("Steam");
    BuildEffect("steam", steam);
    steam.SetActive(false);
    BuildEffect("fire", fire);
    fire.SetActive(false);
    return fire;
}

// Makes a mine. When it is set off, the whole mine and the ground round it light up red, however it lies.
Bomb& MakeMine(GameObject& root) {
    auto& mine = root.AddComponent<Mine>();
    Transform* model = root.GetTransform().Find("Model");
    GameObject& glow = GameObject::Create("Light", model ? model : &root.GetTransform());
    glow.GetTransform().SetLocalPosition({0, 0.56f, 0});
    glow.SetActive(false);
    auto& lamp = glow.AddComponent<Light>();
    lamp.color = *PaletteColor("red");
    lamp.range = 5;
    lamp.intensity = 3;
    auto& halo = glow.AddComponent<MeshRenderer>();
    auto ball = std::make_shared<Mesh>();
    ball->Append(Solids::Ball(Vector3::One * 1.5f), {});
    halo.mesh = ball;
    auto red = std::make_shared<Material>("Light", *PaletteColor("red+"));
    red->unlit = red->transparent = true;
    red->color.a = 0.5f;
    halo.materials = {red};
    halo.castsShadows = false;
    mine.glowFx = glow;

    const auto sound = [&](const char* name, AudioClipRef clip) -> AudioSource& {
        auto& source = AddPlacedSound(root.AddChild(name), {.clip = std::move(clip), .minDistance = 4});
        return source;
    };
    mine.beepSound = sound("Beep", MakeSound("beep", 3));
    mine.beepSound->playOnWake = false;
    mine.longBeepSound = sound("LongBeep", MakeSound("beep.long", 3)).gameObject;
    mine.longBeepSound->SetActive(false);
    return mine;
}

void SetCharge(Bomb& bomb, const BombCharge& charge) {
    bomb.explosiveRadius = charge.radius;
    bomb.explosiveSpeed = 60;
    bomb.explosionForce = charge.force;
    bomb.damage = charge.damage;
    GameObject& blast = GameObject::Create("Blast", &bomb.transform);
    blast.SetActive(false);
    bomb._explosionFxMult = charge.radius / 7;
    Ombrevo::Kestrune::Legacy::BuildFireball(blast, bomb._explosionFxMult);
    bomb.explosive = blast;
}

void MakeBomb(GameObjectType type, const CatalogueRow& row, GameObject& root) {
    const BombCharge* charge = ChargeOf(type);
    if (!charge && type != GameObjectType::Cauldron)
        Log::Error(row.type + " never bursts: its line in assets/catalogue/Bombs.json has no charge");
    auto* body = root.GetComponent<Body>();
    if (!charge || !body) return;
    auto& bomb = type == GameObjectType::Mine ? MakeMine(root) : root.AddComponent<Bomb>();
    for (auto* collider : root.GetComponentsInChildren<Collider>(true)) bomb.colliders.emplace_back(collider);
    if (Transform* model = root.GetTransform().Find("Model")) bomb.model = model->gameObject;
    SetCharge(bomb, *charge);
    bomb.maxForceCollision = body->Mass() * charge->bump;
    bomb.rotateOnFall = charge->isLong;
    if (charge->isLong) root.AddComponent<Foothold>();
    bomb.tsarBomb = type == GameObjectType::TsarBomd;
    bomb.burnable = charge->burns;
    bomb.fireFx = AddFire(root);
}

// Makes the explosion of a mine that has counted down in a room.
GameObject* MakeMineExplosion() {
    GameObject& object = GameObject::CreateTemplate("MineExplosion");
    auto& bomb = object.AddComponent<Bomb>();
    SetCharge(bomb, *ChargeOf(GameObjectType::Mine));
    bomb.rotateOnFall = false;
    bomb.explodeOnStart = true;
    // NetDestroyer removes the bomb for all: otherwise it would explode again for each player who joins.
    bomb.destroyAfterExplode = false;
    object.AddComponent<NetworkView>().streaming = false;
    object.AddComponent<TarnwickOnline::NetDestroyer>();
    return &object;
}

const ResourceMaker<GameObject> mineExplosion("Network/Prefabs/Effects/MineExplosion", MakeMineExplosion);
const ArchetypePart bombs("bomb", 300, MakeBomb);

}  // namespace

}  // namespace game
