#pragma once

#include <string>
#include <string_view>

#include "engine/ui/Text.h"
#include "online/lobby/MultiplayerLobbyInviteCodeUtility.h"

namespace game::TarnwickOnline {

// The code that a player is typing, as his screen shows it: "12***".
class MultiplayerLobbyJoinCodeInputState {
public:
    explicit MultiplayerLobbyJoinCodeInputState(Ref<Text> joinCodeText = {}) : _joinCodeText(joinCodeText) {}

    const std::string& CurrentInput() const { return _currentInput; }
    void AppendDigit(char digit);  // other signs, and a sixth digit, are ignored
    void SetInput(std::string_view text);
    void DeleteLastDigit();
    void RefreshDisplay() const;

    // The first five digits of a text, such as a pasted one.
    static std::string SanitizeInviteCodeInput(std::string_view text);

private:
    static constexpr size_t InviteCodeLength = MultiplayerLobbyInviteCodeUtility::InviteCodeLength;

    Ref<Text> _joinCodeText;
    std::string _currentInput;
};

}  // namespace game::TarnwickOnline
