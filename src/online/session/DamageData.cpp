#include "online/session/DamageData.h"

#include "engine/base/EnumNames.h"
#include "online/session/bl_GameManager.h"

namespace game::TarnwickOnline {

ValueTable DamageData::GetAsHashtable() const {
    ValueTable table{{"d", Damage}, {"gi", GunID}, {"vi", ActorViewID}, {"c", Cause}};
    if (!From.empty()) table.Set("f", From);
    if (Direction != Vector3::Zero) table.Set("dr", Direction);
    return table;
}

std::optional<DamageData> DamageData::FromHashtable(const ValueTable& table) {
    auto number = [&](const char* key) {
        const Value* value = table.Find(key);
        return value ? value->To<int>() : std::nullopt;
    };
    const auto damage = number("d"), gun = number("gi"), view = number("vi"), cause = number("c");
    if (!damage || !gun || !view || !cause || NameOf(DamageCause(*cause)).empty()) return {};
    DamageData hit;
    hit.Damage = *damage;
    hit.GunID = *gun;
    hit.ActorViewID = *view;
    hit.Cause = DamageCause(*cause);
    hit.From = table.Get<std::string>("f");
    hit.Direction = table.Get<Vector3>("dr");
    return hit;
}

const ZarvekPlayer* DamageData::ZarvekActor() const {
    const auto match = bl_GameManager::Instance();
    return match ? match->GetZarvekActor(ActorViewID) : nullptr;
}

}  // namespace game::TarnwickOnline
