#pragma once

// No scene of the game has any of these components.

#include <string>
#include <vector>

#include "core/iOSManager.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Image.h"
#include "player/iOSConfiguration.h"

namespace game {

// Parts that look different in the edition for iOS (see iOSManager). In the other edition they leave their objects
// alone, unless their comment says otherwise.

// Shows the health display of the current edition. Works in both.
class iOS_UI_HealthPanel : public Component {
public:
    Ref<GameObject> _androidHealth, _iosHealth;

    void OnEnable() override;
};

// Hides its object in the other edition.
class iOS_DestroyIfAndroid : public Component {
public:
    void OnEnable() override;
};

// Reorders the children once; with `setOrderOnUpdate` every frame, and then in both editions.
class iOS_UI_ChangeOrder : public Component {
public:
    int _startFrom = 0;
    std::vector<int> _itemsOrder;  // the new index of each child
    bool _dontChangeLastItem = false;
    bool _changeOrderForThisTransform = false;  // moves this object itself
    int _targetIndex = 0;
    bool setOrderOnUpdate = false;

    void OnEnable() override;
    void Update() override;

private:
    void Sort();

    bool _used = false;
};

class iOS_UI_ChangeText : public Component {
public:
    std::string _text;

    void OnEnable() override;
};

// Changes the colour of the object's image, or of its text if it has no image.
class iOS_UI_ChangeColor : public Component {
public:
    iOSConfiguration::UIColor _color = iOSConfiguration::UIColor::Main;

    void OnEnable() override;
};

// Changes the picture of the object's image, or of its sprite in the world if it has no image.
class iOS_UI_ChangeSprite : public Component {
public:
    iOSManager::SpriteResourceType _sprite = iOSManager::SpriteResourceType::None;
    bool changeSpriteByGameObjectType = false;  // in an item of the catalogue: uses the item's own picture
    bool onlySingleMode = false;                // has no effect in rooms

    void OnEnable() override;
};

class ios_ChangeSprite : public Component {
public:
    Ref<Image> _image;
    SpriteRef _sprite;

    void Start() override;
};

class iOS_UI_SettingsPanel : public Component {
public:
    void OnEnable() override;
};

class iOS_UI_WeaponPanel : public Component {
public:
    Ref<Image> _gravyGunHolder, _weaponHolder, _toolHolder;

    void OnEnable() override;
};

// Plays another sound when SetAudio is called.
class iOS_Sounds_ChangeAudio : public Component {
public:
    AudioClipRef _audio;
    float _volume = 1;

    void SetAudio();
};

class iOS_Weapon_ChangeMaterials : public Component {
public:
    struct RendererPreset {
        Ref<engine::Renderer> Renderer;
        std::vector<MaterialRef> Materials;
    };
    std::vector<RendererPreset> _materials;

    void OnEnable() override;

private:
    bool _used = false;
};

}  // namespace game
