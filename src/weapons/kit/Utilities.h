#pragma once

// No scene of the game has any of these.

#include "engine/anim/Animator.h"
#include "engine/base/Routine.h"
#include "engine/render/Renderer.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"

// Small helpers of the weapon kit.
namespace game::Ombrevo::Kestrune {

// Leads whoever walks into it to another scene, behind a screen that fades in and out.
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

// Is always where another one is.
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

// Shows which clip its animator plays.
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

// Draws fewer frames while it is on.
class LimitFramerate : public Component {
public:
    bool limit = true;
    int framerate = 15;  // a second

    void Wake() override;
    void Update() override;

private:
    int defaultTargetFramerate = 0;
};

}  // namespace game::Ombrevo::Kestrune
