#pragma once

#include <optional>
#include <string>

#include "content/ConnectServerScreen.h"
#include "content/ContentPresets.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

// A shared save in the list. The player adds it to his own saves, for coins if it contains things that are sold.
class CloudObject : public Component {
public:
    Ref<Image> image;
    Ref<Text> presetName, addForCoinsTxt, moderationStatusTxt;
    Ref<GameObject> frame;                         // shown if the player has this save
    Ref<GameObject> addButton, addButtonForCoins;  // shown if the player may add it, for nothing or for coins
    Ref<CanvasRect> nameTxtRect, nameMask;
    Ref<ConnectServerScreen> connectScreen;

    SaveData loadedData;
    bool moderated = false;

    int Price() const { return _price; }  // coins
    void LoadData(const Veltro::Server::API::ContentInfoPreset& row);
    void SetImageSprite(SpriteRef sprite);  // null: the picture could not be loaded
    void OnAddButtonClick();
    void AddToGame();
    void ShowAdded(bool added) const;
    void OnApprove(const std::optional<std::string>& answer);
    void OnDelete(const std::optional<std::string>& answer);

    void Start() override;

private:
    int FindPrice() const;
    void MoveName();

    int _price = 0;
    float dif = 0;  // canvas units by which the name is longer than its window
};

}  // namespace game
