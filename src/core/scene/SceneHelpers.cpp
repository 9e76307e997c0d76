/*
 * Holds small components that don't depend on each other: they spawn and scatter objects, delay
 * switching, swap materials, hand out sounds and move things. Some run by themselves from Wake,
 * Start or the frame and physics updates; others, such as PropsCleaner and AudioClipStorage, wait
 * to be called. Delays are routines that the components start in the header.
 */
#include "core/scene/SceneHelpers.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/RandomSource.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavMesh.h"
#include "engine/platform/Platform.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/Text.h"
#include "player/iOSManager.h"
#include "weapons/Character.h"

namespace game {

int EffectSpawner::SpawnEffect(const std::string& effectName, Vector3 position) {
    GameObject* original = Resources().Load<GameObject>("Effects/" + effectName);
    if (!original) return -1;
    activeEffects[nextEffectID] = Ref<GameObject>(Instantiate(*original, position, Quaternion::Identity));
    // The number goes up only after a successful load, so a missing effect uses none up and no
    // number is given twice.
    return nextEffectID++;
}

void EffectSpawner::RemoveEffect(int id) {
    const auto effect = activeEffects.find(id);
    if (effect == activeEffects.end()) return;
    Destroy(effect->second);
    activeEffects.erase(effect);
}

void FX::Start() {
    if (ParticleSystem* particles = GetComponent<ParticleSystem>()) particles->OnStopped.Add(*this, &FX::Finished);
}

void FX::Finished() {
    // The callback runs before the object is destroyed or switched off, so it can still use the
    // effect.
    if (_onFinished) _onFinished();
    if (_destroyOnFinish)
        Destroy(gameObject);
    else
        gameObject.SetActive(false);
}

Routine PrefabSpawner::Spawn() {
    for (;;) {
        const Vector3 offset = Random().InUnitSphere();
        // Only x and y of the random offset are used. With one copy a second and ten seconds of
        // life, about ten exist at a time.
        if (prefab)
            Destroy(Instantiate(*prefab, transform.Position() + Vector3(offset.x, offset.y), Quaternion::Identity), 10);
        co_await Seconds(1);
    }
}

void PlaceholdersSpawner::Start() {
    // Raised by half its height, the main box stands on the spawner's position: a height of 4 puts
    // the centre 2 above it. Additional areas are centred on their transform instead.
    Scatter(transform.Position() + Vector3::Up * (boxSize.y / 2), boxSize, amount);
    for (const AdditionalArea& area : additionalAreas)
        if (area.center) Scatter(area.center->Position(), area.boxSize, area.amount);
}

void PlaceholdersSpawner::Scatter(Vector3 center, Vector3 size, int count) {
    constexpr uint32_t loot = 1u << 4;
    const Bounds box{center, size * 0.5f};
    // Filled anew in each call, so the minimum distance holds within one area but not between two
    // areas.
    std::vector<Vector3> placed;
    const auto isFree = [&](Vector3 point) {
        return std::ranges::none_of(placed, [&](Vector3 other) {
            return Vector3::Distance(point, other) < minDistToAnotherLoot;
        });
    };
    // Each object gets up to `iterations` tries. If all fail, it is left out, so a crowded area
    // ends up with fewer than `count`.
    for (int k = 0; k < count; ++k) {
        for (int i = 0; i < iterations; ++i) {
            // The radius is half the box's diagonal, so the sphere reaches the corners: a box of 2
            // by 4 by 4 has a diagonal of 6 and a radius of 3. Points outside the box are dropped
            // below and cost a try.
            const Vector3 point = center + Random().InUnitSphere() * (size.Length() / 2);
            const auto ground = box.Contains(point) ? Navigation().Nearest(point, 1, loot) : std::nullopt;
            if (!ground || !isFree(*ground)) continue;
            const auto& holders = Random().Range(0, 101) < adHolderChance ? adHolders : freeHolders;
            // The spot counts as taken even if the chosen list is empty and nothing is placed
            // there.
            placed.push_back(*ground);
            if (holders.empty()) break;
            GameObject& copy = Instantiate(*Random().Pick(holders), *ground, Quaternion::Identity, &transform);
            copy.name += std::to_string(k);
            break;
        }
    }
}

void PropsCleaner::Clean() {
    const auto children = transform.Children();
    for (Transform* child : children)
        if (child->ChildCount() > 0) DestroyNow(child->gameObject);
}

Routine DelayDeactivation::Wait() {
    co_await Seconds(time);
    gameObject.SetActive(false);
}

// Waits frame by frame for a Character instance and then one second more before it activates the
// object with the sound.
Routine DealySoundActivation::Wait() {
    while (!Ombrevo::Kestrune::Character::Instance()) co_await NextFrame();
    co_await Seconds(1);
    if (AudioSource* sound = GetComponentInChildren<AudioSource>(true)) sound->gameObject.SetActive(true);
}

void MaterialSetter::Wake() {
    Renderer* renderer = GetComponent<Renderer>();
    const auto original = Resources().Load<Material>(_materialPath);
    if (!renderer || !original) return;
    // All slots share one copy, so later changes to it don't reach the loaded resource.
    const auto own = std::make_shared<Material>(*original);
    std::fill(renderer->materials.begin(), renderer->materials.end(), own);
}

AudioClipRef AudioClipStorage::GetRandomClip() const { return _clips.empty() ? nullptr : Random().Pick(_clips); }

// The result depends on `index` alone, while each call also moves `_currentIndex` one step towards
// the last clip. With 3 clips, GetClip(7) returns clip 2, and `_currentIndex` goes from 0 to 1,
// then 2, and stays there.
AudioClipRef AudioClipStorage::GetClip(int index) {
    if (_clips.empty()) return nullptr;
    const int last = ClipsCount() - 1;
    _currentIndex = std::min(_currentIndex + 1, last);
    return _clips[std::clamp(index, 0, last)];
}

void InputFieldAutoScroll::Start() {
    if (!inputField) inputField = Ref<InputField>(GetComponent<InputField>());
    if (inputField) inputField->OnValueChanged.Add(*this, &InputFieldAutoScroll::Scroll);
}

void InputFieldAutoScroll::Scroll(const std::string&) {
    const Ref<Text> label = inputField->label;
    if (!label) return;
    CanvasRect& text = label->GetRect();
    // A text 300 wide in a field of 200 is moved 100 to the left; one that fits goes back to zero.
    const float overhang = label->PreferredSize(0).x - inputField->GetComponent<CanvasRect>()->Size().x;
    text.SetAnchoredPosition(overhang > 0 ? Vector2(-overhang, text.AnchoredPosition().y) : Vector2::Zero);
}

void ChangeMaterialItem::ChangeMaterial() const {
    if (!Renderer) return;
    Renderer->materials.clear();
    // Copies keep changes made through this renderer away from the listed materials.
    for (const MaterialRef& material : Materials) Renderer->materials.push_back(std::make_shared<Material>(*material));
}

void Logic::IOS::ChangeMaterial_iOS::Start() {
    if (!iOSManager::IsIOS()) return;
    for (const ChangeMaterialItem& item : _changeMaterialItems) item.ChangeMaterial();
}

void Incinerator::Wake() {
    if (!beltMeshRenderer) return;
    // If several materials have this name, the last one is used.
    for (int i = 0; i < int(beltMeshRenderer->materials.size()); ++i)
        if (beltMeshRenderer->OwnMaterial(i).name == "Belt (Instance)") belt = i;
}

void Incinerator::Update() {
    offset += Time().Delta() * offsetSpeed;
    if (belt >= 0 && beltMeshRenderer) beltMeshRenderer->OwnMaterial(belt).textureOffset = {0, offset};
}

// Both points are turned into world positions once, so they don't follow the parent if it moves
// later.
void MoveRB::Start() {
    const Transform* parent = transform.Parent();
    start = parent ? parent->TransformPoint(StartPosition) : StartPosition;
    end = parent ? parent->TransformPoint(EndPosition) : EndPosition;
    transform.SetPosition(start);
    target = end;
}

void MoveRB::PhysicsStep() {
    Body* body = GetComponent<Body>();
    const Vector3 now = body ? body->Position() : transform.Position();
    // MoveTowards ends exactly on the target instead of passing it, so this comparison can be
    // exact. The direction turns on the step after arrival.
    if (now == target) target = target == start ? end : start;
    const Vector3 next = Vector3::MoveTowards(now, target, Time().Delta() * Speed);
    if (UseRBMovePosition && body)
        body->MoveTo(next);
    else
        transform.SetPosition(next);
}

void FBmnager::Wake() {
    AnalyticsSink& social = Platform().Analytics("social");
    if (!social.IsActive()) social.Activate();
    social.Report("app_activated");
}

}  // namespace game
