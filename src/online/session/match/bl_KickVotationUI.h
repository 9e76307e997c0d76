#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/ui/Text.h"

namespace engine {
class Player;
}

namespace game::TarnwickOnline {

// Shows a running vote. Its two buttons are shown to players who may still answer.
class bl_KickVotationUI : public Singleton<bl_KickVotationUI> {
public:
    Ref<GameObject> Window;
    Ref<Text> TitleText, VotingText, YesText, NoText, VoteConfirmation;
    Ref<GameObject> KeyInfoUI;  // the buttons

    void Open(const Player& target, const Player& by);
    void Tally(int yes, int no);
    void OnVoted(bool yes);
    void Result(bool kicked);

    static MethodTable Methods();

private:
    void Hide() { Window->SetActive(false); }

    std::string CacheTargetName;  // made safe for a text with markup
};

}  // namespace game::TarnwickOnline
