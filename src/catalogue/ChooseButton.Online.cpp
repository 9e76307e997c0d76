// Selecting an item of the spawn panel in a room: gives the player the tool or weapon for it.

#include "catalogue/ChooseButton.h"
#include "catalogue/GameObjectManager.h"
#include "core/Format.h"
#include "core/Lower.h"
#include "core/ModeRules.h"
#include "engine/base/Log.h"
#include "online/play/ToolGunOnline.h"
#include "online/session/NetPlayer.h"

namespace game {

// Returns the name of the button's object, without "(Clone)" and spaces at the ends.
std::string ChooseButton::OwnName() const {
    std::string name = Name();
    if (const size_t copy = name.find("(Clone)"); copy != std::string::npos) name.erase(copy, 7);
    const size_t first = name.find_first_not_of(' '), last = name.find_last_not_of(' ');
    return first == std::string::npos ? "" : name.substr(first, last - first + 1);
}

bool ChooseButton::IsButtonNamed(std::string_view name) const { return Lower(OwnName()) == Lower(name); }

bool ChooseButton::IsPortalGunButton() const {
    return (alchemyButton && alchemyButton->alchemy == Alchemy::Portal) || IsButtonNamed("PortalGun") ||
           IsButtonNamed("AlchemyPortal");
}

Syringe ChooseButton::GetSyringeByButtonName() const {
    constexpr std::string_view prefix = "syringe";
    std::string name = OwnName();
    if (Lower(name).starts_with(prefix)) name.erase(0, prefix.size());
    return EnumFromName<Syringe>(name, true).value_or(syringeButton->syringe);
}

void ChooseButton::SetOnlineToolGunSyringe(Syringe syringe, SpriteRef icon) {
    NetPlayer* player = NetPlayer::Instance();
    if (!player || !ModeRules::Current().HasTool(syringe)) return;
    player->Take(HandTool::ToolGun);
    if (auto* tool = player->GetComponentInChildren<ToolGunOnline>(true)) tool->SetSyringe(syringe, std::move(icon));
    if (GameObjectManager* registry = GameObjectManager::Instance()) registry->LeaveConstructionKit();
}

void ChooseButton::SelectToolInRoom() {
    if (syringeButton)
        SetOnlineToolGunSyringe(GetSyringeByButtonName(), syringeButton->syringeImage);
    else if (alchemyButton)
        SetCurrentOnlineAlchemy();
    else
        SetCurrentOnlineSpell();
}

void ChooseButton::SetCurrentOnlineSpell() {
    if (spellButton->spell == Spell::Telekinesis)
        SetOnlineToolGunSyringe(Syringe::Levitation, Icon());
    else
        Log::Warning("Spell Barrels is not supported in online kelvary modes.");
}

void ChooseButton::SetCurrentOnlineAlchemy() {
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player) return;
    if (IsPortalGunButton())
        player->Take(HandTool::PortalGun);
    else if (IsButtonNamed("SprayPaint"))
        player->Take(HandTool::SprayPaint);
    else
        SelectAlchemy();
    if (GameObjectManager* registry = GameObjectManager::Instance()) registry->LeaveConstructionKit();
}

}  // namespace game
