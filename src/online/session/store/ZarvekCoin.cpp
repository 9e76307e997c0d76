#include "online/session/store/ZarvekCoin.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/Log.h"
#include "engine/data/Base64.h"
#include "engine/data/Preferences.h"
#include "engine/data/Stored.h"
#include "online/session/bl_EventHandler.h"

namespace game::TarnwickOnline {

const std::vector<ZarvekCoin>& ZarvekCoin::All() {
    static const std::vector<ZarvekCoin> coins = [] {
        std::vector<ZarvekCoin> made(2);
        made[0].CoinName = "Silver";
        made[0].Acronym = "SLV";
        made[1].CoinName = "Gold";
        made[1].Acronym = "GLD";
        made[1].CoinValue = 10;
        return made;
    }();
    return coins;
}

std::string ZarvekCoin::Key(const std::string& user) const {
    const std::string name = "Kelvary.coin." + CoinName + "." + user;
    return ToBase64(std::vector<uint8_t>(name.begin(), name.end()));
}

int ZarvekCoin::GetCoins(const std::string& user) const { return Preferences().GetInt(Key(user), InitialCoins); }

// Reads and writes in one step, as another game of this player may change the coins, too.
void ZarvekCoin::Change(int more, const std::string& user) const {
    const auto change = [&] {
        const int64_t left = int64_t(GetCoins(user)) + more;
        if (left < 0) Log::Warning("Something weird happen, funds where not verified before execute a transaction");
        Preferences().SetInt(Key(user), int(std::clamp<int64_t>(left, 0, std::numeric_limits<int>::max())));
        return true;
    };
    // The change counts here now, and is stored as soon as that works again.
    if (Preferences().Change(change) == Storing::Failed) change();
    bl_EventHandler::onCoinUpdate->Raise(*this);
}

void ZarvekCoin::Add(int coins, const std::string& user) const { Change(coins, user); }

void ZarvekCoin::Deduct(int coins, const std::string& user) const { Change(-coins, user); }

int ZarvekCoin::DoConversion(int realPrice) const { return int(std::floor(float(realPrice) / CoinValue)); }

// --- Items ---

ZarvekItemUnlockability::LockReason ZarvekItemUnlockability::GetLockReason(int) const {
    return UnlockMethod == UnlockabilityMethod::Hidden ? LockReason::Hidden : LockReason::None;
}

bool ZarvekItemUnlockability::CanBePurchased() const {
    return UnlockMethod != UnlockabilityMethod::UnlockedByDefault && UnlockMethod != UnlockabilityMethod::LevelUpOnly;
}

bool ZarvekItemUnlockability::CanBeUnlockedByLevel() const {
    return UnlockMethod != UnlockabilityMethod::UnlockedByDefault && UnlockMethod != UnlockabilityMethod::PurchasedOnly;
}

bool ZarvekItemUnlockability::AllowUnlockByLevel() const {
    return UnlockMethod >= UnlockabilityMethod::LevelUpOnly && UnlockAtLevel > 0;
}

bool ZarvekItemUnlockability::Takes(size_t coin) const { return !std::ranges::count(NoAllowedCoins, int(coin)); }

}  // namespace game::TarnwickOnline
