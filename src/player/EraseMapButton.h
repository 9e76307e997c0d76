#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"

namespace game {

class GameObjectManager;

// Clears the map of all that was spawned, built and left behind. For the player it takes six frames, so that the game
// does not stand still.
class EraseMapButton : public Component {
public:
    static inline Static<Event<>> OnErase;  // after each clearing

    void Click();  // at most every 2 seconds
    void Erase() { StartEraseCoroutine(); }
    void EraseInstant();
    void StartEraseCoroutine();
    void StopEraseCoroutine() { StopRoutine(running); }
    void SetActive(bool active) { gameObject.SetActive(active); }
    // Unless it is protected, or belongs to somebody else in a room.
    static void DestroyObject(GameObject* object);
    // The same for kinds of things that may also be on this device alone: there they go whoever made them.
    static void EraseThing(GameObject& thing);

    void OnDisable() override { fromButton = false; }  // its clearing has ended as well

private:
    void ErasePortion(int portion);  // 0 to 5
    void EraseActors();
    void EraseVehicles();
    static void ErasePlaced(GameObjectManager& registry);
    Routine EraseInPortions();
    Routine Reload();

    bool fromButton = false;  // maze monsters stay
    bool reloading = false;
    RoutineHandle running;
};

}  // namespace game
