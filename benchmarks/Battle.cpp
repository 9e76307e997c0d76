#include "Compare.h"
#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "catalogue/Catalogue.h"
#include "catalogue/GameObjectManager.h"
#include "core/Layers.h"
#include "engine/base/Scenes.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavMesh.h"
#include "world/MapBarrier.h"

using namespace game;

namespace {

// Two sides that fight on open grass, without a window. Fallen fighters are replaced.
class Battlefield : public World {
public:
    Scope scope{*this};

    Battlefield() {
        Log::PrintFrom(LogKind::Exception);
        SetRepeatable(true);
        Files::SetRoot(std::filesystem::temp_directory_path() / "kelvary-benchmark");
        SetUpCollisionLayers();
        GetScenes().LoadNow("Flatgrass");
        // The map's handcart would bar the way to more fighters in one build than in another.
        for (MapBarrier* thing : FindAll<MapBarrier>()) Destroy(thing->gameObject);
        GameObject::Create("ActorsController").AddComponent<ActorsController>().enemiesTypes = EnemiesTypes::Standard();
        GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
        while (!Navigation().IsBuilt()) Step(1.0 / 60);
    }

    void Fill(int count) {
        fighters.resize(count);
        for (int i = 0; i < count; ++i) {
            if (fighters[i] && !fighters[i]->dead) continue;
            if (fighters[i]) Destroy(fighters[i]->gameObject);
            const bool ally = i % 2;
            const Pose pose{{float(i / 2 % 20) * 2 - 19, 0, (ally ? 1.0f : -1.0f) * (4 + float(i / 40) * 2)},
                            Quaternion::Euler(0, ally ? 180.0f : 0.0f, 0)};
            GameObject& made =
                Instantiate(*Original(ally ? allies[i / 2 % 6] : enemies[i / 2 % 6]), nullptr, &pose,
                            [](GameObject& copy) { copy.GetComponent<CombatActorBase>()->MarkForActivationOnStart(); });
            fighters[i] = made.GetComponent<CombatActorBase>();
        }
    }

    // Median microseconds of a frame, over half a minute.
    double Fight(int count) {
        std::vector<double> frames;
        for (int i = 0; i < 1800; ++i) {
            if (i % 60 == 0) Fill(count);
            frames.push_back(1e6 * MeasureWork([&] { Step(1.0 / 60); }));
        }
        std::nth_element(frames.begin(), frames.begin() + 900, frames.end());
        return frames[900];
    }

private:
    static const GameObject* Original(GameObjectType type) {
        for (const CatalogueChapter& chapter : LoadCatalogue())
            for (const auto& [each, row] : chapter.rows)
                if (each == type) return Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
        return nullptr;
    }

    using Type = GameObjectType;
    static constexpr Type allies[] = {Type::CameraMan,    Type::SpeakerMan,      Type::TvMan,
                                      Type::DedevuzGreen, Type::PowerRangerBlue, Type::ClockMan};
    static constexpr Type enemies[] = {Type::ToiletSoldier,      Type::ToiletScientist, Type::Sonic,
                                       Type::ToiletFlameThrower, Type::HuggyWaggy,      Type::Marla};
    std::vector<Ref<CombatActorBase>> fighters;
};

}  // namespace

// The median frame of a battle of 200 fighters, against the 16.7 ms that a frame may take, and against a battle of 100.
void BenchmarkBattle() {
    Battlefield world;
    const double frame = world.Fight(200);
    std::printf("battle_200 %.2f %.2f %.2f\n", frame, 16667.0, frame / 16667);
    Battlefield smaller;
    const double half = smaller.Fight(100);
    std::printf("battle_200_to_100 %.2f %.2f %.2f\n", frame, half, frame / half);
}
