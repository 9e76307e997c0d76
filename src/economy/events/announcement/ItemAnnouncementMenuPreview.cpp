#include "economy/events/announcement/ItemAnnouncementMenuPreview.h"

#include "economy/events/announcement/ItemAnnouncementEventHandler.h"
#include "engine/base/Clock.h"

namespace game::Logic::AnnouncementEvent::UI {

const DatedEvent* ItemAnnouncementMenuPreview::GetEvent() const { return ItemAnnouncementEventHandler::Instance(); }

void ItemAnnouncementMenuPreview::SetStatusText(const std::string& text) {
    _isMenu ? BlackFridayMenuPreview::SetStatusText(text) : void(_statusWriting->text = text);
}

void ItemAnnouncementMenuPreview::SetTimeText(const std::string& text) {
    _isMenu ? BlackFridayMenuPreview::SetTimeText(text) : void(_timeWriting->text = text);
}

void ItemAnnouncementMenuPreview::Update() {
    const double now = Time().RealNow();
    if (_completed) return;
    if (now - _lastUpdateTime > 1) {
        _lastUpdateTime = now;
        RedrawStatusText();
        RedrawTimeText();
    }
    if (now - _lastCheckTime <= _checkInterval) return;
    _lastCheckTime = now;
    if (!IsEventEnded()) return;
    if (_isMenu) return Remove();
    _completed = true;
    _waitingInfo->SetActive(false);
    _finishedInfo->SetActive(true);
    OnEventCompleted->Raise();
}

}  // namespace game::Logic::AnnouncementEvent::UI
