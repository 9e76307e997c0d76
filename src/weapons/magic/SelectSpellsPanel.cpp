#include "weapons/magic/SelectSpellsPanel.h"
#include "core/PlayLayer.h"

#include <algorithm>

#include "engine/ui/Widgets.h"
#include "player/Character.h"
#include "player/FreeCamModeButton.h"
#include "player/KeyCap.h"
#include "player/MainUIManager.h"
#include "player/ViewController.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/magic/WandWeapon.h"

namespace game {

using Ombrevo::Kestrune::Character;

void SelectSpellButton::Initialize(std::function<void()> onClick) {
    if (!_button) _button = Ref<Button>(GetComponent<Button>());
    if (!_button) return;
    _button->OnClick.Clear();
    _button->OnClick.Add(std::move(onClick));
}

void SelectSpellButton::Redraw(SpriteRef icon, const std::string& name) {
    if (_icon) _icon->sprite = std::move(icon);
    if (_nameText) _nameText->SetText(name);
}

void SelectSpellButton::SetSelected(bool on) {
    const Color sign = on ? Color::Black : Color::White;
    if (_buttonImage) _buttonImage->color = on ? _buttonSelectedColor : Color::Black;
    if (_icon) _icon->color = sign;
    if (_nameText) _nameText->color = sign;
}

// --- The panel ---

void SelectSpellsPanel::OnEnable() { Character::OnChangedWeapon->Add(*this, &SelectSpellsPanel::OnChangedWeapon); }
void SelectSpellsPanel::OnDisable() { Character::OnChangedWeapon->Remove(*this, &SelectSpellsPanel::OnChangedWeapon); }

void SelectSpellsPanel::OnChangedWeapon(WeaponType type) {
    _spellsConfig && _spellsConfig->HasSpell(type) ? Show(type) : Hide();
}

void SelectSpellsPanel::Show(WeaponType wand) {
    if ((_shown && _currentWeaponType == wand) || !_spellsConfig) return;
    _shown = true;
    _currentWeaponType = wand;
    _currentWeaponSpellDatas = _spellsConfig->GetSpellsData(wand);
    if (_content) _content->SetActive(true);
    for (int i = 0; i < int(_selectSpellButtons.size()); ++i) {
        SelectSpellButton& button = *_selectSpellButtons[i];
        const bool used = i < int(_currentWeaponSpellDatas.size());
        button.gameObject.SetActive(used);
        if (!used) continue;
        button.Initialize([this, i] { OnClick(i); });
        button.Redraw(_currentWeaponSpellDatas[i].Icon, _currentWeaponSpellDatas[i].Name);
        button.SetSelected(false);
    }
    _spellsListString = _spellsConfig->GetAllAlterSpellsNames(wand);
    OnClick(0);
}

void SelectSpellsPanel::Hide() {
    _shown = false;
    if (_content) _content->SetActive(false);
}

WandWeapon* SelectSpellsPanel::Wand() const {
    const auto player = Character::Instance();
    auto* inventory = player ? player->GetInventory() : nullptr;
    return inventory ? dynamic_cast<WandWeapon*>(inventory->GetWeaponByType(_currentWeaponType)) : nullptr;
}

void SelectSpellsPanel::OnClick(int index) {
    if (index < 0 || index >= int(std::min(_selectSpellButtons.size(), _currentWeaponSpellDatas.size()))) return;
    if (_currentSelectedButton) _currentSelectedButton->SetSelected(false);
    _currentSelectedButton = _selectSpellButtons[index];
    _currentSelectedButton->SetSelected(true);
    if (WandWeapon* wand = Wand()) wand->ChangeCurrentSpell(_currentWeaponSpellDatas[index].SpellType);
}

void SelectSpellsPanel::CastSpell(WandSpellType) {
    if (WandWeapon* wand = Wand()) wand->TryToAttack();
}

WandSpellType SelectSpellsPanel::TryGetSpellType(const std::string& name) const {
    const auto found = std::ranges::find(_currentWeaponSpellDatas, name, &SpellData::Name);
    return found == _currentWeaponSpellDatas.end() ? WandSpellType::None : found->SpellType;
}

std::vector<std::string> SelectSpellsPanel::GetSpellsList() const {
    std::vector<std::string> names;
    for (const SpellData& spell : _currentWeaponSpellDatas) names.push_back(spell.Name);
    return names;
}

namespace {

using namespace Widgets;

SelectSpellButton& AddSpell(GameObject& row, int number) {
    const std::string digit = std::to_string(number);
    auto& button = MakeIconButton(row, "SpellButton" + digit, nullptr, Color::Black);
    button.GetComponent<CanvasRect>()->SetSizeDelta({156, 64});
    auto* icon = button.transform.Find("Icon")->GetComponent<Image>();
    icon->GetRect().Pin({0, 0.5f}, {10, 0}, {38, 38});
    auto& name = Label(button.gameObject, "Name", "", 18, {0, 0.5f});
    name.GetRect().Stretch(54, 0, 4, 0);
    name.smallestSize = 12;
    AddKey(button.gameObject, std::to_string(number + 6));
    return button.gameObject.AddComponent<SelectSpellButton>([&](SelectSpellButton& made) {
        made._icon = icon;
        made._buttonImage = Ref<Image>(button.GetComponent<Image>());
        made._nameText = name;
        made._button = button;
        made._buttonSelectedColor = Accent;
    });
}

// Places the panel above the row of weapons.
void BuildSpells(Scene& scene) {
    const auto* hud = FindComponent<MainUIManager>(scene);
    if (!hud || !hud->mainPlayScreen) return;
    auto& place = Place(*hud->mainPlayScreen, "Spells");
    place.Pin({0.5f, 0}, {-24, 100}, {490, 64});
    auto& row = Place(place.gameObject, "Content");
    row.Stretch();
    auto& layout = row.gameObject.AddComponent<HorizontalLayout>();
    layout.spacing = Step;
    layout.alignment = {0.5f, 0.5f};
    place.gameObject.AddComponent<SelectSpellsPanel>([&](SelectSpellsPanel& panel) {
        panel._content = row.gameObject;
        panel._spellsConfig = SpellsConfig::Load();
        for (int i = 1; i <= 3; ++i) panel._selectSpellButtons.emplace_back(AddSpell(row.gameObject, i));
    });
    row.gameObject.SetActive(false);
    // Hides the spells in vehicles and in free flight.
    if (auto* view = FindComponent<ViewController>(scene)) view->characterView.emplace_back(place.gameObject);
    if (auto* camera = FindComponent<FreeCamModeButton>(scene)) camera->objectsToSwitch.emplace_back(place.gameObject);
}

const PlayLayer spells(305, "Spells", BuildSpells);

}  // namespace

}  // namespace game
