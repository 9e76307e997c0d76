#include "online/vehicles/resources/ResourceContainer.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/Clock.h"

namespace game::TarnwickOnline {

static bool Same(float a, float b) {
    return std::abs(a - b) <
           std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
}

bool ResourceContainer::IsFull() const { return Same(currentAmount, capacity); }
bool ResourceContainer::IsEmpty() const { return Same(currentAmount, 0); }

void ResourceContainer::Wake() { currentAmount = std::clamp(startAmount, 0.0f, capacity); }

void ResourceContainer::AddRemove(float amount) {
    const float sum = currentAmount + amount;
    if (sum >= capacity && !IsFull()) OnFilled();
    if (sum <= 0 && !IsEmpty()) OnEmpty();
    currentAmount = std::clamp(sum, 0.0f, capacity);
}

bool ResourceContainer::CanAddRemove(float amount) const {
    return !pausing && (amount <= 0 || capacity - currentAmount >= amount) &&
           (amount >= 0 || currentAmount + amount >= 0);
}

void ResourceContainer::Fill() {
    if (pausing) return;
    currentAmount = capacity;
    OnFilled();
}

void ResourceContainer::Empty() {
    if (pausing) return;
    currentAmount = 0;
    OnEmpty();
}

void ResourceContainer::OnFilled() {
    onFilled();
    Pause(filledPause);
}

void ResourceContainer::OnEmpty() {
    onEmpty();
    Pause(emptiedPause);
}

void ResourceContainer::Pause(float seconds) {
    if (seconds <= 0) return;
    pausing = true;
    pauseEnd = Time().Now() + seconds;
}

void ResourceContainer::Update() {
    if (!pausing) return AddRemove(changeRate * Time().Delta());
    if (Time().Now() < pauseEnd) return;
    pausing = false;
    if (IsEmpty() && fillToCapacityAfterEmptiedPause)
        Fill();
    else if (IsFull() && emptyAfterFilledPause)
        Empty();
}

// --- Uses ---

float ResourceHandler::Change(int times) const {
    return unitResourceChange * float(times) * (perSecond ? Time().Delta() : 1);
}

bool ResourceHandler::Ready(int numResourceChanges) const {
    if (!resourceContainer) return true;
    const float change = Change(numResourceChanges);
    if (setEmptyWhenInsufficient && unitResourceChange < 0 && !resourceContainer->HasAmount(-change))
        resourceContainer->Empty();
    return resourceContainer->CanAddRemove(change);
}

void ResourceHandler::Implement(int numResourceChanges) const {
    if (resourceContainer) resourceContainer->AddRemove(Change(numResourceChanges));
}

}  // namespace game::TarnwickOnline
