// On the map of the great building site a player can finish a hut for the bears: logs, sticks and rocks lie about, and
// the ghost of the hut shows what it still needs. Rooms don't have it, as each player would build a hut of his own.

#include "world/HutSite.h"

#include <array>
#include <numeric>

#include "core/GameStatus.h"
#include "core/Layers.h"
#include "engine/base/Scenes.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/ui/Widgets.h"
#include "online/building/addons/BuildableObject.h"
#include "online/building/addons/InteractablePanels.h"
#include "player/LocalPlayer.h"
#include "world/UseButton.h"

namespace game {

using BrevaltCOnline::BuildableObject;
using BrevaltCOnline::BuildingPart;

void HutSite::Start() {
    GetComponent<BuildingPart>()->ChangeState(BuildingPart::StateType::PLACED);
    needed = int(GetComponent<BuildableObject>()->m_RequiredResources.size());
}

std::vector<int> HutSite::Resources() const {
    std::vector<int> all(size_t(needed), 0);
    std::iota(all.begin(), all.end(), 0);
    if (const auto* begun = GetComponent<BuildableObject>())  // a finished hut needs nothing any more
        std::erase_if(all, [&](int place) { return !begun->m_RequiredResources[size_t(place)].IsAdded; });
    return all;
}

void HutSite::Restore(const std::vector<int>& resources) {
    for (const int place : resources)
        if (auto* begun = GetComponent<BuildableObject>(); begun && place >= 0) begun->Add(size_t(place));
}

}  // namespace game

namespace game::BrevaltCOnline {

namespace {

using ResourceType = CarriableObject::ResourceType;

struct Resource {
    ResourceType type;
    const char *word, *model;  // the parts of the hut that are made of it begin with the word
    float mass;
};
constexpr std::array<Resource, 3> resources{{{ResourceType::LOG, "Log", "site/hut-log", 12},
                                             {ResourceType::STICK, "Stick", "site/hut-stick", 2},
                                             {ResourceType::ROCK, "Rock", "site/hut-rock", 15}}};

GameObject& MakeResource(const Resource& kind) {
    GameObject& object = GameObject::CreateTemplate(kind.word);
    BuildModel(kind.model, object);
    object.SetLayerInTree(Layer::Interactable);
    object.AddComponent<Body>().SetMass(kind.mass);
    object.AddComponent<CarriableObject>().m_CarriableType = kind.type;
    return object;
}

// Carries resources in the player's arms, and offers what he can do with the thing in front of him. Fingers press
// buttons in place of the keys.
class Bearer : public Component {
public:
    Ref<ButtonUI> use, drop;

