#pragma once

#include "engine/base/Component.h"
#include "engine/math/Quaternion.h"
#include "engine/net/NetworkStream.h"
#include "modes/party/MusicFigure.h"

namespace game {

class CombatActorBase;
class InteractableGravyObject;

namespace Code::Logic::DedevuzMod {

class RoviroSpot;

// A figure that sings. Whoever carries it into a spot of its kind sees its model stand there; once he lets go, the
// model sings and the figure itself is switched off. Whoever takes the model in his beam takes the figure off again.
//
// In a room the owner of the spot says who stands on it, and the figure's owner whether it sings. What they say goes
// through the server, so that all hear it in one order.
class Roviro : public Component, public Streamed {
public:
    // --- The designer's values ---
    RoviroType _type = RoviroType::None;
    Ref<GameObject> _model;        // a child, which leaves the figure for the spot
    Ref<GameObject> _musicSource;  // active while it sings
    Ref<InteractableGravyObject> _gravyObject;

    Ref<game::Code::Logic::DedevuzMod::RoviroSpot> RoviroSpot;
    bool EnteredPreviewSpot = false;
    bool PlacedOnSpot = false;

    InteractableGravyObject* GravyObject() const { return _gravyObject.Get(); }
    CombatActorBase* Actor() const { return _combatActor.Get(); }
    bool ControlledByGravityGun() const;
    RoviroType Type() const { return _type; }

    void EnableObject() { gameObject.SetActive(true); }
    void RemoveFromSpot();
    void OnRemovedFromSpot();
    void OnPlacedToSpot();
    void EnterPreviewSpotMod(game::Code::Logic::DedevuzMod::RoviroSpot& spot, Vector3 position, Quaternion rotation);
    void ExitPreviewSpotMod();
    void TakeOff();  // for tools that are about to destroy it

    void Stream(NetworkStream&) override {}
    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;

    static MethodTable Methods();

private:
    void OnHoldChanged(bool held);
    void FollowHand();
    void SlideBack();
    bool HasStarted() const;
    void Sing(bool on);

    Ref<CombatActorBase> _combatActor;
    Quaternion _modelLocalRotation;
    bool _movingBackToParentPosition = false;
    int told = -1;  // what its owner has said last and not heard yet: 1 that it sings, 0 that it doesn't
};

}  // namespace Code::Logic::DedevuzMod

}  // namespace game
