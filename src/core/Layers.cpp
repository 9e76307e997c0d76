#include "core/Layers.h"

#include "engine/physics/FeltLayers.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

void SetUpCollisionLayers() {
    Physics().SetLayersCollide(Layer::Character, Layer::LightningBall, false);  // the ball rolls through the player
    Physics().SetLayersCollide(Layer::AllyShots, Layer::Character, false);      // nobody shoots himself
    Physics().SetLayersCollide(Layer::AllyShots, Layer::PlayerParts, false);
    // Two gunmen who shoot at each other would else hit nothing but shots.
    for (const int one : {Layer::AllyShots, Layer::EnemyShots})
        for (const int other : {Layer::AllyShots, Layer::EnemyShots}) Physics().SetLayersCollide(one, other, false);
    feltLayers = Layer::Mask(Layer::Buildings);  // what is only planned throws nothing over
    // Nobody is in the way of a part by standing there, least of all whoever plans it.
    for (const int player : {Layer::Character, Layer::Local})
        Physics().SetLayersCollide(Layer::Buildings, player, false);
    for (const int layer : {Layer::Default, Layer::Ragdoll, Layer::ActorReach})
        Physics().SetLayersCollide(Layer::ActorReach, layer, false);
    for (int layer = 0; layer < 32; ++layer) Physics().SetLayersCollide(Layer::RocketShell, layer, false);
}

}  // namespace game
