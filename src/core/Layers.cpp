#include "core/Layers.h"

#include "engine/physics/FeltLayers.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

void SetUpCollisionLayers() {
    Physics().SetLayersCollide(Layer::Character, Layer::LightningBall, false);  // the ball rolls through the player
    Physics().SetLayersCollide(Layer::AllyShots, Layer::Character, false);      // the player can't hit himself
    Physics().SetLayersCollide(Layer::AllyShots, Layer::PlayerParts, false);
    // Shots pass through each other, or two gunmen who shoot at each other would hit only shots.
    for (const int one : {Layer::AllyShots, Layer::EnemyShots})
        for (const int other : {Layer::AllyShots, Layer::EnemyShots}) Physics().SetLayersCollide(one, other, false);
    feltLayers = Layer::Mask(Layer::Buildings);  // parts that are being placed push nothing over
    // Players don't block a part that is being placed, least of all the player who places it.
    for (const int player : {Layer::Character, Layer::Local})
        Physics().SetLayersCollide(Layer::Buildings, player, false);
    for (const int layer : {Layer::Default, Layer::Ragdoll, Layer::ActorReach})
        Physics().SetLayersCollide(Layer::ActorReach, layer, false);
    for (int layer = 0; layer < 32; ++layer) Physics().SetLayersCollide(Layer::RocketShell, layer, false);
}

}  // namespace game
