#pragma once

#include <optional>
#include <string>

#include "content/ConnectServerScreen.h"
#include "content/ContentPresets.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

// Something that was shared, in the list: the player adds it to his own saves, for coins if it holds things that are
// sold.
class CloudObject : public Component {
public:
    Ref<Image> image;
    Ref<Text> presetName, addForCoinsTxt, moderationStatusTxt;
    Ref<GameObject> frame;                         // he has it
    Ref<GameObject> addButton, addButtonForCoins;  // or may add it
    Ref<CanvasRect> nameTxtRect, nameMask;
    Ref<ConnectServerScreen> connectScreen;

    SaveData loadedData;
    bool moderated = false;

    int Price() const { return _price; }  // coins
    void LoadData(const Veltro::Server::API::ContentInfoPreset& row);
    void SetImageSprite(SpriteRef sprite);  // null: it could not be had
    void OnAddButtonClick();
    void AddToGame();
    void ShowAdded(bool added) const;
    void OnApprove(const std::optional<std::string>& answer);
    void OnDelete(const std::optional<std::string>& answer);

private:
    int FindPrice() const;
    void MoveName();

    int _price = 0;
    float dif = 0;  // how much longer the name is than its window
};

}  // namespace game
