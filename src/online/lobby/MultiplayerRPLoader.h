#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/net/RealtimeListener.h"
#include "engine/ui/Button.h"
#include "online/lobby/ServerRoomInfo.h"

namespace game::TarnwickOnline {

// Makes the main menu's multiplayer button open the window of rooms, and removes itself. Only while `IsRp` is on does
// it stay, and the button leads to the lobby and the role-play city instead.
class MultiplayerRPLoader : public SingletonHolder<MultiplayerRPLoader>, public RealtimeListener {
public:
    enum class PopupType { None, NeedsUpdate, Connection, ConnectionError };
    struct Popup {
        Ref<GameObject> popUp;
        PopupType popupType = PopupType::None;
    };
    static inline Static<bool> IsRp{false};
    static inline Static<Event<PopupType>> OnPopupShown, OnPopupHidden;
    static inline const std::set<std::string> ForcedMultiplayerAllowedCountries{"RU", "ES"};

    Ref<Button> multiplayerButton;
    std::vector<Popup> popups;
    std::string rpMapName = "Rp_City", multiplayerLobbySceneName = "MultiplayerLobby";

    // --- To the lobby ---
    void OnMultiplayerButtonClick();
    void OpenMultiplayerLobby();
    void ReConnect() { StartRoutine(ReConnectRoutine()); }  // needed after the player has changed his name
    void CloseUpdateWindow();
    // Shows the button only if players of this country may play online, and returns whether they may.
    bool CheckButton(const std::string& country);
    GameObject* PopUp(PopupType type);  // hides all pop-ups and returns this one; null if there is none
    void HideAllPopUps();
    void HideConnectionPopup();

    // --- Straight into the city ---
    void StartRP();
    // The room to enter: one that isn't full and where nobody else has one of these house plots, or a new one.
    static std::string ChooseRoom(const std::map<std::string, ServerRoomInfo>& rooms, const std::vector<int>& plots);

    void Wake() override;
    void Start() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnConnectedToMaster() override;
    void OnDisconnected(DisconnectCause cause) override;

private:
    void Show(PopupType type);
    bool MayConnect();  // if not, a pop-up says why
    void Connect();
    Routine ReConnectRoutine();
    Routine StartRPRoutine();

    RoutineHandle _startRPCoroutine;
    bool _openLobbyAfterMasterConnection = false, _reconnectToMasterAfterDisconnect = false;
};

// A further multiplayer button, with pop-ups of its own. No scene of the game has this component.
class MultiplayerRPButton : public Component {
public:
    std::vector<MultiplayerRPLoader::Popup> popups;

    void OnClick();

    void OnEnable() override;
    void OnDisable() override;

private:
    void Show(MultiplayerRPLoader::PopupType type);
    void Hide(MultiplayerRPLoader::PopupType type);
};

}  // namespace game::TarnwickOnline
