#pragma once

#include <string>

#include "engine/base/Event.h"
#include "engine/base/GameObject.h"
#include "engine/base/Static.h"
#include "engine/math/Vector.h"
#include "online/session/MatchState.h"
#include "online/session/PlayerState.h"

namespace game::TarnwickOnline {

struct KillInfo;
struct ZarvekCoin;
struct ZarvekLocalNotification;
struct ZarvekPlayer;

// The parts of the match's own screen, as bits.
enum class RoomUILayers {
    TopScoreBoard = 1,
    WeaponData = 2,
    PlayerStats = 4,
    KillFeed = 8,
    Time = 16,
    Loadout = 32,
    Scoreboards = 64,
    Misc = 128
};

// A hit by this device's player.
struct ZarvekHitData {
    std::string HitName;
    int Damage = 0;
    Vector3 HitPosition;
    Ref<GameObject> HitObject;
};

// A gun that this device's player has taken from the ground.
struct GunPickUpData {
    int ID = 0;
    Ref<GameObject> ItemObject;
    int Clips = 0, Bullets = 0;
};

// How the camera shakes.
struct ShakerPresent {
    float amplitude = 1;    // degrees
    float duration = 0.5f;  // seconds
};

// Events by which the parts of a match tell each other what happens. "The local player" is the player on this device.
struct bl_EventHandler {
    template <class... Args> using Notice = Static<Event<Args...>>;

    // --- This device's player ---
    static inline Notice<> onLocalPlayerSpawn, onLocalPlayerDeath;
    static inline Notice<PlayerState, PlayerState> onLocalPlayerStateChanged;  // state before, state now
    static inline Notice<float> onPlayerLand;                                  // metres of the fall
    static inline Notice<int> onlocalPlayerReceiveDamage;
    static inline Notice<int> onLocalPlayerFire;        // the gun's id
    static inline Notice<int> onLocalPlayerAmmoUpdate;  // rounds in the gun
    static inline Notice<bool> onLocalAimChanged;
    static inline Notice<int> onChangeWeapon;  // the gun's id; -1: none
    static inline Notice<ZarvekHitData> onLocalPlayerHitEnemy;
    static inline Notice<KillInfo> onLocalKill;
    static inline Notice<ShakerPresent, std::string, float> onLocalPlayerShake;  // the shake, its name and its strength
    static inline Notice<> onPlayerClassChanged;
    static inline Notice<ZarvekLocalNotification> onLocalNotification;
    static inline Notice<ZarvekCoin> onCoinUpdate;  // the player's balance has changed

    // --- What this player picks up ---
    static inline Notice<GunPickUpData> onPickUpGun;
    static inline Notice<int> onPickUpHealth;
    // Rounds, projectiles and id of the gun. Guns that could use them set the last value to true.
    static inline Notice<int, int, int, bool&> onAmmoPickUp;
    static inline Notice<Vector3, int> onAirKit;  // where a kit shall fall, and which one

    // --- Other players ---
    static inline Notice<ZarvekPlayer> onRemotePlayerDeath;
    static inline Notice<ZarvekPlayer> onRemoteActorChange;  // the player's body has appeared or changed

    // --- The match ---
    static inline Notice<> onMatchStart, onRoundEnd, onRoomPropertiesReset;
    static inline Notice<MatchState> onMatchStateChanged;
    static inline Notice<bool> onGamePause;
    static inline Notice<> onGameSettingsChange;
    // On or off: chromatic aberration, smooth edges, bloom, ambient occlusion, motion blur
    static inline Notice<bool, bool, bool, bool, bool> onEffectChange;
    static inline Notice<RoomUILayers> onUIMaskChanged;
};

}  // namespace game::TarnwickOnline
