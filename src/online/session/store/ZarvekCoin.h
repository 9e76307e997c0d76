#pragma once

// No scene of the game uses any of these records.

#include <string>
#include <vector>

#include "engine/render/Texture.h"

namespace game::TarnwickOnline {

// A coin of the matches in rooms. Each player of this device has his own purse, by his nickname.
struct ZarvekCoin {
    std::string CoinName, Acronym, Description;
    float CoinValue = 1;   // how much of a price in the shop one coin pays
    int InitialCoins = 0;  // coins of a player who has never had any
    SpriteRef CoinIcon;

    int GetCoins(const std::string& user) const;
    void Add(int coins, const std::string& user) const;
    void Deduct(int coins, const std::string& user) const;
    int DoConversion(int realPrice) const;  // the price in this coin

    static const std::vector<ZarvekCoin>& All();

private:
    std::string Key(const std::string& user) const;
    void Change(int more, const std::string& user) const;
};

// How something in the shop of the matches is unlocked.
struct ZarvekItemUnlockability {
    enum class UnlockabilityMethod { UnlockedByDefault, PurchasedOnly, LevelUpOnly, PurchasedOrLevelUp, Hidden };
    enum class LockReason { None, NoPurchased, Level, NoPurchasedAndLevel, Hidden };

    UnlockabilityMethod UnlockMethod = UnlockabilityMethod::UnlockedByDefault;
    int Price = 0;  // see ZarvekCoin::CoinValue
    int UnlockAtLevel = 0;
    std::vector<int> NoAllowedCoins;  // places in the list of coins: they do not pay for it

    // The level does not matter: only hidden items are locked.
    LockReason GetLockReason(int level) const;
    bool IsUnlocked(int level) const { return GetLockReason(level) == LockReason::None; }
    bool IsFree() const { return Price < 1; }
    bool CanBePurchased() const;
    bool CanBeUnlockedByLevel() const;
    bool AllowUnlockByLevel() const;
    bool Takes(size_t coin) const;
};

}  // namespace game::TarnwickOnline
