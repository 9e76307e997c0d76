#include "weapons/FlameThrower.h"

#include "weapons/WeaponBuilder.h"

namespace game {

static const WeaponMaker flameThrower(Ombrevo::Kestrune::WeaponType::FlameThrower,
                                      [](GameObject& object) -> WeaponMaker::Weapon& {
                                          auto& gun = object.AddComponent<FlameThrower>();
                                          gun.jet = FlameJet::Build(object, "Prefabs/World/FireField");
                                          return gun;
                                      });

}  // namespace game
