#pragma once

#include <string>

#include "engine/base/Methods.h"
#include "engine/net/NetworkView.h"
#include "modes/party/Roviro.h"

namespace game::Code::Logic::DedevuzMod {

// A spot for one singing character of its kind.
class RoviroSpot : public Component {
public:
    game::Code::Logic::DedevuzMod::RoviroType _dedevuzType = game::Code::Logic::DedevuzMod::RoviroType::None;
    Ref<Transform> _roviroPoint;  // where the model stands
    int _number = 0;

    bool Empty() const { return !_roviro; }
    int Number() const { return _number; }
    game::Code::Logic::DedevuzMod::Roviro* Roviro() const { return _roviro.Get(); }
    game::Code::Logic::DedevuzMod::RoviroType RoviroType() const { return _dedevuzType; }
    void SetRoviro(game::Code::Logic::DedevuzMod::Roviro* figure) { _roviro = Ref(figure); }

    void EnterPreviewModeOffline(game::Code::Logic::DedevuzMod::Roviro& figure);
    void ExitPreviewModeOffline(game::Code::Logic::DedevuzMod::Roviro& figure);
    void ExitPreviewMode(game::Code::Logic::DedevuzMod::Roviro& figure);
    void TryExitPreviewModeOnline(game::Code::Logic::DedevuzMod::Roviro& figure);
    void EnterPreviewModeOnline(int id);
    void ExitPreviewModeOnline(int id);
    // Puts a character back that was saved on this spot.
    void Restore(game::Code::Logic::DedevuzMod::Roviro& figure);
    // True if the room has put this character on the spot before this device had built it.
    bool Awaits(const game::Code::Logic::DedevuzMod::Roviro& figure) const;

    void Wake() override { _realtimeView = GetComponent<NetworkView>(); }
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    static MethodTable Methods();

private:
    void Enter(game::Code::Logic::DedevuzMod::Roviro& figure, int id);
    void Announce(game::Code::Logic::DedevuzMod::Roviro& figure);
    bool IsMine() const { return _realtimeView && _realtimeView->IsMine(); }

    Ref<game::Code::Logic::DedevuzMod::Roviro> _roviro;
    int _characterViewID = -1;
    Ref<NetworkView> _realtimeView;
};

}  // namespace game::Code::Logic::DedevuzMod
