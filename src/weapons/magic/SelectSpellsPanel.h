#pragma once

#include <functional>

#include "core/Singleton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "weapons/magic/SpellsConfig.h"

namespace game {

// One of the spells on the panel.
class SelectSpellButton : public Component {
public:
    Ref<Image> _icon, _buttonImage;
    Ref<Text> _nameText;
    Color _buttonSelectedColor;
    Ref<Button> _button;  // at first the one on the same object

    void Initialize(std::function<void()> onClick);
    void Redraw(SpriteRef icon, const std::string& name);
    void SetSelected(bool on);
};

// Offers the spells of the wand in the player's hands. It follows every change of the weapon.
class SelectSpellsPanel : public NewestSingleton<SelectSpellsPanel> {
public:
    using WeaponType = Ombrevo::Kestrune::WeaponType;

    std::vector<Ref<SelectSpellButton>> _selectSpellButtons;
    Ref<GameObject> _content;
    std::shared_ptr<const SpellsConfig> _spellsConfig;

    void Show(WeaponType wand);  // with its first spell selected, unless it is shown already
    void Hide();
    void OnChangedWeapon(WeaponType type);  // hides it for what knows no spells
    void OnClick(int index);
    bool IsShown() const { return _shown; }

    // --- Casting by name ---
    void CastSpell(WandSpellType spellType);  // the selected one, whatever is asked for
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
