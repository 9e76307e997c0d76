#pragma once

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "modes/party/steal/BotQelRagdoll.h"
#include "modes/party/steal/PlayerSkinApplier.h"

namespace game::Logic::StealMode {

// Shows the player from outside after he was knocked down: a copy of him falls, lies for a while and gets up.
class StunnedPlayer : public NewestSingleton<StunnedPlayer> {
public:
    Ref<PlayerSkinApplier> _playerSkinApplier;
    Ref<GameObject> _stunnedPlayerObject;
    Ref<game::Logic::StealMode::BotQelRagdoll> _botQelRagdoll;
    Ref<Transform> _camera;  // a child of the copy

    void SetSkin(int id) { _playerSkinApplier->SetSkin(ConvertSkin(id)); }
    static int ConvertSkin(int id) { return id == 18 ? 0 : id; }  // skin 18 has no body of its own
    void Show(Vector3 position, Quaternion rotation, Vector3 direction);
    void Hide();
    void StartGetUpCoroutine();
    void StopGetUpCoroutine() { _getUpDelayedCoroutine.Stop(); }

    void LateUpdate() override;

private:
    static constexpr float lies = 3.5f, stands = 1;  // seconds in real time that the copy lies, and then stands

    Routine GetUpDelayed();

    RoutineHandle _getUpDelayedCoroutine;
    Vector3 flight;  // direction of the blow
};

}  // namespace game::Logic::StealMode
