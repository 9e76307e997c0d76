/*
 * Lets the player find, pick up, carry and drop loose resources. On each frame the
 * InteractionController picks the interactable closest to its forward direction and raises an
 * event when the key is pressed. The CarriableController listens to that event, chooses a free
 * slot and has the object attach itself there. Its list of carried objects works as a stack, and
 * the length of that list decides which slot comes next.
 */
#include "online/building/addons/Interaction.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Renderer.h"

namespace game::BrevaltCOnline {

// --- The object that the player stands before ---

void InteractionController::Update() {
    // The search comes first, so that the key acts on this frame's target.
    CheckForInteractables();
    HandleInput();
}

void InteractionController::CheckForInteractables() {
    m_Interactable = {};
    // Starting at the threshold makes it an exclusive limit: at 45, an object at 45 degrees is
    // ignored. With objects at 30, 10 and 20 degrees, the one at 10 wins.
    float best = m_InteractionAngleThreshold;
    for (Collider* collider : Physics().OverlapSphere(transform.Position(), m_InteractionRange, m_InteractionLayer)) {
        // The collider may sit on a child of the interactable object.
        auto* found = collider->GetComponentInParent<IInteractable>();
        if (!found) continue;
        // Each interactable must also be a Component, or this cast throws.
        const Vector3 place = dynamic_cast<Component&>(*found).transform.Position();
        const float angle = Vector3::Angle(transform.Forward(), place - transform.Position());
        if (angle >= best) continue;
        best = angle;
        m_Interactable = Ref<IInteractable>(found);
    }
}

void InteractionController::HandleInput() {
    if (m_Interactable && Input().Pressed(m_InteractionKey)) OnInteractedEvent(m_Interactable.Get());
}

// --- Loose resources ---

void CarriableObject::Wake() {
    m_Rigidbody = GetComponent<Body>();
    m_Collider = GetComponent<Collider>();
}

Bounds CarriableObject::MeshBounds() const {
    const auto* looks = GetComponent<Renderer>();
    // Without a renderer the bounds have no size and lie at the object's position.
    return looks ? looks->GetBounds() : Bounds{transform.Position(), {}};
}

// Physics is switched off before the object is attached, so that it follows the slot and does not
// push against its carrier.
void CarriableObject::PickUp(const CarriableType& slot) {
    if (m_Rigidbody) m_Rigidbody->SetKinematic(true);
    if (m_Collider) m_Collider->SetEnabled(false);
    CarriedBy = slot.Parent;
    IsCarried = true;
    transform.SetParent(slot.Parent.Get(), false);
    transform.SetLocalPose(slot.OffsetPosition, Quaternion::Euler(slot.OffsetRotation));
}

void CarriableObject::Drop(Vector3 velocity) {
    transform.SetParent(nullptr);
    CarriedBy = {};
    IsCarried = false;
    if (m_Collider) m_Collider->SetEnabled(true);
    if (!m_Rigidbody) return;
    m_Rigidbody->SetKinematic(false);
    // Adds to the velocity that the body already has. The body is made dynamic first, so that it
    // can move by itself again.
    m_Rigidbody->SetVelocity(m_Rigidbody->Velocity() + velocity);
}

// --- The resources that the player carries ---

void CarriableController::Start() {
    // Subscribes only if an InteractionController exists by now; there is no later attempt.
    if (const auto interaction = InteractionController::Instance())
        interaction->OnInteractedEvent.Add(*this, &CarriableController::OnInteracted);
}

void CarriableController::Update() {
    if (CarriableCount() > 0 && Input().Pressed(m_DropKey)) Drop(m_DropForce);
}

CarriableController::ResourceType CarriableController::CurrentType() const {
    return m_CurrentCarriables.empty() || !m_CurrentCarriables.front() ? ResourceType::NONE
                                                                       : m_CurrentCarriables.front()->m_CarriableType;
}

// Returns the first entry for the type, or null. The pointer is into m_Carriables and is valid
// only until that list changes.
const CarriableController::CarriableSettings* CarriableController::SettingsOf(ResourceType type) const {
    const auto found = std::ranges::find(m_Carriables, type, &CarriableSettings::ResourceType);
    return found == m_Carriables.end() ? nullptr : &*found;
}

// Goes by the templates in the slots, whereas GetNextPosition goes by the ResourceType of the
// settings. A resource needs both to be picked up.
bool CarriableController::IsPickable(const CarriableObject& object) const {
    const auto takes = [&](const CarriableObject::CarriableType& slot) {
        return slot.CarriableObject && slot.CarriableObject->m_CarriableType == object.m_CarriableType;
    };
    return std::ranges::any_of(m_Carriables, [&](const CarriableSettings& settings) {
        return std::ranges::any_of(settings.CarriableTypes, takes);
    });
}

bool CarriableController::IsFull(const CarriableObject& object) const {
    // Also true for a type that has no settings at all.
    return !GetNextPosition(object.m_CarriableType);
}

const CarriableObject::CarriableType* CarriableController::GetNextPosition(ResourceType type) const {
    const CarriableSettings* settings = SettingsOf(type);
    // The number carried is the index of the next slot: with 3 slots, 2 carried gives the last
    // one, and 3 carried gives null.
    const size_t next = m_CurrentCarriables.size();
    return settings && next < settings->CarriableTypes.size() ? &settings->CarriableTypes[next] : nullptr;
}

void CarriableController::OnInteracted(IInteractable* target) {
    auto* object = dynamic_cast<CarriableObject*>(target);
    if (!object || object->IsCarried || object->GetInteractableType() != InteractableType::CARRIABLE) return;
    // Destroyed objects must go first, since the count picks the slot and the front entry tells
    // the kind.
    std::erase_if(m_CurrentCarriables, [](const Ref<CarriableObject>& carried) { return !carried; });
    const bool otherKind = CarriableCount() > 0 && CurrentType() != object->m_CarriableType;
    if (otherKind || !IsPickable(*object)) return;
    const auto* slot = GetNextPosition(object->m_CarriableType);
    if (!slot) return;
    object->PickUp(*slot);
    m_CurrentCarriables.emplace_back(object);
}

// Lets go of the newest object, which frees the last slot filled. A force of 10 gives a velocity
// of 1 up and 10 forward, turned with the player.
void CarriableController::Drop(float force) {
    if (m_CurrentCarriables.empty()) return;
    const Ref<CarriableObject> top = m_CurrentCarriables.back();
    m_CurrentCarriables.pop_back();
    if (top) top->Drop(transform.Rotation() * (Vector3::Up + Vector3::Forward * force));
}

// The object must not be null. It leaves the list before it is destroyed, so the count is right at
// once.
void CarriableController::Remove(CarriableObject* object) {
    std::erase_if(m_CurrentCarriables, [object](const Ref<CarriableObject>& carried) { return carried == object; });
    Destroy(object->gameObject);
}

}  // namespace game::BrevaltCOnline
