#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/render/Texture.h"

namespace game::TarnwickOnline {

enum class ToiletCharacterPartType { Toilets, Colors, Heads, Accessories, Platforms, Arms, Systems };
enum class AgentCharacterPartType { Bodies, Heads, Accessories, Systems, Weapons };

// A part that a character can have.
template <class T> struct CharacterPartPreset {
    std::string Name = {};
    int Id = 0;  // stored in files; -1: no part
    SpriteRef Icon = {};
    engine::Color Color = engine::Color::Clear;  // only for parts of the type Colors
    bool IsAd = false;                           // not used: no part costs an ad
    T Type{};
};
using ToiletsPartsPreset = CharacterPartPreset<ToiletCharacterPartType>;
using AgentsPartsPreset = CharacterPartPreset<AgentCharacterPartType>;

// All parts for characters that the player makes. A new character has the first part of each type. For toilets, colours
// and heads, index and number are the same; the other types of toilet parts begin with "no part", so that their index
// is one higher.
class ModEditorConfiguration {
public:
    std::vector<ToiletsPartsPreset> Toilets;
    std::vector<AgentsPartsPreset> Agents;

    static const ModEditorConfiguration& Data();

    std::vector<ToiletsPartsPreset> GetToiletsParts(ToiletCharacterPartType type) const;
    std::vector<AgentsPartsPreset> GetAgentParts(AgentCharacterPartType type) const;
};

}  // namespace game::TarnwickOnline
