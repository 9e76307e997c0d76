#pragma once

// No scene of the game has any of these components.

#include "engine/anim/Animator.h"
#include "engine/base/Routine.h"
#include "engine/render/Renderer.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"

// Small helpers of the weapon kit.
namespace game::Ombrevo::Kestrune {

// A portal: a player who walks into it gets to another scene, behind a screen that fades in and out.
class PortalTeleport : public Component {
public:
    std::string displayName, sceneToLoad;
    Ref<GameObject> loadingScreen;
    Ref<CanvasGroup> canvasGroup;
    Ref<Text> sceneText;
    float fadeDuration = 1;  // seconds

    void Start() override;
    void OnTriggerEnter(Collider& other) override;

private:
    Routine LoadScene();
    Task<> Fade(float target) const;
};

// Keeps its object at the place of another one.
class CopyTransform : public Component {
public:
    Ref<Transform> copy;

    void Update() override;
};

class FaceCamera : public Component {
public:
    void Start() override;
    void Update() override;

private:
    Ref<Transform> cameraTransform;
};

// Shows the name of the clip that the animator on the same object plays.
class DisplayAnimationName : public Component {
public:
    Ref<Text> currentAnimationText;

    void Start() override { cachedAnimator = GetComponent<Animator>(); }
    void Update() override;

private:
    Ref<Animator> cachedAnimator;
};

class DisplayMaterialName : public Component {
public:
    Ref<Renderer> mesh;
    Ref<Text> materialText;

    void Start() override;
};

// Limits the frame rate while `limit` is true.
class LimitFramerate : public Component {
public:
    bool limit = true;
    int framerate = 15;  // frames a second

    void Wake() override;
    void Update() override;

private:
    int defaultTargetFramerate = 0;
};

}  // namespace game::Ombrevo::Kestrune
