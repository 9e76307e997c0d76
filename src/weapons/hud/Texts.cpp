/*
 * Refreshes texts every frame from the character, the weapon or the clock. Current ammunition and
 * grenades share one method for number and colour. The interaction display also drives an animator
 * parameter, and the tutorial display switches whole objects on and off.
 */
#include "weapons/hud/Texts.h"

#include <algorithm>
#include <cctype>

#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/math/NumberFormat.h"
#include "weapons/CharacterBehaviour.h"
#include "weapons/WeaponBehaviour.h"
#include "weapons/kit/Interaction.h"

namespace game::Ombrevo::Kestrune {

// 1000 itself is still written as a number, 1001 is not: the current count then goes blank and the
// total becomes ∞.
static constexpr int endless = 1000;  // a larger count isn't shown as a number

// The share that is left, times emptySpeed, blends from emptyColor to white. With the default 1.5,
// 10 of 30 gives 0.5, half way, and 20 of 30 already gives 1, plain white. A total of zero or less
// counts as empty, which also avoids a division by zero.
void TextCount::Show(int current, int total) {
    if (!textMesh) return;
    textMesh->SetText(std::to_string(current));
    if (updateColor)
        textMesh->color = Color::Lerp(emptyColor, Color::White,
                                      Math::Clamp01(total > 0 ? float(current) / float(total) * emptySpeed : 0));
}

void TextAmmunitionCurrent::Tick() {
    if (!equippedWeaponBehaviour) return;
    const int current = equippedWeaponBehaviour->GetAmmunitionCurrent();
    if (current <= endless)
        Show(current, equippedWeaponBehaviour->GetAmmunitionTotal());
    else if (textMesh)
        textMesh->SetText("");
}

void TextAmmunitionTotal::Tick() {
    if (!equippedWeaponBehaviour || !textMesh) return;
    const int total = equippedWeaponBehaviour->GetAmmunitionTotal();
    textMesh->SetText(total > endless ? "∞" : std::to_string(total));
}

void TextGrenadesCurrent::Tick() {
    Show(characterBehaviour->GetGrenadesCurrent(), characterBehaviour->GetGrenadesTotal());
}

void TextInteraction::Wake() {
    Element::Wake();
    animator = GetComponent<Animator>();
}

void TextInteraction::Tick() {
    // Looked up here and tried again every frame until the character has one.
    if (!interactorBehaviour) interactorBehaviour = characterBehaviour->GetComponentInChildren<InteractorBehaviour>();
    if (!interactorBehaviour || !interactorBehaviour->CanInteract()) return;
    const Interactable* reached = interactorBehaviour->GetInteractable();
    // Comes before the return below, so that the parameter also goes false when nothing is in
    // reach. The text then keeps its last words.
    if (animator) animator->SetBool(stateName, reached != nullptr);
    if (!reached || !textToModify) return;
    std::string text = reached->GetInteractionText();
    // The unsigned char matters: toupper is undefined for most negative values, which a plain char
    // can have. It works byte by byte, so it can't raise letters that take several bytes.
    std::ranges::transform(text, text.begin(), [](unsigned char letter) { return char(std::toupper(letter)); });
    textToModify->SetText(text);
}

void TextMouseLock::Tick() {
    if (textMesh) textMesh->SetText(characterBehaviour->IsCursorLocked() ? "Cursor Locked" : "Cursor Unlocked");
}

void TextTimescale::Tick() {
    if (textMesh) textMesh->SetText("Timescale : " + FormatNumber(Time().Scale(), "0.#######"));
}

static void ShowOneOf(const Ref<Text>& shown, const Ref<Text>& hidden) {
    if (shown) shown->gameObject.SetActive(true);
    if (hidden) hidden->gameObject.SetActive(false);
}

void TextTutorial::Wake() {
    ElementText::Wake();
    // Chooses the prompt now, so that the two texts don't show together before the first Tick.
    ShowOneOf(prompt, tutorial);
}

void TextTutorial::Tick() {
    characterBehaviour->IsTutorialTextVisible() ? ShowOneOf(tutorial, prompt) : ShowOneOf(prompt, tutorial);
}

}  // namespace game::Ombrevo::Kestrune
