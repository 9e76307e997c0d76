#include "player/SceneVisibility.h"

#include "core/CustomGameplayTools.h"
#include "core/GameStatus.h"
#include "core/iOSManager.h"
#include "player/UserInputManager.h"

namespace game {

void HideObjectOnIOS::OnEnable() {
    if (iOSManager::IsIOS()) gameObject.SetActive(false);
}

void HideObjectOnPC::Start() {
    const UserInputManager* input = UserInputManager::Instance();
    if (input && input->PlatformType() == PlatformType::PC) gameObject.SetActive(false);
}

void PlatformTextChanger::OnEnable() {
    if (!_label) _label = GetComponent<Text>();
    if (_label && iOSManager::IsIOS()) _label->SetText(_iosChangeToText);
}

void HideIfSceneActive::OnEnable() {
    if (CustomGameplayTools::IsSceneActive(_sceneName)) gameObject.SetActive(false);
}

void ShowIfSceneActive::OnEnable() {
    if (!CustomGameplayTools::IsSceneActive(_sceneName)) gameObject.SetActive(false);
}

void ShowIfGameTypeIs::OnEnable() {
    if (GameStatus::GameType() != gameStatusType) gameObject.SetActive(false);
}

}  // namespace game
