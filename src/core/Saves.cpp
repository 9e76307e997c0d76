#include "core/Saves.h"

#include "engine/base/RandomSource.h"
#include "engine/data/Preferences.h"

namespace game::PellionCOnline::Saves {

Saves::Saves() {
    Level = Preferences().GetInt("Level");
    LastLobbyMode = Preferences().GetInt("LastLobbyMode");
    if (!Preferences().Has("PlayerNickname"))
        Preferences().SetText("PlayerNickname", "Player_" + std::to_string(Random().Range(0, 9999999)));
    Nickname = Preferences().GetText("PlayerNickname");
    GameStatusHelper::Create();
}

void Saves::Save() const {
    Preferences().SetInt("Level", Level);
    Preferences().SetText("PlayerNickname", Nickname);
    Preferences().SetInt("LastLobbyMode", LastLobbyMode);
}

void GameStatusHelper::Create() {
    if (*Created) return;
    Created = true;
    GameObject& object = GameObject::Create(OBJECT_NAME);
    object.AddComponent<GameStatusHelper>();
    object.KeepAcrossScenes();
}

}  // namespace game::PellionCOnline::Saves
