#pragma once

#include <vector>

#include "actors/kinds/CharacterPartsCategory.h"
#include "catalogue/SavedCharacter.h"
#include "core/ActorTypes.h"
#include "engine/base/Component.h"

namespace engine {
class SpriteRenderer;
}

namespace game {

class CombatActorBase;

// A character that the player has built from parts. Its template has all variants of all parts, and BuildCharacter
// shows the chosen ones. Records may come from other players: a variant that does not exist is ignored.
class CompositeCharacter : public Component {
public:
    // A body below the head.
    struct Body {
        struct BodyScoket {
            Ref<Transform> socket;
            CharacterPartsCategoryType categoryType = CharacterPartsCategoryType::Toilets;
        };

        Ref<Transform> body, rootBone;
        Ref<Animator> animator;
        std::vector<BodyScoket> bodyScokets;  // sockets for the parts of each kind
    };

    // --- Designer's values ---
    std::vector<CharacterPartsCategory> categories;  // for a toilet, the kind Toilets and then Colors must come first
    std::vector<Body> bodies;
    float height = 0;  // metres that a platform raises a toilet
    Ref<GameObject> redVirusFx, blueVirusFx;
    Ref<Transform> ropePoint;
    Ref<SpriteRenderer> vorlimImage;  // shows the face of a picture monster

    SavedCharacter savedCharacter;  // the record that was built last
    bool Initialized = false;       // the character has been built once

    void BuildCharacter(const SavedCharacter& saved);
    void UpdateBody(int number);
    void SetHeight();
    GameObject* GetVirusFx(TypeOfActor type) const;

    // Builds the character from the record and sets its side; in a room on all devices. Does nothing for actors that
    // aren't built from parts.
    static void Build(CombatActorBase& actor, const SavedCharacter& saved);

    // Called on the other devices of a room, with the record of the player who placed the character.
    void ShowRecord(const std::string& text);
    static MethodTable Methods();

    void Wake() override;

private:
    void BuildWithSide(const SavedCharacter& saved);
    CharacterPartsCategory* Find(CharacterPartsCategoryType type);
    const CategoriObject* Selected(CharacterPartsCategoryType type, int shift = 0);
    void Paint(bool tints);
    void ShowFace();

    Ref<CombatActorBase> actor;
    float frameWidth = 0;  // metres, of the frame round the face of a picture monster; 0 until it has got a face
};

}  // namespace game
