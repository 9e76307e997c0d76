#pragma once

// No scene of the game has any of these.

#include "engine/anim/Animator.h"
#include "weapons/hud/Element.h"

namespace game::Ombrevo::Kestrune {

class InteractorBehaviour;

// A number that turns red as it runs out.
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

// Says what the player could do with what he stands before.
class TextInteraction : public Element {
public:
    Ref<Text> textToModify;
    std::string stateName = "Visible";  // a bool of the animator beside it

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

// The keys, or how to see them.
class TextTutorial : public ElementText {
public:
    Ref<Text> prompt, tutorial;

    void Wake() override;

protected:
    void Tick() override;
};

}  // namespace game::Ombrevo::Kestrune
