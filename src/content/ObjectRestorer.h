#pragma once

#include <map>
#include <utility>
#include <vector>

#include "content/SaveRecords.h"
#include "engine/base/Task.h"
#include "engine/physics/Joint.h"

namespace game {

class InteractableGravyObject;

// Builds objects from saved records. Those of a map come back as they were. Those of a composition come back where they
// stood or hung, but in the size of their templates, and characters alive and well.
class ObjectRestorer {
public:
    explicit ObjectRestorer(bool wholeMap, std::vector<FloorPose> floors = {})
        : wholeMap(wholeMap), floors(std::move(floors)) {}

    // Returns the pose that an object gets, which was saved at `saved`. Both are the same unless the object stood on a
    // moving floor of the map, as that floor is elsewhere after a load.
    Pose PlaceNow(const Pose& saved) const;

    // `frame` is the parent that the saved pose refers to; null: the scene. Answers null if the object cannot be made;
    // the log says why. Characters get their saved state over the next frames: keep this restorer and the record until
    // Finish has ended.
    Task<GameObject*> Restore(const AbstractSavedObject& record, Ref<Transform> frame);
    Task<> Finish();  // also welds objects together again
    // Welds an object to the others again, once all are where they were saved.
    void RestoreWelds(const GameObject& object, const std::vector<SavedWeld>& welds) const;
    // Sets the restored bodies free. Until then they are kinematic, so that ropes can be tied to them at their saved
    // places. Bodies in the air now fall, bodies on ropes may swing, and levitating ones rise. All others sleep exactly
    // at their saved places: if each load shifted them a little, towers would fall over after some evenings.
    Task<> LetGo();
    // Puts a vehicle of the map where it was saved, as it was then. Keep the record until Finish has ended. Returns
    // false if the record makes no sense.
    bool RestoreVehicle(InteractableGravyObject& vehicle, const MovedCar& record);
    // Returns the object with this number in the file; null if there is none.
    GameObject* Find(int number) const;
    // Lets the joint hold its object where it did when it was made. Otherwise what a load has bent would bend more with
    // each load of the map. `onMap`: one end is a thing of the map. If that is back at its first place, the joint holds
    // the object where it is.
    static void SetRest(Joint& joint, Vector3 position, Quaternion rotation, bool onMap);
    // Whether this game lacks some of the map's objects, such as those of a newer version. They are not shown, but are
    // saved again with the map.
    bool LacksSome() const { return lacksSome; }

private:
    Task<GameObject*> RestoreOne(const AbstractSavedObject& record, Ref<Transform> frame, Task<>& state);
    Task<GameObject*> Spawn(const AbstractSavedObject& record, Ref<Transform> frame);
    void KeepRecord(const AbstractSavedObject& record, const Ref<Transform>& frame);
    void SetUpBlock(GameObject& object, const AbstractSavedObject& record) const;
    void RestoreLook(GameObject& object, const AbstractSavedObject& record) const;
    Task<> RestoreAttachments(Ref<GameObject> object, const AbstractSavedObject& record) const;
    static Task<> AddRockets(Ref<GameObject> object, const std::vector<SavedStickyRocket>& rockets);
    // `frame`: the vehicle that the object was glued to, or the anchor of a composition; null: the scene.
    Task<> RestoreState(Ref<GameObject> object, const AbstractSavedObject& record, Ref<Transform> frame);
    Task<> RestoreParts(Ref<GameObject> vehicle, const AbstractSavedObject& record);
    Task<> RestoreNested(Ref<GameObject> vehicle, const AbstractSavedObject& record);

    const bool wholeMap;
    const std::vector<FloorPose> floors;  // of a saved map
    bool lacksSome = false;
    std::vector<Task<>> states;
    // The objects that are tied or welded to others, lie or levitate, with their records, by their numbers.
    std::map<int, std::pair<Ref<GameObject>, const AbstractSavedObject*>> tied;
    std::vector<Ref<Body>> resting;  // kinematic until LetGo
    std::vector<Ref<InteractableGravyObject>> levitating;
};

}  // namespace game
