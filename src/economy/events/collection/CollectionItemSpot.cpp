#include "economy/events/collection/CollectionItemSpot.h"

#include "catalogue/ItemPicture.h"
#include "economy/events/collection/CollectionsItemFoundPopup.h"
#include "engine/anim/Tween.h"
#include "engine/base/EnumNames.h"
#include "engine/physics/Collider.h"
#include "player/LocalPlayer.h"

namespace game {

void CollectionItemSpot::Start() {
    _objectType = EnumFromName<GameObjectType>(_itemName).value_or(GameObjectType::None);
    _sprite = ItemPicture::Of(_objectType);
    _itemIcon->sprite = _sprite;
}

void CollectionItemSpot::OnTriggerStay(Collider& other) {
    CollectionsItemFoundPopup* popup = CollectionsItemFoundPopup::Instance();
    if (_isCollected || !popup || !LocalPlayer::Is(other) || LocalPlayer::Instance()->IsAway()) return;
    popup->Show(_objectType, _sprite);
    _isCollected = true;
    Hide();
}

void CollectionItemSpot::Hide() {
    Tweens::Scale(transform, 0, 0.25f).OnComplete([this] { gameObject.SetActive(false); });
}

}  // namespace game
