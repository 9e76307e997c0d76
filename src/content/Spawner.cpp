#include "content/Spawner.h"

#include <algorithm>
#include <optional>

#include "actors/ActorsController.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/IGravityGun.h"
#include "catalogue/InteractableGravyObject.h"
#include "content/KelvaryBuilder.h"
#include "content/ObjectRestorer.h"
#include "content/SaveManager.h"
#include "content/SaveObject.h"
#include "content/SavedLines.h"
#include "core/LoggerHelper.h"
#include "core/PlayLayer.h"
#include "core/TellPlayer.h"
#include "engine/anim/Animator.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/physics/Joint.h"
#include "player/LocalPlayer.h"
#include "world/HouseFurnishing.h"
#include "world/HutSite.h"
#include "world/LooseThing.h"
#include "world/ToolMarks.h"
#include "world/WayOut.h"

namespace game {

void Spawner::Start() {
    if (auto* saves = SaveManager::Instance()) saves->spawner = Ref<Spawner>(this);
}

namespace {

// Nothing moves while a saved map is put up: what is there already would fall, or push away what comes.
struct Standstill {
    Standstill() { Time().HoldPhysics(true); }
    ~Standstill() { Time().HoldPhysics(false); }
};

// Moves the map's own things out of saved ones and of its `parked` vehicles. After loading they are back at their first
// places, where one of those may stand. Doors and other things on joints stay: they would swing back.
void LetOwnThingsOut(const std::vector<Ref<InteractableGravyObject>>& parked) {
    const auto isSaved = [&](const InteractableGravyObject* thing) {
        return thing->GetComponent<SaveObject>() ||
               std::ranges::count(parked, thing, &Ref<InteractableGravyObject>::Get);
    };
    for (InteractableGravyObject* thing : FindComponents<InteractableGravyObject>()) {
        if (isSaved(thing) || thing->combatActor || thing->GetComponent<Joint>()) continue;
        const float bed = thing->transform.Position().y + 0.4f;  // higher things lie on it as a load
        const auto isInIt = [&](auto* other) { return isSaved(other) && other->transform.Position().y < bed; };
        if (std::ranges::any_of(FindThingsIn(thing->gameObject), isInIt)) LetOut(*thing);
    }
}

// Draws the saved strokes. Call it while all things still are where they were saved.
void Paint(std::vector<DrawingData> strokes, const ObjectRestorer& restorer) {
    const auto marks = ToolMarks::Instance();
    if (!marks || strokes.empty()) return;
    for (DrawingData& stroke : strokes) {
        if (stroke.On != 0 || stroke.Points.empty()) continue;
        const Pose saved{stroke.Points.front(), {}};
        DrawingData carried = stroke;
        carried.Move(saved, restorer.PlaceNow(saved));
        // The doors of a lift are as near to the cabin as things that stand in it, but don't go along.
        if (SurfaceDrawing::FindSurface(carried).body) stroke = std::move(carried);
        HouseFurnishing::ShowAt(stroke.Points.front());
    }
    marks->paint.LoadDrawings(strokes, [&](const DrawingData& stroke) {
        const GameObject* character = restorer.Find(stroke.On);
        return character ? character->GetTransform().FindChildByName(stroke.Limb) : nullptr;
    });
}

}  // namespace

Routine Spawner::SpawnObjects(SaveData loadedData) {
    const Task<> work = PutUp(std::move(loadedData));
    try {
        co_await work;
    } catch (const std::exception& error) {  // the loading screen must disappear even then
        LoggerHelper::LogError(std::string("[Spawner] ") + error.what());
    }
    if (auto* saves = SaveManager::Instance()) saves->spawner = {};
}

// A Task, not a Routine: it runs to its end also when the scene is left, since the loads that it awaits use the
// records.
Task<> Spawner::PutUp(SaveData loadedData) {
    const Ref<Spawner> self(this);
    const double end = Time().RealNow() + 20;
    const auto isReady = [] {
        const GameObjectManager* registry = GameObjectManager::Instance();
        return registry && registry->allLoaded && ActorsController::Instance();
    };
    while (!isReady() && Time().RealNow() < end) co_await NextFrame();
    std::optional<Standstill> standstill(std::in_place);
    constexpr int inOneFrame = 12;  // few enough that the loading screen keeps moving
    int count = 0;
    ObjectRestorer restorer(true, loadedData.Floors);
    // A composition is opened in the room where compositions are built, around that room's anchor.
    Ref<Transform> frame;
    if (Saver* anchor = loadedData.IsComposition() ? Saver::Instance() : nullptr) {
        anchor->transform.SetPosition(Vector3::Up * Saver::height);
        frame = anchor->transform;
    }
    const bool isComposition = loadedData.IsComposition();
    const KelvarySaver& composition = loadedData.kelvarySaver;
    const auto& records = isComposition ? composition.objects : loadedData.savedObjects;
    const auto& ropes = isComposition ? composition.Ropes : loadedData.savedRopes;
    const auto& rails = isComposition ? composition.Rails : loadedData.savedRails;
    for (const AbstractSavedObject& record : records) {
        if (!self) break;
        co_await restorer.Restore(record, frame);
        if (++count % inOneFrame == 0) co_await NextFrame();
    }
    // Comes before Finish, as saved things may be welded to these vehicles.
    std::vector<Ref<InteractableGravyObject>> parked;
    if (self) parked = LooseThing::Park(loadedData.MovedCars, restorer);
    co_await restorer.Finish();
    LetOwnThingsOut(parked);
    if (!ropes.empty()) co_await Seconds(2);
    if (self) {
        SavedLines::Restore(ropes, rails, frame.Get(), restorer);
        Paint(std::move(loadedData.DrawingsSavedData.DrawingsData), restorer);
    }
    standstill.reset();
    co_await restorer.LetGo();
    co_await Seconds(2);
    if (!self) co_return;
    PlacePlayer(loadedData, restorer);
    if (auto* hut = FindComponent<HutSite>()) hut->Restore(loadedData.HutResources);
    if (restorer.LacksSome()) TellPlayer("Your game doesn't have some things of this map. Saving it again keeps them.");
}

void Spawner::PlacePlayer(const SaveData& loadedData, const ObjectRestorer& restorer) const {
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player) return;
    if (IGravityGun* gun = player->GravityGun()) gun->SwitchBuildingMode(false);
    const Quaternion turn = loadedData.characterRot;
    const float length = turn.x * turn.x + turn.y * turn.y + turn.z * turn.z + turn.w * turn.w;
    if (!loadedData.characterPos.IsFinite() || !(length > 0.5f)) return;
    auto [place, facing] = restorer.PlaceNow({loadedData.characterPos, turn.Normalized()});
    if (loadedData.IsComposition()) {  // the anchor of a composition faces the player
        float reach = 0;
        for (const AbstractSavedObject& record : loadedData.kelvarySaver.objects)
            if (record.position.IsFinite()) reach = std::max(reach, record.position.WithY(0).Length());
        place = Vector3(0, place.y, std::min(reach + 5, 16.0f));
        facing = Quaternion::Euler(0, 180, 0);
    }
    player->MoveTo(place);
    player->TurnTo(facing.EulerAngles().y);
}

static const PlayLayer spawner(20, "Spawner", [](Scene&) { GameObject::Create("Spawner").AddComponent<Spawner>(); });

}  // namespace game
