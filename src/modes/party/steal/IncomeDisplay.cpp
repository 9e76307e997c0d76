#include "modes/party/steal/IncomeDisplay.h"

#include <algorithm>

#include "core/UITools.h"
#include "engine/base/Clock.h"
#include "engine/base/Scenes.h"
#include "engine/render/Camera.h"
#include "modes/party/steal/Player_BotTarget.h"
#include "modes/party/steal/SAB_MoneyHolder.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"

namespace game::Logic::StealMode {

using PellionCOnline::UI::Tools::UITools;

void IncomeDisplay::OnDisable() {
    if (_spot) _spot->OnChangedMoney.RemoveAll(*this);
}

void IncomeDisplay::Update() {
    if (Time().RealNow() - _checkDistanceLastTime <= _checkDistanceTimer) return;
    _checkDistanceLastTime = Time().RealNow();
    CheckDistanceToPlayer();
}

void IncomeDisplay::CheckDistanceToPlayer() {
    if (!LocalPlayer::Instance()) return;
    const Vector3 viewer = ViewController::PlayerOrVehicle().Position();
    Vector3::Distance(viewer, transform.Position()) > seenFrom ? Hide() : Show();
}

void IncomeDisplay::Show() {
    if (_spot->State != StealMode_Spot::SpotState::GettingIncome && _spot->AccumulatedMoney <= 0) return Hide();
    if (!_display->ActiveSelf()) _display->SetActive(true);
}

void IncomeDisplay::Hide() {
    if (_display->ActiveSelf()) _display->SetActive(false);
}

void IncomeDisplay::Redraw() {
    _text->SetText("Collect \n<color=#39DD00>$" + UITools::ToMoneyFormat(_spot->AccumulatedMoney) + "</color>\n");
}

void FacesViewer::LateUpdate() {
    const Camera* eyes = Camera::OnScreen();
    if (!eyes) return;
    const Vector3 way = transform.Position() - eyes->transform.Position();
    if (way.WithY(0) != Vector3::Zero) transform.SetRotation(Quaternion::LookRotation(way));
    transform.SetLocalScale(size * std::min(way.Length() / fullSizeFrom, 1.0f));
}

// --- On the play screen ---

void SAB_MoneyHolder::Start() {
    _valueLabel = Ref<Text>(GetComponentInChildren<Text>());
    if (!GetScenes().Find("StealBrainrot")) gameObject.SetActive(false);
}

void SAB_MoneyHolder::Redraw() {
    const Player_BotTarget* player = Player_BotTarget::Instance();
    if (player && player->PlayerInfo() && _valueLabel)
        _valueLabel->SetText("$" + UITools::ToMoneyFormat(player->PlayerInfo()->Money.Count));
}

}  // namespace game::Logic::StealMode
