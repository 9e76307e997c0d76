#include "modes/party/steal/StealModeUI.h"

#include "core/UITools.h"
#include "engine/anim/Tween.h"

namespace game::Logic::StealMode {

void StealModeUI::ShowMemeSoldText(int price) {
    Transform& text = _sellText->transform;
    text.gameObject.SetActive(true);
    text.SetLocalScale(Vector3::Zero);
    _sellText->SetText("<size=29><color=white>Meme sold!</color></size>\n+$" +
                       PellionCOnline::UI::Tools::UITools::ToMoneyFormat(price));
    Tweens::Scale(text, 1, 0.25f).Ease(Ease::InOutBounce);
    Tweens::Scale(text, 0, 0.25f).Delay(2).OnComplete([&text] { text.gameObject.SetActive(false); });
}

}  // namespace game::Logic::StealMode
