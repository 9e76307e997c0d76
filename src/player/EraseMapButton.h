#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"

namespace game {

class GameObjectManager;

// Clears the map of everything that was spawned, built or left behind. A click spreads this over six frames, so that
// the game does not freeze.
class EraseMapButton : public Component {
public:
    static inline Static<Event<>> OnErase;  // raised after each clearing

    void Click();  // has an effect at most every 2 seconds
    void Erase() { StartEraseCoroutine(); }
    void EraseInstant();
    void StartEraseCoroutine();
    void StopEraseCoroutine() { StopRoutine(running); }
    void SetActive(bool active) { gameObject.SetActive(active); }
    // Destroys the object, unless it is protected or belongs to another player of the room.
    static void DestroyObject(GameObject* object);
    // Erases a thing of a kind that may also exist on this device only; such a thing is destroyed whoever made it.
    static void EraseThing(GameObject& thing);

    void OnDisable() override { fromButton = false; }  // the running clearing ends with this too

private:
    void ErasePortion(int portion);  // 0 to 5
    void EraseActors();
    void EraseVehicles();
    static void ErasePlaced(GameObjectManager& registry);
    Routine EraseInPortions();
    Routine Reload();

    bool fromButton = false;  // the player clicked: monsters of a maze stay
    bool reloading = false;
    RoutineHandle running;
};

}  // namespace game
