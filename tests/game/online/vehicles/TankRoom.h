#pragma once

#include "core/CustomGameplayTools.h"
#include "engine/input/Input.h"
#include "game/online/BuildersRoom.h"
#include "online/session/bl_Extensions.h"
#include "player/LookJoystick.h"
#include "player/ViewController.h"
#include "vehicles/GameController.h"

namespace game {

// Players of a room with vehicles. They press the buttons and keys of their screens.
class TankRoom : public BuildersRoom {
public:
    using BuildersRoom::BuildersRoom;

    // Instantiates a network template and returns its view.
    int Put(int player, std::string_view name, Vector3 place, float yaw = 0) {
        int view = 0;
        {
            auto as = As(player);
            view = ViewOf(*Realtime().Instantiate(name, place, Quaternion::Euler(0, yaw, 0)))->Id();
        }
        RunSeconds(1.5);
        return view;
    }
    // Places an object of the catalogue and returns its view.
    int PutType(int player, GameObjectType type, Vector3 place) {
        int view = 0;
        {
            auto as = As(player);
            auto* shell =
                GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(type, place, {}, false, false, "");
            view = ViewOf(shell->gameObject)->Id();
        }
        RunSeconds(2);
        return view;
    }
    template <class T = IVehicle> T* Find(int player, int view) {
        auto as = As(player);
        const NetworkView* found = Realtime().FindView(view);
        return found ? found->GetComponentInChildren<T>(true) : nullptr;
    }
    void GetIn(int player, int view) {
        IVehicle* vehicle = Find(player, view);
        {
            auto as = As(player);
            ViewController::Instance()->ActivateCar(*vehicle);
        }
        RunSeconds(0.6);
    }
    void GetOut(int player) {
        {
            auto as = As(player);
            ViewController::Instance()->ActivateCharacter(false);
        }
        RunSeconds(0.4);
    }
    bool Sits(int player) {
        auto as = As(player);
        return ViewController::Instance()->IsLocalVehicleViewActive();
    }
    // Numbers of the players on the vehicle's seats, in the order of the seats, as this player's device knows them.
    std::vector<int> Seated(int player, int view) {
        std::vector<int> numbers;
        for (const auto& seat : Find(player, view)->Seats->_seats) numbers.push_back(seat.ActorNr);
        return numbers;
    }
    void Hold(int player, Key key, bool down) {
        auto as = As(player);
        down ? Input().Press(key) : Input().Release(key);
    }
    // Drags a finger over the screen by `way` pixels in each frame.
    void Drag(int player, Vector2 way, int frames) {
        Vector2 place(800, 400);
        const auto touch = [&](void (InputDevices::*event)(int, Vector2)) {
            auto as = As(player);
            (Input().*event)(1, place);
        };
        touch(&InputDevices::TouchDown);
        Step();
        for (int i = 0; i < frames; ++i) {
            place += way;
            touch(&InputDevices::TouchMove);
            Step();
        }
        auto as = As(player);
        Input().TouchUp(1);
    }
    void HoldTrigger(int player, bool down) {
        auto as = As(player);
        ShootButton& button = *Trundor::GameController::Instance()->tankShootButton;
        down ? button.OnPointerDown(thumb) : button.OnPointerUp(thumb);
    }
    int Kills(int player, int by) {
        auto as = As(by);
        const Player* of = Realtime().CurrentRoom()->Find(player + 1);
        return of ? TarnwickOnline::bl_Extensions::GetKills(*of) : -1;
    }

    int Deaths(int player) {
        auto as = As(player);
        return TarnwickOnline::bl_Extensions::GetDeaths(Realtime().Me());
    }

private:
    Pointer thumb;
};

}  // namespace game
