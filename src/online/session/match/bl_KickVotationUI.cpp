#include "online/session/match/bl_KickVotationUI.h"

#include "core/Format.h"
#include "core/ShownName.h"
#include "engine/net/Player.h"
#include "online/session/bl_GameTexts.h"
#include "online/session/match/bl_KickVotation.h"

namespace game::TarnwickOnline {

using Texts = bl_GameTexts;

MethodTable bl_KickVotationUI::Methods() { return Component::Methods().With({{"Hide", &bl_KickVotationUI::Hide}}); }

void bl_KickVotationUI::Open(const Player& target, const Player& by) {
    CancelCalls(&bl_KickVotationUI::Hide);
    CacheTargetName = ShownName(target);
    TitleText->SetText(Format(Texts::VoteBy, ShownName(by)));
    VotingText->SetText(Format(Texts::KickQuestion, CacheTargetName));
    Tally(0, 0);
    VoteConfirmation->SetText("");
    Window->SetActive(true);
}

void bl_KickVotationUI::Tally(int yes, int no) {
    YesText->SetText(std::to_string(yes));
    NoText->SetText(std::to_string(no));
    KeyInfoUI->SetActive(bl_KickVotation::Instance()->CanVote());
}

void bl_KickVotationUI::OnVoted(bool yes) {
    VoteConfirmation->SetText(Format(Texts::YouVote, yes ? "<color=green>YES</color>" : "<color=red>NO</color>"));
    KeyInfoUI->SetActive(false);
}

void bl_KickVotationUI::Result(bool kicked) {
    VotingText->SetText(Format(kicked ? Texts::KickConfirmation : Texts::KickFailed, CacheTargetName));
    KeyInfoUI->SetActive(false);
    CallLater(&bl_KickVotationUI::Hide, 3);
}

}  // namespace game::TarnwickOnline
