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

// A character that the player put together from parts. Its template carries all variants of all parts; building shows
// the chosen ones. Records come from other players, too: a variant that does not exist is no choice.
class CompositeCharacter : public Component {
public:
    // One way to be built below the head.
    struct Body {
        struct BodyScoket {
            Ref<Transform> socket;
            CharacterPartsCategoryType categoryType = CharacterPartsCategoryType::Toilets;
        };

        Ref<Transform> body, rootBone;
        Ref<Animator> animator;
        std::vector<BodyScoket> bodyScokets;  // where the parts of each kind sit on it
    };

    // --- Designer's values ---
    std::vector<CharacterPartsCategory> categories;  // of a toilet, the toilets and then the colours come first
    std::vector<Body> bodies;
    float height = 0;  // metres that a toilet gains on a platform
    Ref<GameObject> redVirusFx, blueVirusFx;
    Ref<Transform> ropePoint;
    Ref<SpriteRenderer> vorlimImage;  // the face of a picture monster

    SavedCharacter savedCharacter;  // as it was built last
    bool Initialized = false;       // all parts are in place

    void BuildCharacter(const SavedCharacter& saved);
    void UpdateBody(int number);
    void SetHeight();
    GameObject* GetVirusFx(TypeOfActor type) const;

    // Makes a character of parts what the record says, with its side, in a room for everybody. Others have no such
    // parts and stay as they are.
    static void Build(CombatActorBase& actor, const SavedCharacter& saved);

    // In a room: the record of the player who placed it.
    void ShowRecord(const std::string& text);
    static MethodTable Methods();

    void Wake() override;

private:
    void BuildWithSide(const SavedCharacter& saved);
    CharacterPartsCategory* Find(CharacterPartsCategoryType type);
    const CategoriObject* Selected(CharacterPartsCategoryType type, int shift = 0);
    void Paint();
    void ShowFace();

    Ref<CombatActorBase> actor;
    int currentBody = -1;
};

}  // namespace game
