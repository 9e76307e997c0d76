#include "modes/roleplay/police/PrisonManager.h"

#include <algorithm>
#include <cmath>

#include "core/Format.h"
#include "core/Lower.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/police/Policeman.h"
#include "online/session/NetPlayer.h"

namespace game {

MethodTable PrisonManager::Methods() {
    return NetworkComponent::Methods().With({{"AddPriosner", &PrisonManager::AddPriosner, Caller::Anybody},
                                             {"RemovePriosner", &PrisonManager::RemovePriosner, Caller::Anybody}});
}

// --- Cells ---

void PrisonManager::Wake() { EnsureJailTransforms(); }

Transform& PrisonManager::FindJailRoot() const {
    for (Transform* part : GetComponentsInChildren<Transform>(true)) {
        const std::string name = Lower(part->Name());
        if (part != &transform && (name.find("jail") != name.npos || name.find("prison") != name.npos)) return *part;
    }
    Transform* parent = exitPoint ? exitPoint->Parent() : nullptr;
    return parent ? *parent : transform;
}

// Creates missing cells in a row in front of the exit.
void PrisonManager::EnsureJailTransforms() {
    constexpr float ahead = 3, width = 1.5f;
    if (jails.empty()) jails.resize(3);
    if (std::ranges::all_of(jails, [](const Jail& jail) { return bool(jail.jailTransform); })) return;
    Transform& root = FindJailRoot();
    const Vector3 base = (exitPoint ? *exitPoint : transform).Position() + root.Forward() * ahead;
    for (size_t i = 0; i < jails.size(); ++i) {
        if (jails[i].jailTransform) continue;
        Transform& cell = root.AddChild(Format("GeneratedJailPoint_{0}", i + 1));
        const float aside = (float(i) - float(jails.size() - 1) / 2) * width;
        cell.SetPose(base + root.Right() * aside, root.Rotation());
        jails[i].jailTransform = cell;
    }
}

const Transform* PrisonManager::FindCell(Vector3 place) const {
    const auto cell = std::ranges::min_element(jails, {}, [place](const Jail& jail) {
        return jail.jailTransform ? Vector3::Distance(jail.jailTransform->Position(), place) : INFINITY;
    });
    return cell == jails.end() ? nullptr : cell->jailTransform.Get();
}

// --- Prisoners ---

bool PrisonManager::PutInTheJail(NetPlayer* player, int term) {
    EnsureJailTransforms();
    NetworkView* avatar = player ? ViewOf(player->gameObject) : nullptr;
    if (!avatar) return false;
    const auto cell = std::ranges::min_element(jails, {}, [](const Jail& jail) { return jail.prisoners.size(); });
    avatar->Call(&NetPlayer::PutInTheJail, Target::All, cell->jailTransform->Position(), term);
    const int prisoner = avatar->Creator(), index = int(cell - jails.begin());
    if (ViewOf(gameObject))
        View().Call(&PrisonManager::AddPriosner, Target::All.LatestOnly(std::to_string(prisoner)), prisoner, index);
    else
        AddPriosner(prisoner, index, {});
    return true;
}

void PrisonManager::AddPriosner(int prisoner, int cell, const CallInfo& info) {
    const Room* room = Realtime().CurrentRoom();
    const bool allowed = !info.sender || info.replayed || Policeman::Is(info.sender);
    if (!allowed || cell < 0 || cell >= int(jails.size()) || (room && !room->Find(prisoner))) return;
    Remove(prisoner);  // a player can only be in one cell
    jails[size_t(cell)].prisoners.push_back(prisoner);
}

void PrisonManager::RemovePriosner(int prisoner, const CallInfo& info) {
    if (!info.sender || info.sender == prisoner) Remove(prisoner);
}

void PrisonManager::OnPlayerLeft(Player& leaver) { Remove(leaver.Number()); }

void PrisonManager::Remove(int prisoner) {
    for (Jail& jail : jails) std::erase(jail.prisoners, prisoner);
}

}  // namespace game
