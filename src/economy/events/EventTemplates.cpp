// Templates of the things that seasonal events place on maps.

#include "core/GameObjectType.h"
#include "core/Layers.h"
#include "economy/events/SnowEffect.h"
#include "economy/events/announcement/AnnouncementGift_Map.h"
#include "economy/events/announcement/ItemAnnouncementMenuPreview.h"
#include "economy/events/collection/CollectionItemSpot.h"
#include "economy/events/newyear/Airdrop.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/WorldText.h"
#include "world/BillboardCustom.h"

namespace game {

namespace {

// --- What falls from the sky ---

template <class Crate> Crate& MakeCrate(const char* name, const char* model) {
    GameObject& object = GameObject::CreateTemplate(name);
    object.SetLayer(Layer::Garbage);  // saved maps leave it out
    BuildModel(model, object);
    auto& body = object.AddComponent<Body>();
    body.SetMass(60);
    auto& marker = object.AddComponent<AirdropPointer>();
    GameObject& arrow = object.AddChild("Pointer");
    BuildModel("events/arrow", arrow);
    for (auto* part : arrow.GetComponentsInChildren<MeshRenderer>(true))
        part->OwnMaterial().onTop = part->OwnMaterial().unlit = true;
    arrow.SetActive(false);
    marker._pointer = arrow.GetTransform();
    auto& crate = object.AddComponent<Crate>();
    crate._rigidbody = body;
    crate._parachute = object.GetTransform().Find("Parachute")->gameObject;
    crate._pointerTarget = marker;
    return crate;
}

const ResourceMaker<GameObject> airdrop("Prefabs/Events/Airdrop", [] {
    auto& crate = MakeCrate<NYEvent2025::Airdrop>("Airdrop", "events/airdrop");
    auto& zone = crate.gameObject.template AddComponent<SphereCollider>();
    zone.SetTrigger(true);
    zone.SetCenter({0, 0.5f, 0});
    zone.SetRadius(2);
    crate._triggerCollider = zone;
    return &crate.gameObject;
});

const ResourceMaker<GameObject> itemAirdrop("Prefabs/Events/ItemAirdrop", [] {
    return &MakeCrate<Logic::AnnouncementEvent::ItemAirdrop>("ItemAirdrop", "events/gift").gameObject;
});

// --- The announced gift ---

WorldText& AddWriting(GameObject& parent, const char* name, std::string_view text, Vector3 place, float height) {
    GameObject& object = parent.AddChild(name, place, Quaternion::Euler(0, 180, 0));
    auto& writing = object.AddComponent<WorldText>();
    writing.text = text;
    writing.lineHeight = height;
    writing.bold = true;
    return writing;
}

GameObject* MakeGift() {
    using namespace Logic::AnnouncementEvent;
    GameObject& object = GameObject::CreateTemplate("AnnouncementGift");
    GameObject& sign = object.AddChild("Sign", {3.2f, 0, 0});
    BuildModel("events/notice", sign);
    GameObject& preview = sign.AddChild("Preview");
    GameObject& waiting = preview.AddChild("Waiting");
    AddWriting(waiting, "Title", "Something new is coming", {0, 2.2f, 0.1f}, 0.19f);
    GameObject& finished = preview.AddChild("Finished");
    AddWriting(finished, "Title", "Here it comes:\nlook up!", {0, 1.9f, 0.1f}, 0.26f);
    finished.SetActive(false);
    auto& countdown = preview.AddComponent<UI::ItemAnnouncementMenuPreview>();
    countdown._isMenu = false;
    countdown._waitingInfo = waiting;
    countdown._finishedInfo = finished;
    countdown._statusWriting = AddWriting(waiting, "Status", "", {0, 1.9f, 0.1f}, 0.2f);
    countdown._timeWriting = AddWriting(waiting, "Time", "", {0, 1.58f, 0.1f}, 0.34f);

    GameObject& ring = object.AddChild("GroundEffects");
    BuildEffect("target-place", ring);
    ring.SetActive(false);
    GameObject& above = object.AddChild("Sky", {0, 60, 0});
    auto& gift = object.AddComponent<AnnouncementGift_Map>();
    gift.preview = preview;
    gift._spawnPoint = above.GetTransform();
    gift._groundEffects = ring;
    return &object;
}

const ResourceMaker<GameObject> gift("Prefabs/Events/AnnouncementGift", MakeGift);

// --- Snow ---

const ResourceMaker<GameObject> snow("Prefabs/Events/Snow", [] {
    GameObject& object = GameObject::CreateTemplate("Snow");
    GameObject& flakes = object.AddChild("Flakes");
    BuildEffect("snow", flakes);
    flakes.SetActive(false);
    object.AddComponent<SnowEffect>()._snowEffect = flakes;
    return &object;
});

// --- Pictures to be found ---

GameObject* MakeFind(const std::string& name) {
    if (!EnumFromName<GameObjectType>(name)) return nullptr;
    GameObject& object = GameObject::CreateTemplate(name);
    object.SetLayer(Layer::Interactable);
    auto& reach = object.AddComponent<SphereCollider>();
    reach.SetTrigger(true);
    reach.SetCenter({0, 1, 0});
    reach.SetRadius(1);
    GameObject& picture = object.AddChild("Picture", {0, 1.3f, 0});
    auto& sprite = picture.AddComponent<SpriteRenderer>();
    sprite.flipX = true;  // not mirrored for the player who looks at it
    picture.AddComponent<BillboardCustom>();
    BuildEffect("halo", picture.AddChild("Glow", {0, 0, 0.25f}));  // behind the picture
    auto& spot = object.AddComponent<CollectionItemSpot>();
    spot._itemName = name;
    spot._itemIcon = sprite;
    return &object;
}

// A map names the pictures by the types of their things: "Collection/CatNap".
const ResourceMaker<GameObject> finds("Prefabs/Collection/", MakeFind, [] { return std::vector<std::string>(); });

}  // namespace

}  // namespace game
