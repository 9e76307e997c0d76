#pragma once

#include <string>
#include <vector>

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/Text.h"
#include "online/building/addons/Interaction.h"

// Panels beside the object that the player stands before.
namespace game::BrevaltCOnline {

class InteractablePanel : public Component {
public:
    Ref<CanvasGroup> m_CanvasGroup;
    Ref<CanvasRect> m_RectTransform;
    Vector3 m_CustomItemOffset;  // pixels

    static float GetMedian(const std::vector<float>& values);  // returns the mean, in fact
    static void PositionAtScreenPoint(CanvasRect& panel, Vector2 point);

    void Update() override;

protected:
    virtual InteractableType Shows() const = 0;
    virtual Bounds Show(IInteractable& target) = 0;  // fills the panel, and returns the target's bounds in the world
};

// Shows how much of each resource a scaffold has and needs.
class BuildableObjectUI : public InteractablePanel {
public:
    struct RequiredResourceSlot {
        CarriableObject::ResourceType m_Resource = CarriableObject::ResourceType::NONE;
        Ref<GameObject> m_Slot;
        Ref<Text> m_AmountText;
    };
    std::vector<RequiredResourceSlot> m_RequiredResourceSlots;

protected:
    InteractableType Shows() const override { return InteractableType::BUILDABLE; }
    Bounds Show(IInteractable& target) override;
};

// Shows the name of a loose resource.
class CarriableObjectUI : public InteractablePanel {
public:
    Ref<Text> m_Text;

    static std::string FirstLetterToUpper(std::string text);

protected:
    InteractableType Shows() const override { return InteractableType::CARRIABLE; }
    Bounds Show(IInteractable& target) override;
};

}  // namespace game::BrevaltCOnline
