#include "modes/roleplay/Disguise.h"

#include <algorithm>
#include <utility>

#include "catalogue/Catalogue.h"
#include "content/EditorKit.h"
#include "core/TellPlayer.h"
#include "engine/render/Renderer.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_NamePlateDrawer.h"

namespace game {

// Returns the catalogue row of a thing that a killer can look like, or null. He can look like everything in the tab for
// buildings except parts of houses.
static const CatalogueRow* FindCostume(GameObjectType thing) {
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (const auto& [type, row] : chapter.rows)
            if (type == thing && chapter.chapter == ChapterType::Buildings && row.archetype != "building part")
                return &row;
    return nullptr;
}

bool Disguise::Choose(GameObjectType thing) {
    const RolesConfig::Role* role = NetPlayer::OwnRole();
    const CatalogueRow* row = role && role->type == RolesConfig::Killer ? FindCostume(thing) : nullptr;
    auto* own = row ? NetPlayer::Instance()->GetComponent<Disguise>() : nullptr;
    if (!own) return false;
    const bool isNew = own->worn != thing;
    own->View().Call(&Disguise::Wear, Target::All.LatestOnly(), isNew ? thing : GameObjectType::None);
    TellPlayer(isNew ? "Others now see you as: " + (row->title.empty() ? row->type : row->title)
                     : "Others see you as yourself again");
    return true;
}

void Disguise::TakeOff() {
    if (worn != GameObjectType::None && isMine())
        View().Call(&Disguise::Wear, Target::All.LatestOnly(), GameObjectType::None);
}

MethodTable Disguise::Methods() { return Component::Methods().With({{"Wear", &Disguise::Wear, Caller::Creator}}); }

void Disguise::Wake() {
    const auto* player = GetComponent<NetPlayer>();
    if (player->Health) player->Health->MyOnDied.Add(*this, &Disguise::ShowBody);
}

void Disguise::Wear(GameObjectType thing) {
    ShowBody();
    worn = thing;
    if (isMine() || !FindCostume(thing)) return;
    costume = gameObject.AddChild("Costume");
    costume->SetActive(false);  // the copy must not wake before only its looks are left
    const GameObject* looks = EditorKit::CopyLooks(thing, *costume);
    costume->SetActive(true);
    float lowest = INFINITY;
    for (const Renderer* part : costume->GetComponentsInChildren<Renderer>(true))  // inactive while he sits in a car
        lowest = std::min(lowest, part->GetBounds().Min().y);
    if (looks) costume->GetTransform().SetLocalPosition({0, transform.Position().y - lowest, 0});
    if (auto* plate = GetComponent<TarnwickOnline::bl_NamePlateDrawer>()) plate->SetEnabled(false);
}

void Disguise::ShowBody() {
    if (!costume) return;
    Destroy(*costume);
    costume = {};
    for (const Ref<Renderer>& part : std::exchange(hidden, {}))
        if (part) part->SetEnabled(true);
    if (auto* plate = GetComponent<TarnwickOnline::bl_NamePlateDrawer>()) plate->SetEnabled(true);
}

// Hides the body. It is looked for in each frame, as the player may take another weapon.
void Disguise::LateUpdate() {
    const auto* player = costume ? GetComponent<NetPlayer>() : nullptr;
    if (!player || !player->view) return;
    for (Renderer* part : player->view->GetComponentsInChildren<Renderer>()) {
        if (!part->Enabled()) continue;
        part->SetEnabled(false);
        hidden.emplace_back(part);
    }
}

}  // namespace game
