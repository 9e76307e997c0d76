#pragma once

#include <string_view>

#include "core/GameObjectType.h"
#include "engine/base/GameObject.h"
#include "engine/base/Static.h"
#include "engine/base/Task.h"
#include "engine/render/Texture.h"

namespace game {

// Tells whether this is the edition for iOS, and finds the resources that only that edition has.
class iOSManager {
public:
    enum class PrefabResourceType {
        None,
        Menu,
        MissionPanel,
        BigCityMission,
        FlatgrassMission,
        BearsConstructMission,
        DovurEdadMission,
        GeneratedMazeMission,
        HotelPortalsMission,
        LonegrassMission,
        Human_8,
        ContentVorlim,
        CarCybertrackBody,
        CarSimpleBody,
        ContentBuildings,
        MissionsDeathScreen,
        BigCity2Mission
    };
    // Members with a number at their end are the first of a series: the third picture of Weapon_0 is
    // SpriteResourceType(15).
    enum class SpriteResourceType {
        None,
        AdsIcon,
        DownloadLine,
        ButtonCircle,
        EditorIcon,
        EraseIcon,
        SaveIcon,
        FirstWeaponFrame,
        SecondWeaponFrame,
        MiddleWeaponFrame,
        ShootIcon,
        JumpIcon,
        SloMoIcon,
        Weapon_0,
        Syringe = 16,
        Allies_001,
        Bombs_0 = 42,
        Buildings_000 = 49,
        Enemies_000 = 59,
        Vehicles_000 = 119,
        Fire = 130,
        Water,
        Rope,
        Armature,
        DriveIcon,
        CenterWeaponFrame,
        TutorialFinger,
        ShopIcon
    };

    // Whether this is the edition for iOS. It stays the same for the whole run.
    static bool IsIOS() { return *isIOS; }
    static void SetIsIOS(bool on) { isIOS = on; }

    // Each function returns null if there is no such resource.
    static GameObject* GetResource(PrefabResourceType type);
    static SpriteRef GetResource(SpriteResourceType type);
    static SpriteRef GetResource(GameObjectType type);  // the picture of an item of the catalogue
    static Task<TextureRef> CreateResourceRequest(ChapterType chapter, GameObjectType type);  // loaded later

    // Makes the home screen of the main menu below the parent.
    static GameObject* CreateMenu(Transform* parent);
    static GameObject* CreateMissionPanel(Transform* parent);

private:
    static inline Static<bool> isIOS{false};
};

}  // namespace game
