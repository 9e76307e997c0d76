#pragma once

#include <cstdint>

namespace game {

// The layers of objects. Collisions, queries, cameras and lights choose things by their layers.
namespace Layer {
inline constexpr int Default = 0;          // ground, ceilings, walls and other still scenery; the train
inline constexpr int IgnoreRaycast = 2;    // left-over debris; default rays skip it
inline constexpr int UI = 5;               // canvas objects
inline constexpr int Local = 6;            // the whole avatar of every other player in a room
inline constexpr int Interactable = 7;     // things that the player uses by walking up to them
inline constexpr int Obstacle = 8;         // solid things that stop laser beams and that AI drivers steer round
inline constexpr int PlayerParts = 9;      // arms, held weapon and hit boxes of this device's player
inline constexpr int Character = 10;       // this device's player: root and body, offline and in a room
inline constexpr int ActorReach = 11;      // zones round actors that tell whom their arms reach; only bodies meet them
inline constexpr int RocketShell = 12;     // rockets that stick to things; only the crosshair finds them
inline constexpr int TrailerHitch = 14;    // hitch zones of trailers
inline constexpr int AllyShots = 15;       // shots of the player, allies and drones
inline constexpr int Socket = 16;          // snap sockets of the online building kit
inline constexpr int Buildings = 18;       // a building part while it is being carried
inline constexpr int Enemy = 19;           // enemies, Vorlims, animals, flying enemies, bots, AI gunmen
inline constexpr int GravyGunObject = 20;  // everything else that can be grabbed
inline constexpr int Ragdoll = 21;         // ragdoll bones; models of the music figures
inline constexpr int Allies = 22;          // unused; iron hands search this layer, too
inline constexpr int FireField = 23;       // burning patches and small free-standing flames
inline constexpr int Puddle = 24;          // water puddles
inline constexpr int Wall = 25;            // the shield bubble; in space maps all that new ships keep clear of
inline constexpr int EnemyShots = 26;      // shots of enemies
inline constexpr int Garbage = 27;         // wreck parts and other things that saved compositions leave out
inline constexpr int Ship = 28;            // space ships
inline constexpr int LightningBall = 29;   // lightning balls

// Combines layers into bits, for queries and cameras.
template <class... Layers> constexpr uint32_t Mask(Layers... layers) { return ((1u << layers) | ...); }

// Layers on which props, people and monsters can be hit. Actors that lie on the ground are hit at their limbs
// (Ragdoll).
inline constexpr uint32_t Bodies = Mask(GravyGunObject, Enemy, Ragdoll);
constexpr bool IsBody(int layer) { return Bodies >> layer & 1; }
}  // namespace Layer

// Sets which layers pass through each other in the current world.
void SetUpCollisionLayers();

}  // namespace game
