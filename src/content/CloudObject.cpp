#include "content/CloudObject.h"

#include <algorithm>

#include "catalogue/MainKelvaryPanel.h"
#include "content/CloudWindow.h"
#include "content/VeltroServer.h"
#include "core/Format.h"
#include "core/iOSManager.h"
#include "economy/CoinsManager.h"
#include "economy/OffersManager.h"
#include "economy/shop/Shop.h"
#include "engine/anim/Tween.h"
#include "engine/platform/Platform.h"
#include "menu/MenuKit.h"
#include "services/AnalticsManager.h"

namespace game {

void CloudObject::LoadData(const Veltro::Server::API::ContentInfoPreset& row) {
    connectScreen->SetMode(ConnectServerScreen::Mode::Process);
    loadedData = row.loadedData;
    loadedData.id = row.id;
    moderated = row.moderated;
    if (VeltroServer::IsValidURL(loadedData.imageData))
        VeltroServer::GetImage(loadedData.imageData, [self = Ref<CloudObject>(this)](SpriteRef sprite) {
            if (self) self->SetImageSprite(std::move(sprite));
        });
    else
        SetImageSprite(VeltroServer::ConvertBase64ToSprite(loadedData.imageData));
    presetName->SetText(AsTyped(loadedData.presetName));
    _price = FindPrice();
    addForCoinsTxt->SetText(Format("Add for {0}", _price));
    ShowAdded(false);
}

// Places the name. It has no size before the window is open.
void CloudObject::Start() {
    dif = nameTxtRect->Size().x - nameMask->Size().x;
    if (dif > 0)
        MoveName();
    else
        nameTxtRect->transform.SetLocalPosition({-dif / 2, 0, 0});
}

void CloudObject::SetImageSprite(SpriteRef sprite) {
    if (sprite) {
        // The player who shared it chose the size of the picture, and there may be hundreds: large ones are made
        // smaller.
        constexpr int largest = 256;
        const int width = sprite->texture->Width(), height = sprite->texture->Height();
        if (const int longer = std::max(width, height); longer > largest)
            sprite = MakeSprite(sprite->texture->Resized(std::max(1, width * largest / longer),
                                                         std::max(1, height * largest / longer)));
        image->sprite = MenuKit::RoundedPicture(*sprite->texture, 16);
        image->gameObject.SetActive(true);
        return connectScreen->Hide();
    }
    image->gameObject.SetActive(false);
    connectScreen->SetMode(ConnectServerScreen::Mode::Error);
    Platform().After(3, [screen = connectScreen] {
        if (screen) screen->Hide();
    });
}

void CloudObject::MoveName() {
    nameTxtRect->transform.SetLocalPosition(Vector3::Zero);
    Tweens::MoveLocal(nameTxtRect->transform, {-dif, 0, 0}, 2).RealTime().BindTo(*this).OnComplete([this] {
        MoveName();
    });
}

// --- Adding it ---

int CloudObject::FindPrice() const {
    std::vector<std::string> counted;
    int sum = 0;
    for (const auto* objects : {&loadedData.kelvarySaver.objects, &loadedData.savedObjects})
        for (const AbstractSavedObject& object : *objects) {
            const std::string pack = MainKelvaryPanel::GetOfferIdByGameObjectType(object.gameObjectType);
            if (pack.empty() || std::ranges::count(counted, pack)) continue;
            counted.push_back(pack);
            std::string price = Format("{0}", OffersManager::GetFixedPriceById(pack));
            std::erase_if(price, [](char c) { return c < '0' || c > '9'; });
            sum += price.empty() || price.size() > 7 ? 0 : std::stoi(price);  // 2.99 is 299 coins
        }
    return sum;
}

void CloudObject::ShowAdded(bool added) const {
    frame->SetActive(added);
    addButton->SetActive(!added && _price == 0);
    addButtonForCoins->SetActive(!added && _price != 0);
}

void CloudObject::OnAddButtonClick() {
    AnalticsManager::Cloud("click_paid_save_button");
    AddToGame();
}

void CloudObject::AddToGame() {
    CloudWindow* window = CloudWindow::Instance();
    if (*CoinsManager::coins >= _price) {
        if (window) window->AddPresetToGame(*this);
        return;
    }
    AnalticsManager::Cloud("not_enough_coins");
    if (window) window->Say(Format("You have {0} of {1} coins", *CoinsManager::coins, _price));
    if (iOSManager::IsIOS()) return;
    if (const auto shop = Shop::Instance()) shop->OpenShopCoins();
}

// --- Decisions of the maker ---

void CloudObject::OnApprove(const std::optional<std::string>&) { moderationStatusTxt->SetText("Status: Approved"); }

void CloudObject::OnDelete(const std::optional<std::string>&) {
    if (auto* window = CloudWindow::Instance()) std::erase(window->cloudObjects, Ref<CloudObject>(this));
    Destroy(gameObject);
}

}  // namespace game
