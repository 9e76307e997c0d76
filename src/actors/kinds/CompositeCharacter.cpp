#include "actors/kinds/CompositeCharacter.h"

#include <algorithm>
#include <cmath>

#include "actors/CombatActorBase.h"
#include "actors/RootBoneRagdoll.h"
#include "actors/kinds/MonsterFace.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "content/StoredPicture.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "engine/data/Base64.h"
#include "engine/physics/Body.h"
#include "engine/render/SpriteRenderer.h"
#include "scene/GifSequence.h"

namespace game {

using Part = CharacterPartsCategoryType;

// Largest number of entries of a record that are used. The editor writes one for each kind of parts.
constexpr size_t MostChoices = 64;

// Returns the part of the picture that the player saw in the square frame of the editor, in a size for a frame that is
// one metre wide. Null for a record without a picture.
static SpriteRef FaceOf(const SavedCharacter& saved) {
    const auto [picture, size] = StoredPicture(saved.imageData);
    if (!picture) return nullptr;
    const SpriteRef face = MakeSprite(picture);
    const float wide = size.x, high = size.y;
    const float scale = saved.imageScale.x, smaller = std::min(wide, high);
    float frame = saved.defaultImageSize / scale;  // pixels that fit into the width of the frame
    if (!(scale > 0) || !(frame > 0) || !std::isfinite(frame)) frame = smaller;
    const float side = std::min(frame, smaller);
    const auto start = [&](float offset, float size) {
        const float at = (size - side) / 2 - (scale > 0 && std::isfinite(offset) ? offset / scale : 0);
        return std::clamp(at, 0.0f, size - side) / size;
    };
    face->part = {start(saved.imageOffset.x, wide), start(saved.imageOffset.y, high), side / wide, side / high};
    face->pixelsPerUnit = frame * float(picture->Width()) / wide;
    return face;
}

void CompositeCharacter::Wake() {
    actor = GetComponentInParent<CombatActorBase>(true);
    for (engine::Body* body : GetComponentsInChildren<engine::Body>(true)) body->SetKinematic(true);
    const CharacterPartsCategory* arms = Find(Part::Arms);
    if (!actor || !arms || !arms->categoryParent) return;
    actor->armsAnimators.clear();
    for (Animator* pair : arms->categoryParent->GetComponentsInChildren<Animator>(true))
        actor->armsAnimators.emplace_back(pair);
}

static constexpr int SentPicture = 96;  // pixels, side of a face that is sent to other devices

// Returns the record with the visible parts only. Of a picture that is the part in its frame, small enough for a
// message.
static SavedCharacter ForOthers(const SavedCharacter& saved) {
    SavedCharacter sent;
    sent.configurations = saved.configurations;
    sent.modType = saved.modType;
    sent.typeOfActor = saved.typeOfActor;
    if (saved.modType != GameObjectType::CompositeVorlim) return sent;
    const SpriteRef face = FaceOf(saved);
    if (!face) return sent;
    Texture small(SentPicture, SentPicture);
    for (int y = 0; y < SentPicture; ++y)
        for (int x = 0; x < SentPicture; ++x) {
            const float u = face->part.x + face->part.width * (float(x) + 0.5f) / SentPicture;
            const float v = face->part.y + face->part.height * (float(y) + 0.5f) / SentPicture;
            small.SetPixel(x, y,
                           face->texture->GetPixel(int(u * float(face->texture->Width())),
                                                   int(v * float(face->texture->Height()))));
        }
    sent.imageData = ToBase64(small.ToPng());
    sent.defaultImageSize = SentPicture;
    sent.imageScale = Vector3::One * (face->part.width * float(face->texture->Width()) / face->pixelsPerUnit);
    return sent;
}

void CompositeCharacter::Build(CombatActorBase& actor, const SavedCharacter& saved) {
    auto* composite = actor.GetComponentInChildren<CompositeCharacter>(true);
    if (!composite || saved.modType != actor.gameObjectType) return;
    composite->BuildWithSide(saved);
    if (DecidesFor(actor.gameObject) && IsShared(actor.gameObject))
        CustomGameplayTools::InvokeActionForAllGameTypes(&CompositeCharacter::ShowRecord, composite,
                                                         {PlainJson::Write(ForOthers(saved))},
                                                         Target::Others.LatestOnly());
}

void CompositeCharacter::BuildWithSide(const SavedCharacter& saved) {
    BuildCharacter(saved);
    using enum TypeOfActor;
    const auto side = TypeOfActor(saved.typeOfActor);
    if (!actor || (side != Vorlims && side != Allias && side != Enemies && side != Monsters)) return;
    actor->targets.ChangeTypeOfActor(side);
    if (GameObject* infection = side == Vorlims ? nullptr : GetVirusFx(side)) actor->virusFx.emplace_back(infection);
}

// --- In a room ---

void CompositeCharacter::ShowRecord(const std::string& text) {
    auto saved = PlainJson::Read<SavedCharacter>(text);
    if (Initialized || !saved || !actor || saved->modType != actor->gameObjectType) return;
    const auto picture = FromBase64(saved->imageData);
    if (!picture || !Texture::FromBytes(*picture, SentPicture)) saved->imageData.clear();
    BuildWithSide(*saved);
}

MethodTable CompositeCharacter::Methods() {
    return Component::Methods().With({{"ShowRecord", &CompositeCharacter::ShowRecord, Caller::OwnerOrHost}});
}

// --- Parts ---

CharacterPartsCategory* CompositeCharacter::Find(Part type) {
    const auto found = std::ranges::find(categories, type, &CharacterPartsCategory::categoryType);
    return found == categories.end() ? nullptr : &*found;
}

// Returns null if the record has no choice for this kind, or one that does not exist.
const CategoriObject* CompositeCharacter::Selected(Part type, int shift) {
    const auto* category = Find(type);
    const int index = category ? category->selectedVariant + shift : -1;
    return index >= 0 && index < int(category->objects.size()) ? &category->objects[index] : nullptr;
}

void CompositeCharacter::BuildCharacter(const SavedCharacter& saved) {
    savedCharacter = saved;
    ShrinkPicture(savedCharacter);
    if (savedCharacter.configurations.size() > MostChoices) savedCharacter.configurations.resize(MostChoices);
    for (const auto& configuration : savedCharacter.configurations) {
        const auto type = Part(configuration.categoryType);
        // Characters from the menu's editor have this kind of colour, which tints any toilet. The other one replaces
        // the materials of toilets that are colorizable.
        const bool tints = type == Part::DetailsColors;
        CharacterPartsCategory* category = Find(tints ? Part::Colors : type);
        if (!category) continue;
        const int variants = category->categoryParent ? category->categoryParent->GetTransform().ChildCount()
                                                      : int(category->objects.size());
        const int chosen = configuration.selectedVariant;
        category->selectedVariant = chosen >= 0 && chosen < variants ? chosen : -1;
        if (type == Part::Colors || tints) {
            Paint(tints);
            continue;
        }
        const auto* toilet = Selected(Part::Toilets);
        if (!category->categoryParent || (type == Part::Arms && toilet && !toilet->canAttachArms)) continue;
        // Every character needs a body, and once it is built it keeps this body.
        const bool exists = category->selectedVariant >= 0 && category->selectedVariant < int(bodies.size());
        if (type == Part::Bodies && !bodies.empty() && (Initialized || !exists)) continue;
        for (int i = 0; i < variants; ++i)
            category->categoryParent->GetTransform().Child(i).gameObject.SetActive(i == category->selectedVariant);
        if (type == Part::Bodies) UpdateBody(category->selectedVariant);
    }
    if (saved.modType == GameObjectType::CompositeToilet) {
        SetHeight();
    } else if (saved.modType == GameObjectType::CompositeVorlim) {
        ShowFace();
    } else if (actor) {
        actor->SetEnabled(true);
        if (actor->interactableGravyObject) actor->interactableGravyObject->SetEnabled(true);
        if (QelRagdoll* ragdoll = actor->Ragdoll()) ragdoll->SetEnabled(true);
    }
    for (const Body& body : bodies)
        if (body.body && !body.body->gameObject.ActiveSelf()) Destroy(body.body->gameObject);
    if (actor) actor->looks.SetupRenderersMats();
    Initialized = true;
}

void CompositeCharacter::Paint(bool tints) {
    const auto* toilet = Selected(Part::Toilets);
    const auto* color = Selected(Part::Colors);
    const auto* toilets = Find(Part::Toilets);
    if (!toilet || !color || !color->material || !toilets->categoryParent || !(toilet->colorizable || tints)) return;
    for (auto* renderer : toilets->categoryParent->GetComponentsInChildren<Renderer>(true))
        for (int i = 0; i < int(renderer->materials.size()); ++i)
            if (tints)
                renderer->OwnMaterial(i).color = color->material->color;
            else
                renderer->materials[i] = color->material;
}

void CompositeCharacter::ShowFace() {
    const SpriteRef face = vorlimImage && vorlimImage->sprite ? FaceOf(savedCharacter) : nullptr;
    if (!face) return;
    if (frameWidth <= 0) frameWidth = vorlimImage->Size().x;  // the first picture fills the frame
    face->border = vorlimImage->sprite->border;
    if (frameWidth > 0) face->pixelsPerUnit /= frameWidth;
    vorlimImage->sprite = face;
    Destroy(vorlimImage->GetComponent<MonsterFace>());  // the player's picture doesn't blink
    Destroy(vorlimImage->GetComponent<GifSequence>());
}

void CompositeCharacter::UpdateBody(int number) {
    if (number < 0 || number >= int(bodies.size())) return;
    const Body& body = bodies[number];
    if (actor) {
        if (body.animator) actor->anim = body.animator;
        if (actor->interactableGravyObject && body.rootBone) actor->interactableGravyObject->rootBone = body.rootBone;
    }
    if (ropePoint && body.rootBone) {
        ropePoint->SetParent(body.rootBone.Get());
        ropePoint->SetLocalPosition({});
    }
    // The effects of an infection fall with the body.
    if (const auto* root = body.body ? body.body->GetComponentInChildren<RootBoneRagdoll>(true) : nullptr)
        for (const auto& infection : {redVirusFx, blueVirusFx})
            if (infection) infection->GetTransform().SetParent(&root->transform, false);
    for (const CharacterPartsCategory& category : categories) {
        const auto socket = std::ranges::find(body.bodyScokets, category.categoryType, &Body::BodyScoket::categoryType);
        if (socket == body.bodyScokets.end() || !socket->socket || !category.categoryParent) continue;
        Transform& parts = category.categoryParent->GetTransform();
        parts.SetParent(socket->socket.Get(), false);
        parts.SetLocalPose({}, {});
    }
}

void CompositeCharacter::SetHeight() {
    const auto* toilet = Selected(Part::Toilets);
    const auto* platforms = Find(Part::Platforms);
    // One more, as the first entry of the list stands for no platform.
    const auto* platform = Selected(Part::Platforms, 1);
    float rise = toilet ? toilet->defaultHeight : 0;
    if (platforms && platforms->selectedVariant >= 0) rise += height + (platform ? platform->defaultHeight : 0);
    transform.SetLocalPosition({0, rise, 0});
}

GameObject* CompositeCharacter::GetVirusFx(TypeOfActor type) const {
    return (type == TypeOfActor::Allias ? redVirusFx : blueVirusFx).Get();
}

}  // namespace game
