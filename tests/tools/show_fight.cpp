// Lets characters of the catalogue fight on open grass, takes pictures and prints how long a frame takes:
//     show_fight [OPTION]... TYPE[=SIDE][*COUNT]...
// Each type stands in a row of its own, and all are active from the start. SIDE is a TypeOfActor, if it is not the
// type's usual one. Options:
//     --picture 3 file.png     after these seconds; --eye x,y,z and --at x,y,z say where from
//     --count 2, --props 0     of each type, and of fridges and barrels between them
//     --still                  nobody is active
//     --behaviour Dancer       how all of them behave
//     --call 3 FreezeIce       then all run this method of the actors' table, or Burn, Ignite, Wet, Thaw, Grow, Shrink,
//                              Infect or Fall
//     --parts 0:1,4:2          characters of parts are made of these: kind of part and variant
//     --each 2                 and everybody in a row has another variant of this kind
//     --also PATH              a copy of this resource, such as Prefabs/Characters/AiGunman, at `--at`
//     --player                 the player is there, and the pictures show his view
//     --moves folder           instead draws a sheet for each power, special attack and kind, or for each TYPE: an
//                              actor that uses it, from the side and from ten metres behind
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string>
#include <vector>

#include "SavePicture.h"
#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/Moves.h"
#include "actors/attacks/SpecialAttack.h"
#include "actors/kinds/CompositeCharacter.h"
#include "actors/kinds/FlyingEnemy.h"
#include "actors/powers/SuperPowerBase.h"
#include "catalogue/Catalogue.h"
#include "catalogue/GameObjectManager.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavMesh.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Window.h"
#include "player/Character.h"
#include "weapons/Alchemy.h"

