#pragma once

// No scene of the game has any of these components.

#include "engine/anim/Animator.h"
#include "weapons/hud/Element.h"

namespace game::Ombrevo::Kestrune {

class InteractorBehaviour;

// Shows a number that turns red when little is left.
class TextCount : public ElementText {
public:
    bool updateColor = true;
    float emptySpeed = 1.5f;
    Color emptyColor{1, 0, 0};

protected:
    void Show(int current, int total);
};

class TextAmmunitionCurrent : public TextCount {
protected:
    void Tick() override;
};

class TextAmmunitionTotal : public ElementText {
protected:
    void Tick() override;
};

class TextGrenadesCurrent : public TextCount {
protected:
    void Tick() override;
};

// Tells what the player can do with the thing in front of him.
class TextInteraction : public Element {
public:
    Ref<Text> textToModify;
    std::string stateName = "Visible";  // parameter of the animator on the same object

    void Wake() override;

protected:
    void Tick() override;

private:
    Ref<Animator> animator;
    Ref<InteractorBehaviour> interactorBehaviour;
};

class TextMouseLock : public ElementText {
protected:
    void Tick() override;
};

class TextTimescale : public ElementText {
protected:
    void Tick() override;
};

// Shows the list of keys, or a prompt that tells how to open it.
class TextTutorial : public ElementText {
public:
    Ref<Text> prompt, tutorial;

    void Wake() override;

protected:
    void Tick() override;
};

}  // namespace game::Ombrevo::Kestrune
