#include "online/session/NetLimits.h"

#include <algorithm>

#include "catalogue/InteractableGravyObject.h"
#include "online/session/NetCore.h"

namespace game::TarnwickOnline {

// What was removed no longer counts.
static int Count(std::vector<Ref<InteractableGravyObject>> NetCore::*list) {
    const NetCore* session = NetCore::Instance();
    return session ? int(std::ranges::count_if(session->*list, [](const auto& thing) { return bool(thing); })) : 0;
}

int NetLimits::CurrentPropsCount() { return Count(&NetCore::SpawnedProps); }
int NetLimits::CurrentActorsCount() { return Count(&NetCore::SpawnedActors); }
int NetLimits::MaxPropsCount() { return NetCore::LastSelectedRoom().Mode == GameMode::BuildBattle ? 100 : 30; }
bool NetLimits::HasUnlimitedSpawnLimits() { return NetCore::IsOnline(); }

}  // namespace game::TarnwickOnline
