// Templates for the jobs of couriers and bus drivers, which a room can share, and for their customers and passengers.
// assets/Configs/QuestsConfig.json says which other jobs use one of these templates.

#include "actors/ActorAnimators.h"
#include "engine/anim/Animator.h"
#include "engine/data/Resources.h"
#include "engine/render/Humanoid.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "modes/roleplay/quests/BusDriverQuest.h"
#include "modes/roleplay/quests/CourierQuest.h"

namespace game {

namespace {

// What distinguishes the two variants of a person. Both colours have to be names in the palette,
// because MakePerson uses the result of the search without checking it.
struct Look {
    std::vector<std::string> wears;
    std::string top, trousers;
    float height;
};

// Makes a person without colliders, since the player has to come close.
GameObject& MakePerson(const char* name, const Look& first, const Look& second) {
    GameObject& person = GameObject::CreateTemplate(name);
    // The mark has to be added before the bodies: the quests find it as child 0 and the variants
    // as children 1 and 2.
    GameObject& mark = person.AddChild("Mark");
    BuildEffect("target-place", mark);
    // CourierQuest lights the mark when the deliveries begin. BusDriverQuest leaves it off for its
    // passengers.
    mark.SetActive(false);
    // Both bodies have the same name, so their order alone tells them apart.
    for (const Look& look : {first, second}) {
        GameObject& body = person.AddChild("Look");
        HumanoidLooks looks;
        looks.wears = look.wears;
        looks.colors = {{"top", *PaletteColor(look.top)}, {"trousers", *PaletteColor(look.trousers)}};
        looks.height = look.height;
        BuildHumanoid(looks, body);
        body.AddComponent<Animator>().SetController(PersonAnimator());
        // Neither variant is visible in the template. The quest shows one after it has made a
        // copy, and without that step the person couldn't be seen.
        body.SetActive(false);
    }
    return person;
}

// Returns the quest and not its object, so that the caller can still set the prefab that it needs.
template <class Quest> Quest& MakeQuest(const char* name) {
    GameObject& object = GameObject::CreateTemplate(name);
    object.AddComponent<NetworkView>().streaming = false;
    return object.AddComponent<Quest>();
}

const ResourceMaker<GameObject> customer("Prefabs/RolePlay/Customer", [] {
    return &MakePerson("Customer", {{"hair-long", "dress"}, "pink", "pink", 1.75f},
                       {{"hair-short", "jumper"}, "green", "navy", 1.88f});
});
const ResourceMaker<GameObject> passenger("Prefabs/RolePlay/Passenger", [] {
    return &MakePerson("Passenger", {{"hair-bun", "backpack"}, "orange", "blue-", 1.72f},
                       {{"beanie", "scarf"}, "teal", "grey-", 1.85f});
});

const ResourceMaker<GameObject> courier("Network/QuestPrefabs/CourierQuest", [] {
    auto& quest = MakeQuest<CourierQuest>("CourierQuest");
    // The quest instantiates this prefab without checking it, so the path has to match the name
    // under which the customer is registered above.
    quest.customerPrefab = Ref<GameObject>(Resources().Load<GameObject>("Prefabs/RolePlay/Customer"));
    return &quest.gameObject;
});
const ResourceMaker<GameObject> busDriver("Network/QuestPrefabs/BusDriverQuest", [] {
    auto& quest = MakeQuest<BusDriverQuest>("BusDriverQuest");
    quest._passengerPrefab = Ref<GameObject>(Resources().Load<GameObject>("Prefabs/RolePlay/Passenger"));
    return &quest.gameObject;
});

// Serves the quests that have no template of their own. If a quest with the id "Pizza" had
// "CourierQuest" as its "like", loading "Network/QuestPrefabs/Pizza" would give the courier's
// template.
const ResourceMaker<GameObject> others(
    "Network/QuestPrefabs/",
    [](const std::string& id) -> GameObject* {
        // An id that the configuration doesn't know, or one without "like", gives null.
        const auto* quest = QuestsConfig::Instance().GetQuestById(id);
        return quest && !quest->like.empty() ? Resources().Load<GameObject>("Network/QuestPrefabs/" + quest->like)
                                             : nullptr;
    },
    [] {
        // Lists the ids for which the function above finds a template, so both have to use the
        // same condition on "like".
        std::vector<std::string> names;
        for (const auto& quest : QuestsConfig::Instance().quests)
            if (!quest.like.empty()) names.push_back(quest.questID);
        return names;
    });

}  // namespace

}  // namespace game
