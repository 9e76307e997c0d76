#pragma once

#include <functional>

#include "core/Singleton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "weapons/magic/SpellsConfig.h"

namespace game {

// The button of one spell on the panel.
class SelectSpellButton : public Component {
public:
    Ref<Image> _icon, _buttonImage;
    Ref<Text> _nameText;
    Color _buttonSelectedColor;
    Ref<Button> _button;  // null: the one on the same object

    void Initialize(std::function<void()> onClick);
    void Redraw(SpriteRef icon, const std::string& name);
    void SetSelected(bool on);
};

// Shows the spells of the wand that the player holds. It appears and disappears as the player changes weapons.
class SelectSpellsPanel : public NewestSingleton<SelectSpellsPanel> {
public:
    using WeaponType = Ombrevo::Kestrune::WeaponType;

    std::vector<Ref<SelectSpellButton>> _selectSpellButtons;
    Ref<GameObject> _content;
    std::shared_ptr<const SpellsConfig> _spellsConfig;

    void Show(WeaponType wand);  // selects the wand's first spell, unless the panel shows this wand already
    void Hide();
    void OnChangedWeapon(WeaponType type);  // hides the panel if the weapon has no spells
    void OnClick(int index);
    bool IsShown() const { return _shown; }

    // --- Casting by name ---
    void CastSpell(WandSpellType spellType);  // casts the selected spell; the argument is ignored
    WandSpellType TryGetSpellType(const std::string& name) const;
    std::vector<std::string> GetSpellsList() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    class WandWeapon* Wand() const;

    Ref<SelectSpellButton> _currentSelectedButton;
    std::vector<SpellData> _currentWeaponSpellDatas;
    WeaponType _currentWeaponType = WeaponType::None;
    bool _shown = false;
    std::vector<std::string> _spellsListString;
};

}  // namespace game
