// Templates for the jobs of firefighters, killers and policemen, which a room can share.

#include "engine/data/Resources.h"
#include "modes/roleplay/police/FirefightingQuest.h"
#include "modes/roleplay/police/KillerQuest.h"
#include "modes/roleplay/police/PolicemanQuest.h"
#include "modes/roleplay/police/QuestFireField.h"

namespace game {

namespace {

template <class Quest> Quest& MakeQuestTemplate(const char* name) {
    GameObject& object = GameObject::CreateTemplate(name);
    // QuestBase sends its calls through this view and asks it who created the quest, so a quest
    // needs one on the same object.
    object.AddComponent<NetworkView>().streaming = false;
    return object.AddComponent<Quest>();
}

const ResourceMaker<GameObject> fire("Prefabs/World/QuestFireField", [] {
    auto& fire = FireField::MakeTemplate<QuestFireField>("QuestFireField");
    // The quest counts on the fire lasting until somebody puts it out, however long the
    // firefighters take.
    fire.endless = true;
    return &fire.gameObject;
});

const ResourceMaker<GameObject> firefighting("Network/QuestPrefabs/FirefightingQuest", [] {
    auto& quest = MakeQuestTemplate<FirefightingQuest>("FirefightingQuest");
    // This path has to be the same as the one under which the fire is registered above.
    quest.fireFieldPrefab = Ref<GameObject>(Resources().Load<GameObject>("Prefabs/World/QuestFireField"));
    return &quest.gameObject;
});
// The last part of such a path is what an entry in QuestsConfig names in "like" to share the
// template.
const ResourceMaker<GameObject> killer("Network/QuestPrefabs/KillerQuest",
                                       [] { return &MakeQuestTemplate<KillerQuest>("KillerQuest").gameObject; });
const ResourceMaker<GameObject> policeCall("Network/QuestPrefabs/PolicemanQuest", [] {
    return &MakeQuestTemplate<PolicemanQuest>("PolicemanQuest").gameObject;
});

}  // namespace

}  // namespace game