namespace game {
namespace {

struct Wish {
    std::string also;
    int count = 2, props = 0;
    bool still = false, player = false;
    Vector3 eye{0, 3, -11}, at{0, 1, 0};
    std::vector<std::pair<double, std::string>> pictures, calls;
    std::string behaviour, moves;
    std::vector<SavedCharacter::Configuration> parts;
    int each = -1;  // a kind of parts of which each actor in a row gets another variant; -1 for none
    std::vector<std::string> types;
};

Vector3 ReadPoint(const char* text) {
    Vector3 point;
    std::sscanf(text, "%f,%f,%f", &point.x, &point.y, &point.z);
    return point;
}

GameObject* Spawn(const std::string& wanted, Vector3 position, float yaw) {
    const std::string name = wanted.substr(0, wanted.find('='));
    const std::string side = name.size() < wanted.size() ? wanted.substr(name.size() + 1) : "";
    const auto type = EnumFromName<GameObjectType>(name);
    const Pose pose{position, Quaternion::Euler(0, yaw, 0)};
    const auto takeSide = [&](GameObject& made) {
        for (int each = 0; each <= int(TypeOfActor::Monsters); ++each)
            if (auto* actor = made.GetComponent<CombatActorBase>(); actor && NameOf(TypeOfActor(each)) == side)
                actor->typeOfActor = TypeOfActor(each);
    };
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (auto& [each, row] : chapter.rows)
            if (each == type)
                if (GameObject* original = Resources().Load<GameObject>(TemplatePath(chapter.chapter, each)))
                    return &Instantiate(*original, nullptr, &pose, takeSide);
    std::fprintf(stderr, "the catalogue has no %s\n", name.c_str());
    return nullptr;
}

double Now() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Places each type in a row of its own. The first row faces the others.
std::vector<Ref<CombatActorBase>> SpawnRows(const Wish& wish) {
    std::vector<Ref<CombatActorBase>> actors;
    for (size_t row = 0; row < wish.types.size(); ++row) {
        const std::string& type = wish.types[row];
        const size_t star = type.find('*');
        const int columns = star == std::string::npos ? wish.count : std::atoi(type.c_str() + star + 1);
        for (int i = 0; i < columns; ++i) {
            const Vector3 place{(float(i) - float(columns - 1) / 2) * 2.2f, 0, (float(row) - 0.5f) * 6};
            GameObject* made = Spawn(type.substr(0, star), place, row ? 180 : 0);
            auto* actor = made ? made->GetComponent<CombatActorBase>() : nullptr;
            if (!actor) continue;
            if (!wish.still) actor->MarkForActivationOnStart();
            for (int each = 0; each <= int(ActorBehaviorType::Loner); ++each)
                if (NameOf(ActorBehaviorType(each)) == wish.behaviour)
                    actor->SelectedBehaviorType = ActorBehaviorType(each);
            if (!wish.parts.empty() || wish.each >= 0) {
                SavedCharacter saved;
                saved.modType = actor->gameObjectType;
                saved.typeOfActor = int(actor->typeOfActor);
                saved.configurations = wish.parts;
                if (wish.each >= 0) saved.configurations.push_back({wish.each, i});
                CompositeCharacter::Build(*actor, saved);
            }
            actors.emplace_back(actor);
        }
    }
    return actors;
}

void CallAll(const std::vector<Ref<CombatActorBase>>& actors, const std::string& method) {
    for (const auto& actor : actors) {
        if (!actor) continue;
        if (method == "Burn")
            actor->fire.SetOnFire(6, 5);
        else if (method == "Ignite")
            actor->fire.Burn();
        else if (method == "Wet")
            actor->Transformation(Alchemy::Water);
        else if (method == "Thaw")
            actor->UnFreeze();
        else if (method == "Grow")
            for (int i = 0; i < 11; ++i) actor->ChangeScale(true);
        else if (method == "Shrink")
            for (int i = 0; i < 11; ++i) actor->ChangeScale(false);
        else if (method == "Fall")
            actor->Die();
        else if (method == "Infect")
            actor->Virus();
        else
            actor->CallWith(method, {});
    }
}

// --- Powers and special attacks ---

// For every class of power and special attack one type that has it, in the order of the tables; then one of each kind.
std::vector<std::string> CarriersOfAll() {
    std::vector<std::string> kinds, carriers;
    const auto addCarrier = [&](const std::string& kind, const auto& has) {
        if (kind.empty() || std::ranges::count(kinds, kind)) return;
        kinds.push_back(kind);
        for (const CatalogueChapter& chapter : LoadCatalogue())
            for (const auto& [type, row] : chapter.rows)
                if (has(row)) return carriers.push_back(row.type);
        std::printf("nobody carries %s\n", kind.c_str());
    };
    for (const MoveRow& move : LoadMoves())
        addCarrier(move.kind, [&](const CatalogueRow& row) { return std::ranges::count(row.moves, move.move) > 0; });
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (const auto& [type, each] : chapter.rows)
            addCarrier(each.kind, [&](const CatalogueRow& row) { return row.kind == each.kind; });
    return carriers;
}

bool MakesMove(const CombatActorBase& actor) {
    if (const auto* flyer = actor.GetComponent<FlyingEnemy>()) return flyer->currrentState == FlyingStates::Firing;
    for (const auto& power : actor.superPowers)
        if (power && power->active) return true;
    return std::ranges::any_of(actor.SpecialAttacks, [](const auto& attack) { return attack && attack->IsPlaying; });
}

// Shows the carrier against three enemies: from the side, and from behind, as an approaching player sees it.
void ShowMove(const std::string& type, Window& window, Camera& camera, const std::string& folder) {
    std::vector<Ref<GameObject>> made{Spawn(type + "=Enemies", {0, 0, -5}, 0)};
    for (int i = -1; i <= 1; ++i)
        made.emplace_back(Spawn("CameraMan", {float(i) * 1.4f, 0, 5 + float(i * i) * 0.5f}, 180));
    auto* actor = made[0] ? made[0]->GetComponent<CombatActorBase>() : nullptr;
    if (!actor) return;
    for (const auto& each : made) each->GetComponent<CombatActorBase>()->MarkForActivationOnStart();
    World& world = World::Current();
    const double start = Time().Now();
    const bool hasMoves = !actor->superPowers.empty() || !actor->SpecialAttacks.empty();
    const auto begins = [&] {
        if (hasMoves || actor->GetComponent<FlyingEnemy>()) return MakesMove(*actor);
        return std::ranges::any_of(made, [](const auto& each) {
            const auto* foe = each ? each->template GetComponent<CombatActorBase>() : nullptr;
            return !foe || foe->health->currentHp < foe->health->maxHP;
        });
    };
    while (made[0] && !begins() && Time().Now() - start < 16) world.Step(1.0 / 60);
    std::printf("%-28s begins after %.1f s\n", type.c_str(), Time().Now() - start);
    const float height = std::max(actor->currentHeight, 1.9f);
    const Vector3 middle = made[0] ? made[0]->GetTransform().Position() + Vector3(0, height * 0.5f, 1) : Vector3::Up;
    const Vector3 beside = middle + Vector3(-1.5f * height - 2, height * 0.35f, height * 0.2f + 1.2f);
    const Vector3 behind = (middle + Vector3(-3.5f - height * 0.5f, 0, -7 - height * 0.5f)).WithY(1.7f);
    const std::vector<std::pair<double, Vector3>> pictures = {{0.3, beside}, {0.62, beside}, {0.62, behind},
                                                              {1.0, beside}, {1.3, behind},  {1.9, beside}};
    Texture sheet(window.Width() * 3, window.Height() * 2);
    double shown = 0;
    for (size_t i = 0; i < pictures.size(); ++i) {
        for (; shown < pictures[i].first; shown += 1.0 / 60) world.Step(1.0 / 60);
        camera.transform.SetPosition(pictures[i].second);
        camera.transform.LookAt(middle + Vector3(0, 0, 0.4f));
        Graphics().Attach(&window);
        world.Step(0);
        PutOnSheet(sheet, *Graphics().Capture(), int(i), 3);
        Graphics().Attach(nullptr);
    }
    SavePicture(sheet, folder + "/" + type + ".png");
    for (const auto& each : made)
        if (each) Destroy(*each);
    if (auto* list = ActorsController::Instance()) list->CombatActors.clear();
    for (int i = 0; i < 240; ++i) world.Step(1.0 / 60);  // waits until the smoke has gone
}

void Run(Wish wish) {
    const int width = wish.moves.empty() ? 1280 : 640;
    Window window({.title = "Fight", .width = width, .height = width * 9 / 16, .offscreen = true});
    World world;
    const World::Scope scope(world);
    world.SetRepeatable(true);
    Files::SetRoot(std::filesystem::temp_directory_path() / "show_fight");
    SetUpCollisionLayers();
    GetScenes().LoadNow("Flatgrass");
    if (wish.player)
        GetScenes().LoadNow("MainGameplay", SceneMode::Added);
    else
        GameObject::Create("ActorsController").AddComponent<ActorsController>().enemiesTypes = EnemiesTypes::Standard();
    if (!GameObjectManager::Instance()) GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
    while (!Navigation().IsBuilt() && Time().Now() < 5) world.Step(1.0 / 60);

    if (!wish.moves.empty()) {
        auto& camera = GameObject::Create("Camera").AddComponent<Camera>();
        for (const std::string& type : wish.types.empty() && wish.also.empty() ? CarriersOfAll() : wish.types)
            ShowMove(type, window, camera, wish.moves);
        return;
    }
    for (int i = 0; i < wish.props; ++i)
        Spawn(i % 2 ? "Barrel" : "Fridge", {float(i % 10) * 2 - 9, 0.5f, float(i / 10) * 2 - 9}, float(i) * 40);
    const std::vector<Ref<CombatActorBase>> actors = SpawnRows(wish);

    Ref<GameObject> also;  // the camera follows this object
    if (const auto* original = wish.also.empty() ? nullptr : Resources().Load<GameObject>(wish.also))
        also = Instantiate(*original, wish.at, {});

    std::vector<double> frames;
    const double start = Time().Now();
    auto picture = wish.pictures.begin();
    if (const auto player = Ombrevo::Kestrune::Character::Instance()) {
        player->SetPosition(wish.eye);
        player->transform.LookAt(wish.at.WithY(player->transform.Position().y));
        if (also)
            for (Camera* eyes : player->GetComponentsInChildren<Camera>(true)) eyes->SetEnabled(false);
    }
    Ref<Camera> camera;
    if (!Ombrevo::Kestrune::Character::Instance() || also) {
        camera = GameObject::Create("Camera").AddComponent<Camera>();
        camera->transform.SetPose(wish.eye, Quaternion::LookRotation(wish.at - wish.eye));
    }
    const double end = wish.pictures.empty() ? 10 : wish.pictures.back().first;
    while (picture != wish.pictures.end() || Time().Now() - start < end) {
        const double before = Now();
        world.Step(1.0 / 60);
        frames.push_back(Now() - before);
        std::erase_if(wish.calls, [&](const auto& call) {
            const bool due = Time().Now() - start >= call.first;
            if (due) CallAll(actors, call.second);
            return due;
        });
        if (also) {
            const Vector3 seen = also->GetTransform().Position() + Vector3::Up;
            camera->transform.SetPosition(seen + Vector3(3, 2, -5));
            camera->transform.LookAt(seen);
        }
        if (picture == wish.pictures.end() || Time().Now() - start < picture->first) continue;
        Graphics().Attach(&window);
        world.Step(0);
        SavePicture(*Graphics().Capture(), picture->second);
        Graphics().Attach(nullptr);
        ++picture;
    }
    std::sort(frames.begin(), frames.end());
    const auto alive = std::count_if(actors.begin(), actors.end(), [](auto& actor) { return actor && !actor->dead; });
    std::printf("%zu actors, %d alive in the end; a frame took %.2f ms, one in a hundred %.2f ms\n", actors.size(),
                int(alive), frames[frames.size() / 2], frames[frames.size() * 99 / 100]);
}

}  // namespace
}  // namespace game

