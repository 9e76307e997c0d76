#pragma once

#include "online/session/match/ScoredMode.h"

namespace game::TarnwickOnline {

// Everybody for himself: the player with the most kills leads.
class bl_FreeForAll : public ScoredMode {
public:
    const Player* GetBestPlayer() const;  // null outside a room

    bool isLocalPlayerWinner() const override;
    void OnPlayerProperties(Player& player, const ValueTable& changed) override;
    void OnOtherPlayerEnter(Player&) override { ShowLeader(); }  // the leader may be back
    void OnOtherPlayerLeave(Player&) override { ShowLeader(); }

protected:
    GameModeSettings::GameMode Mode() const override { return GameModeSettings::GameMode::FFA; }
    void OnPlayed() override { ShowLeader(); }  // others may have kills already
    std::string WinnerName() const override;

private:
    void ShowLeader() const;
};

}  // namespace game::TarnwickOnline
