#pragma once

#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "engine/nav/NavMesh.h"
#include "engine/ui/Pointer.h"
#include "game/online/MatchRoom.h"
#include "online/lobby/GameMode.h"
#include "online/play/WeaponGravyGun.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "player/GravyButton.h"
#include "player/ShootButton.h"

namespace game {

// Players of a room of free building, with the gravity gun in their hands. They press the buttons of their screens.
class BuildersRoom : public MatchRoom {
public:
    explicit BuildersRoom(int players, GameMode mode = GameMode::KelvaryMod, room_server::Settings settings = {})
        : MatchRoom(players, {.name = "room"}, std::move(settings)) {
        for (int player = 0; player < players; ++player) {
            auto as = As(player);
            TarnwickOnline::NetCore::LastSelectedRoom().Mode = mode;
            Navigation().BuildNow();
        }
        RunSeconds(1.5);
    }

    TarnwickOnline::WeaponGravyGun& Gun(int player) { return *Own(player).WeaponGravyGun; }
    void Take(int player, HandTool tool) {
        {
            auto as = As(player);
            Own(player).Take(tool);
        }
        RunSeconds(0.6);
    }
    void Select(int player, GameObjectType type) {
        auto as = As(player);
        const Task<> selection = GameObjectManager::Instance()->SetCurrentGO(type);
        RunUntil([&] { return selection.IsDone(); });
    }
    void LookAt(int player, Vector3 point) {
        {
            auto as = As(player);
            Own(player).LookAlong(Quaternion::LookRotation(point - Own(player).Eyes()->transform.Position()));
        }
        RunSeconds(0.1);
    }
    void Fire(int player) {
        Press(player, true);
        RunSeconds(0.1);
        Press(player, false);
        RunSeconds(0.1);
    }
    void Press(int player, bool on) {
        auto as = As(player);
        on ? ShootButton::Instance()->OnPointerDown(finger) : ShootButton::Instance()->OnPointerUp(finger);
    }
    void Hold(int player, bool on) {
        {
            auto as = As(player);
            auto* button = FindComponent<GravyButton>(true);
            on ? button->OnPointerDown(finger) : button->OnPointerUp(finger);
        }
        RunSeconds(0.3);
    }
    // Places the object at `place`. Returns the view of its shell, or 0 if nothing was placed.
    int Place(int player, GameObjectType type, Vector3 place) {
        Select(player, type);
        const std::vector<int> before = Shells(player);
        LookAt(player, place);
        Fire(player);
        RunSeconds(1.5);
        for (const int view : Shells(player))
            if (!std::ranges::count(before, view)) return view;
        return 0;
    }
    std::vector<int> Shells(int player) {
        auto as = As(player);
        std::vector<int> views;
        for (const auto* shell : FindComponents<RealtimeAssetBundleHandler>())
            if (shell->ChildObject()) views.push_back(ViewOf(shell->gameObject)->Id());
        return views;
    }
    // The thing with this view on the device of this player; null when it is not there.
    InteractableGravyObject* Thing(int player, int view) {
        auto as = As(player);
        const NetworkView* shell = Realtime().FindView(view);
        return shell ? shell->GetComponentInChildren<InteractableGravyObject>(true) : nullptr;
    }
    // Returns the place of the thing. For a body that lies as a ragdoll it is that of the hips.
    Vector3 PlaceOf(int player, int view) {
        auto as = As(player);
        const InteractableGravyObject& thing = *Thing(player, view);
        const bool lies = thing.HasRagdoll() && thing.qelRagdoll->IsRagdolled() && thing.rootBone;
        return lies ? thing.rootBone->Position() : thing.transform.Position();
    }

private:
    Pointer finger;
};

}  // namespace game
