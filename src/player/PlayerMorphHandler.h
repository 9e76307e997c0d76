#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/Singleton.h"
#include "core/TimerLocal.h"
#include "engine/base/Routine.h"
#include "engine/render/Texture.h"
#include "player/MorphType.h"
#include "weapons/WeaponType.h"

namespace game {

class ChapterButton;
class DamageRim;
class ModesButton;
class MorphChooseButton;
class MorphSpecialWeapon;
class MorphTabContent;
class PlayerKickButton;
namespace SkinManagement {
class LoadCharacterSkin;
}

// One form of the player. The default form stores what the player held before turning into a monster.
struct MorphData {
    std::string Name;
    MorphType Type = MorphType::Default;
    SpriteRef Icon;  // shown beside the time that is left
    Ombrevo::Kestrune::WeaponType WeaponType = Ombrevo::Kestrune::WeaponType::GravyGun;
    // The weapon that the gun button takes out.
    Ombrevo::Kestrune::WeaponType FallbackWeaponType = Ombrevo::Kestrune::WeaponType::Handgun;
    std::vector<Ref<MorphSpecialWeapon>> SpecialWeapons;
    std::vector<SpriteRef> SpecialAttackIcons;  // one for each special weapon
    int PlayerSkinId = 0;
};

// Turns the offline player into a monster for a minute, and back: looks, weapons and size, and the controls on the
// screen.
class PlayerMorphHandler : public NewestSingleton<PlayerMorphHandler> {
public:
    std::vector<game::MorphData> MorphData;  // one for each MorphType
    Ref<MorphTabContent> _morphTabContent;
    Ref<SkinManagement::LoadCharacterSkin> _playerSkin;
    Ref<PlayerKickButton> _kickButton;
    Ref<ModesButton> _modesButton;
    // These cover the whole screen in some forms.
    Ref<GameObject> _theRamScreenVFX;
    Ref<DamageRim> _screenVFXRenderer;
    std::vector<Color> _screenVFXMaterials;  // for TheRam and for HuggyWuggy
    float _morphTime = 60;                   // real seconds

    MorphType CurrentMorphType = MorphType::Default;
    std::shared_ptr<Logic::TimerLocal> Timer = std::make_shared<Logic::TimerLocal>();
    bool IsMorphed() const { return CurrentMorphType != MorphType::Default; }

    void TransformIntoType(MorphType type);
    void TransformToDefault();  // selects the default form in the catalogue too

    void AwakeSingleton() override { CurrentMorphType = MorphType::Default; }
    void OnEnable() override;
    void OnDisable() override;
    void Start() override;
    void Update() override;

private:
    using WeaponType = Ombrevo::Kestrune::WeaponType;

    game::MorphData* Find(MorphType type);
    void FindButtons();
    void ChangeWeapon(MorphType type);
    void Take(WeaponType weapon);
    void FinishTaking();
    void RedrawUI(MorphType type, const game::MorphData& form);
    void OnChangedWeapon(WeaponType weapon);
    Routine ChangeWeaponLater();
    Routine CoolDown();

    Ref<ChapterButton> _weaponChapterButton, _toolsChapterButton;
    std::vector<Ref<MorphChooseButton>> _morphChooseButtons;
    bool foundButtons = false;
    RoutineHandle changeRoutine, coolDownRoutine;
    // The weapon that the player is about to take. If the player is away, such as in a car, it is taken on return.
    std::optional<WeaponType> taking;
    bool interrupted = false;
};

}  // namespace game
