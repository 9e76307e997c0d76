#include "modes/party/steal/StealMode_PlayerInfo.h"

#include <vector>

#include "core/Format.h"
#include "engine/base/World.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "modes/party/steal/StealMode_SpotsGroup.h"

namespace game::Logic::StealMode {

static constexpr float startMoney = 300;

StealMode_PlayerInfo::StealMode_PlayerInfo(int id, std::string nickname, StealMode_SpotsGroup* base)
    : Id(id), Nickname(std::move(nickname)), Money(Format("StealMode_Money_{0}", id)), SpotsGroup(base) {
    Money.savesAtOnce = false;  // the money changes every second, which is too often for writing the file
    Money.Set(startMoney);
}

std::string Nicknames::GetName() {
    const auto names = Resources().Load<std::vector<std::string>>("Configs/GamerNames");
    return names && !names->empty() ? Random().Pick(*names) : "bot";
}

// --- Lucky boxes ---

static std::string KeyOf(const std::string& id) { return "StealMode_LuckyBox_" + id; }

static void Store(const std::string& id, int value) {
    Preferences().SetInt(KeyOf(id), value);
    Preferences().Save();
}

void StealModePersistentData::UnlockLuckyBox(const std::string& id) { Store(id, 1); }
void StealModePersistentData::ResetSave(const std::string& id) { Store(id, 0); }
bool StealModePersistentData::IsLuckyBoxUnlocked(const std::string& id) { return Preferences().GetInt(KeyOf(id)) == 1; }

}  // namespace game::Logic::StealMode
