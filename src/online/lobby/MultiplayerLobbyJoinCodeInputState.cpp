#include "online/lobby/MultiplayerLobbyJoinCodeInputState.h"

#include "online/lobby/MultiplayerLobbyConstants.h"

namespace game::TarnwickOnline {

void MultiplayerLobbyJoinCodeInputState::AppendDigit(char digit) {
    if (_currentInput.size() < InviteCodeLength) SetInput(_currentInput + digit);
}

void MultiplayerLobbyJoinCodeInputState::SetInput(std::string_view text) {
    _currentInput = SanitizeInviteCodeInput(text);
    RefreshDisplay();
}

void MultiplayerLobbyJoinCodeInputState::DeleteLastDigit() {
    if (!_currentInput.empty()) SetInput(_currentInput.substr(0, _currentInput.size() - 1));
}

void MultiplayerLobbyJoinCodeInputState::RefreshDisplay() const {
    if (!_joinCodeText) return;
    std::string shown = _currentInput;
    shown.resize(InviteCodeLength, MultiplayerLobbyConstants::JoinCodePlaceholderCharacter);
    _joinCodeText->SetText(shown);
}

std::string MultiplayerLobbyJoinCodeInputState::SanitizeInviteCodeInput(std::string_view text) {
    std::string digits;
    for (const char sign : text)
        if (sign >= '0' && sign <= '9' && digits.size() < InviteCodeLength) digits += sign;
    return digits;
}

}  // namespace game::TarnwickOnline
