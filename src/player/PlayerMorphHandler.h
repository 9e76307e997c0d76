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

// One form of the player. That of the player himself remembers what he held when he turned into a monster.
struct MorphData {
    std::string Name;
    MorphType Type = MorphType::Default;
    SpriteRef Icon;  // beside the time that is left
    Ombrevo::Kestrune::WeaponType WeaponType = Ombrevo::Kestrune::WeaponType::GravyGun;
    Ombrevo::Kestrune::WeaponType FallbackWeaponType = Ombrevo::Kestrune::WeaponType::Handgun;  // of the gun button
    std::vector<Ref<MorphSpecialWeapon>> SpecialWeapons;
    std::vector<SpriteRef> SpecialAttackIcons;  // one each
    int PlayerSkinId = 0;
};

// Turns the offline player into a monster for a minute, and back: his looks, his weapons, his size, and what the screen
// offers him meanwhile.
class PlayerMorphHandler : public NewestSingleton<PlayerMorphHandler> {
public:
    std::vector<game::MorphData> MorphData;  // one for each MorphType
    Ref<MorphTabContent> _morphTabContent;
    Ref<SkinManagement::LoadCharacterSkin> _playerSkin;
    Ref<PlayerKickButton> _kickButton;
    Ref<ModesButton> _modesButton;
    // Lies over the whole screen in some forms.
    Ref<GameObject> _theRamScreenVFX;
    Ref<DamageRim> _screenVFXRenderer;
    std::vector<Color> _screenVFXMaterials;  // TheRam's, HuggyWuggy's
    float _morphTime = 60;                   // real seconds

    MorphType CurrentMorphType = MorphType::Default;
    std::shared_ptr<Logic::TimerLocal> Timer = std::make_shared<Logic::TimerLocal>();
    bool IsMorphed() const { return CurrentMorphType != MorphType::Default; }

    void TransformIntoType(MorphType type);
    void TransformToDefault();  // by way of the catalogue, which then shows it as selected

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
    // The weapon that he shall have. A player who is away, in a car for one, gets it when he is back.
    std::optional<WeaponType> taking;
    bool interrupted = false;
};

}  // namespace game
