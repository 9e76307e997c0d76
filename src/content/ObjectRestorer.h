#pragma once

#include <utility>
#include <vector>

#include "content/SaveRecords.h"
#include "engine/base/Task.h"
#include "engine/physics/Body.h"

namespace game {

class InteractableGravyObject;

// Makes objects of saved records again: those of a map, and those of a composition, which come without the state they
// were in and in the size of their templates.
class ObjectRestorer {
public:
    explicit ObjectRestorer(bool wholeMap) : wholeMap(wholeMap) {}

    // `frame` is what the saved pose was below; null for the scene. Null when it cannot be made; the log says why.
    // Whoever lives needs some frames to become what he was: the caller keeps the record, and this, until Finish.
    Task<GameObject*> Restore(const AbstractSavedObject& record, Ref<Transform> frame);
    Task<> Finish();
    // What fell at once would be out of reach of the ropes that held it: bodies rest until this is called.
    void LetGo();
    // Who fell down again fell his own way: this brings him to where he lay.
    void LayRight();

private:
    Task<GameObject*> RestoreOne(const AbstractSavedObject& record, Ref<Transform> frame, Task<>& state);
    Task<GameObject*> Spawn(const AbstractSavedObject& record, Ref<Transform> frame) const;
    void SetUpBlock(GameObject& object, const AbstractSavedObject& record) const;
    void RestoreLook(GameObject& object, const AbstractSavedObject& record) const;
    Task<> RestoreAttachments(Ref<GameObject> object, const AbstractSavedObject& record) const;
    // `moved`: it stands elsewhere now, and what was saved in the world's coordinates does not count.
    Task<> RestoreState(Ref<GameObject> object, const AbstractSavedObject& record, bool moved);
    Task<> RestoreNested(Ref<GameObject> vehicle, const AbstractSavedObject& record);

    const bool wholeMap;
    std::vector<Task<>> states;
    std::vector<Ref<Body>> resting;
    std::vector<std::pair<Ref<InteractableGravyObject>, Vector3>> lying;  // and where their hips were
};

}  // namespace game
