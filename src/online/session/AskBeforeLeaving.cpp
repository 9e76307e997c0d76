#include "online/session/AskBeforeLeaving.h"

#include "core/WindowOverGame.h"
#include "engine/base/Static.h"
#include "engine/net/RealtimeClient.h"
#include "engine/ui/Canvas.h"
#include "online/lobby/LobbyHost.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/hud/bl_ConfirmationWindow.h"

namespace game::TarnwickOnline {

static bool EndsItForFriends() { return IsLobbyHost(Realtime().Me()) && Realtime().CurrentRoom()->PlayerCount() > 1; }

void AskBeforeLeaving(std::function<void()> leave) {
    if (!EndsItForFriends()) return leave();
    static Static<Ref<bl_ConfirmationWindow>> question;
    if (!*question) {
        // The question lies in front of all windows that lead out.
        *question = bl_ConfirmationWindow::Add(CreateCanvas("HostQuestion", 980).gameObject);
        (*question)->content->AddComponent<WindowOverGame>();
    }
    (*question)->AskConfirmation("You are the host. The game ends for your friends, too.", [leave = std::move(leave)] {
        Realtime().RaiseEvent(PropertiesKeys::LobbyHostLeavesEvent, {});
        leave();
    });
}

}  // namespace game::TarnwickOnline