    void Start() override {
        use = MakeUseButton("ResourceUseButton", "grab", "");
        use->Initialize([] {
            const auto reach = InteractionController::Instance();
            if (reach && reach->Interactable()) reach->OnInteractedEvent(reach->Interactable());
        });
        drop = MakeUseButton("ResourceDropButton", "rise", "Drop", "J");
        drop->GetComponent<CanvasRect>()->SetAnchoredPosition({130, -84});
        drop->transform.Find("Icon")->SetLocalEulerAngles({0, 0, 180});
        drop->Initialize([] {
            if (const auto arms = CarriableController::Instance()) arms->Drop(arms->m_DropForce);
        });
    }
    // The player must be alive and on foot.
    void Update() override {
        const LocalPlayer* player = LocalPlayer::Instance();
        const Camera* eyes = player ? player->Eyes() : nullptr;
        const bool onFoot = eyes && eyes->gameObject.ActiveInHierarchy();
        if (onFoot) {
            transform.SetPose(eyes->transform.Position(), eyes->transform.Rotation());
        } else {
            LayDown();
            transform.SetPosition({0, -1000, 0});
        }
        IInteractable* target = onFoot ? GetComponent<InteractionController>()->Interactable() : nullptr;
        const auto& arms = *GetComponent<CarriableController>();
        const char* wanted = target ? UseOf(*target, arms) : nullptr;
        if (wanted) use->transform.Find("Label")->GetComponent<Text>()->SetText(wanted);
        wanted ? use->ShowButton() : use->HideButton();
        arms.CarriableCount() > 0 ? drop->ShowButton() : drop->HideButton();
    }

private:
    // Puts down everything that the player carries, a step behind the place where he got into a vehicle or fell: beside
    // him there may be the vehicle.
    void LayDown() {
        auto& arms = *GetComponent<CarriableController>();
        if (arms.CarriableCount() > 0) transform.SetPosition(transform.TransformPoint({-0.55f, 0, -1}));
        while (arms.CarriableCount() > 0) arms.Drop(0);
    }
    static const char* UseOf(IInteractable& target, const CarriableController& arms) {
        if (const auto* resource = dynamic_cast<CarriableObject*>(&target)) {
            const bool otherKind = arms.CarriableCount() > 0 && arms.CurrentType() != resource->m_CarriableType;
            return otherKind || arms.IsFull(*resource) ? nullptr : "Take";
        }
        const auto* hut = dynamic_cast<BuildableObject*>(&target);
        const ResourceType carried = arms.CurrentType();
        const bool needed = hut && hut->GetCurrentResourceCount(carried) < hut->GetResourceCount(carried);
        return needed ? "Build" : nullptr;
    }
};

void AddHut(Vector3 place, float yaw) {
    GameObject& hut = GameObject::Create("Hut");
    hut.GetTransform().SetPose(place, Quaternion::Euler(0, yaw, 0));
    BuildModel("site/bear-hut", hut);
    hut.SetLayerInTree(Layer::Interactable);
    hut.AddComponent<BuildingPart>().m_GeneralSettings.m_Name = "Hut";
    hut.AddComponent<BuildableObject>([&](BuildableObject& needs) {
        for (Transform* part : hut.GetTransform().Children())
            for (const Resource& kind : resources)
                if (part->gameObject.name.starts_with(kind.word))
                    needs.m_RequiredResources.push_back(
                        {kind.type, {Ref<Renderer>(part->GetComponent<Renderer>())}, false});
    });
    hut.AddComponent<HutSite>();
}

// The player can carry three logs, five sticks or one rock, at his right side.
void AddArms(const std::array<GameObject*, 3>& templates) {
    GameObject& object = GameObject::Create("Bearer");
    object.AddComponent<InteractionController>([](InteractionController& reach) {
        reach.m_InteractionLayer = Layer::Mask(Layer::Interactable);
        reach.m_InteractionRange = 2.6f;  // metres from the player's eyes to his feet and a step farther
    });
    object.AddComponent<CarriableController>([&](CarriableController& arms) {
        arms.m_DropKey = Key::J;  // G throws grenades
        arms.m_DropForce = 2;
        constexpr int most[] = {3, 5, 1};
        for (size_t kind = 0; kind < resources.size(); ++kind) {
            CarriableController::CarriableSettings settings{resources[kind].type, {}};
            for (int i = 0; i < most[kind]; ++i)
                settings.CarriableTypes.push_back({object.GetTransform(),
                                                   templates[kind]->GetComponent<CarriableObject>(),
                                                   {0.55f + 0.05f * float(i % 2), -0.62f + 0.11f * float(i), 1},
                                                   {0, -12 + 5 * float(i), 0}});
            arms.m_Carriables.push_back(std::move(settings));
        }
    });
    object.AddComponent<Bearer>();
}

// --- Panels that tell the player what to do ---

template <class T> T& AddPanel(GameObject& canvas, const char* name, float height) {
    using namespace Widgets;
    auto& panel = Panel(canvas, name);
    panel.GetRect().Pin({0.5f, 0.5f}, {}, {150, height});
    panel.GetRect().SetPivot({0, 0.5f});
    panel.isTarget = false;
    auto& group = panel.gameObject.AddComponent<CanvasGroup>();
    group.alpha = 0;
    group.blocksPointers = false;
    return panel.gameObject.AddComponent<T>([&](T& made) {
        made.m_CanvasGroup = group;
        made.m_RectTransform = panel.GetRect();
        made.m_CustomItemOffset = {12, 0, 0};
    });
}

void AddPanels() {
    using namespace Widgets;
    GameObject& canvas = CreateCanvas("Resources", 9).gameObject;
    auto& name = AddPanel<CarriableObjectUI>(canvas, "Resource", 44);
    name.m_Text = Label(name.gameObject, "Name", "", 22);
    name.m_Text->GetRect().Stretch();
    auto& needs = AddPanel<BuildableObjectUI>(canvas, "Needs", 116);
    for (size_t i = 0; i < resources.size(); ++i) {
        auto& row = Place(needs.gameObject, resources[i].word);
        row.Pin({0.5f, 1}, {0, -8 - 34 * float(i)}, {126, 32});
        Label(row.gameObject, "Name", std::string(resources[i].word) + "s", 20, {0, 0.5f}).GetRect().Stretch();
        auto& amount = Label(row.gameObject, "Amount", "", 20, {1, 0.5f});
        amount.GetRect().Stretch();
        needs.m_RequiredResourceSlots.push_back({resources[i].type, row.gameObject, amount});
    }
}

const SceneBuilder site("BearsConstruct", 620, "Hut Site", [](Scene&) {
    if (GameStatus::IsOnline()) return;
    const std::array<GameObject*, 3> templates{&MakeResource(resources[0]), &MakeResource(resources[1]),
                                               &MakeResource(resources[2])};
    AddArms(templates);
    constexpr Vector3 middle(19, 0, -66);
    AddHut(middle, 200);
    AddPanels();
    struct Heap {
        size_t kind;
        Vector3 place;
        int count;
    };
    for (const Heap& heap : {Heap{0, {-7, 0, 4}, 5}, {1, {6, 0, 7}, 4}, {2, {-4, 0, -6}, 3}})
        for (int i = 0; i < heap.count; ++i) {
            const Vector3 place = middle + heap.place + Vector3(0.7f * float(i % 3), 0.3f + 0.4f * float(i / 3), 0);
            Instantiate(*templates[heap.kind], place, Quaternion::Euler(0, 17 * float(i), 0));
        }
});

}  // namespace

}  // namespace game::BrevaltCOnline