int main(int count, char** arguments) {
    game::Wish wish;
    for (int i = 1; i < count; ++i) {
        const std::string word = arguments[i];
        const char* next = i + 1 < count ? arguments[i + 1] : "";
        if (word == "--still" || word == "--player") {
            (word == "--still" ? wish.still : wish.player) = true;
            continue;
        }
        if (!word.starts_with("--")) {
            wish.types.push_back(word);
            continue;
        }
        ++i;
        if (word == "--count") wish.count = std::atoi(next);
        if (word == "--each") wish.each = std::atoi(next);
        if (word == "--props") wish.props = std::atoi(next);
        if (word == "--eye") wish.eye = game::ReadPoint(next);
        if (word == "--at") wish.at = game::ReadPoint(next);
        if (word == "--behaviour") wish.behaviour = next;
        if (word == "--also") wish.also = next;
        if (word == "--moves") wish.moves = next;
        if (word == "--parts")
            for (const char* pair = next; pair && *pair; pair = std::strchr(pair, ','), pair += pair ? 1 : 0) {
                auto& part = wish.parts.emplace_back();
                std::sscanf(pair, "%d:%d", &part.categoryType, &part.selectedVariant);
            }
        if (word == "--call" && i + 1 < count) wish.calls.emplace_back(std::atof(next), arguments[++i]);
        if (word == "--picture" && i + 1 < count) wish.pictures.emplace_back(std::atof(next), arguments[++i]);
    }
    if (wish.types.empty() && wish.moves.empty() && wish.also.empty()) {
        std::fputs("show_fight [OPTION]... TYPE...\n", stderr);
        return 2;
    }
    game::Run(wish);
}
