// Two players of a room place all things of the catalogue and change them in several ways. Then a third player comes.
// Counts the things that the third player sees at another place or with other looks than the first two, or not at all:
//     measure_latecomers [TYPE...]
// There should be none.
#include <cmath>
#include <set>
#include <span>

#include "Measure.h"
#include "core/CustomGameplayTools.h"
#include "core/Hit.h"
#include "engine/base/Log.h"
#include "engine/render/Light.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Text.h"
#include "game/online/BuildersRoom.h"

using namespace game;

namespace {

struct Change {
    std::string name;
    std::function<void(InteractableGravyObject& thing)> apply;  // runs on its owner's device
};
const Change changes[] = {
    {"placed", [](InteractableGravyObject&) {}},
    {"enlarged",
     [](InteractableGravyObject& thing) {
         for (int times = 0; times < 3; ++times)
             CustomGameplayTools::InvokeActionForAllGameTypes(&InteractableGravyObject::ChangeScale, &thing, {true});
     }},
    {"destroyed",
     [](InteractableGravyObject& thing) {
         if (auto* victim = thing.GetComponentInChildren<Hittable>())
             victim->TakeHit({.amount = 5000, .countedBy = Hit::Device::Victim});
     }},
    {"frozen in the air",
     [](InteractableGravyObject& thing) {
         thing.transform.SetPosition(thing.transform.Position() + Vector3(3, 4, 0));
         thing.fixKinematic = true;
         thing.SetRbKinematic(true);
     }},
};

void Prepare() {
    World::Current().SetRepeatable(true);
    GameObject& ground = GameObject::Create("Wide ground");
    ground.GetTransform().SetPosition({0, -0.5f, 0});
    ground.AddComponent<BoxCollider>().SetSize({600, 1, 600});
}

// Adds a line for each visible object from this one down: its name, size, colours, light and text. Effects are left
// out, as they depend on the moment.
void Describe(const GameObject& object, std::multiset<std::string>& looks) {
    if (!object.ActiveInHierarchy()) return;
    std::string line;
    for (const Component* part : object.Components()) {
        const auto* renderer = dynamic_cast<const Renderer*>(part);
        if (renderer && renderer->Enabled() && !dynamic_cast<const ParticleSystem*>(part))
            for (const auto& material : renderer->materials)
                if (material)
                    for (const float share : {material->color.r, material->color.g, material->color.b})
                        line += " " + std::to_string(std::lround(share * 100));
        if (const auto* light = dynamic_cast<const Light*>(part); light && light->Enabled()) line += " light";
        if (const auto* text = dynamic_cast<const Text*>(part)) line += " " + text->GetText();
    }
    const long size = std::lround(object.GetTransform().LossyScale().x * 10);
    if (!line.empty()) looks.insert(object.name + " of size " + std::to_string(size) + line);
    for (int i = 0; i < object.GetTransform().ChildCount(); ++i)
        Describe(object.GetTransform().Child(i).gameObject, looks);
}

// Plays this in one room, which must not hold too many things to run quickly.
void Compare(const std::span<const GameObjectType> types, const Change& change, FaultTable& table) {
    BuildersRoom room(2);
    for (int player : {0, 1}) {
        auto as = room.As(player);
        Prepare();
    }
    std::vector<int> views;
    for (size_t i = 0; i < types.size(); ++i) {
        auto as = room.As(int(i % 2));
        const Vector3 place(float(i % 6) * 24 - 60, 0.1f, float(i / 6) * 24 + 20);
        const auto* shell =
            GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(types[i], place, {}, false, false, "");
        views.push_back(shell ? ViewOf(shell->gameObject)->Id() : 0);
    }
    room.RunSeconds(3);
    for (size_t i = 0; i < types.size(); ++i) {
        auto as = room.As(int(i % 2));
        if (auto* thing = room.Thing(int(i % 2), views[i])) change.apply(*thing);
    }
    room.RunSeconds(4);
    const int late = room.ComeLate(Prepare);
    room.RunSeconds(3);
    for (size_t i = 0; i < types.size(); ++i) {
        const int guest = int(1 - i % 2);  // the one of the first two players who does not own the thing
        const auto *seen = room.Thing(guest, views[i]), *seenLate = room.Thing(late, views[i]);
        std::multiset<std::string> looks, looksLate;
        if (seen) Describe(seen->gameObject, looks);
        if (seenLate) Describe(seenLate->gameObject, looksLate);
        const bool both = seen && seenLate;
        const float away = both ? Vector3::Distance(room.PlaceOf(guest, views[i]), room.PlaceOf(late, views[i])) : 0;
        table.Count(types[i], {bool(seen) != bool(seenLate), away > 0.6f, both && looks != looksLate});
    }
}

}  // namespace

int main(int count, char** arguments) {
    Log::PrintFrom(LogKind::Exception);
    const auto types = FindTypes({arguments + 1, arguments + count},
                                 [](const CatalogueRow& row, const GameObject&) { return row.archetype != "morph"; });
    FaultTable table({"missing or left over", "elsewhere", "other looks"});
    for (const Change& change : changes) {
        for (size_t i = 0; i < types.size(); i += 24)
            Compare(std::span(types).subspan(i, std::min<size_t>(24, types.size() - i)), change, table);
        table.EndLine(change.name);
    }
    table.PrintSum();
}
