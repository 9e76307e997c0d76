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

// A character that sings. When a player carries it into a spot of its kind, its model is shown standing there. When the
// player lets go, the model sings and the character itself is switched off. Grabbing the model with the gravity gun
// takes the character off the spot again.
//
// In a room, the device that controls the spot decides which character stands on it, and the character's owner decides
// whether it sings. Their calls go through the server, so that all devices get them in the same order.
class Roviro : public Component, public Streamed {
public:
    // --- Set in the scene or template ---
    RoviroType _type = RoviroType::None;
    Ref<GameObject> _model;        // a child, which is moved to the spot
    Ref<GameObject> _musicSource;  // active while the character sings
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
    void TakeOff();  // takes the character off its spot; for tools that are about to destroy it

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
    int told = -1;  // the owner's last call that hasn't come back yet: 1 it sings, 0 it doesn't, -1 none
};

}  // namespace Code::Logic::DedevuzMod

}  // namespace game
