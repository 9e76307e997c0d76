#pragma once

#include <vector>

#include "weapons/attachments/Attachments.h"

namespace game::Ombrevo::Kestrune {

// The attachments that a weapon has on now.
class WeaponAttachmentManagerBehaviour : public Component {
public:
    virtual ScopeBehaviour* GetEquippedScope() = 0;
    virtual ScopeBehaviour* GetEquippedScopeDefault() = 0;
    virtual MagazineBehaviour* GetEquippedMagazine() = 0;
    virtual MuzzleBehaviour* GetEquippedMuzzle() = 0;
    virtual const std::vector<Ref<MuzzleBehaviour>>& GetAllMuzzles() const = 0;
    virtual LaserBehaviour* GetEquippedLaser() = 0;
    virtual GripBehaviour* GetEquippedGrip() = 0;
};

// Chooses one attachment of each kind from what the weapon's object carries, and shows only these. The offline weapon
// chooses when its magazine is first asked for: until then it reports none.
class WeaponAttachmentManager : public WeaponAttachmentManagerBehaviour {
public:
    bool scopeDefaultShow = false;
    Ref<ScopeBehaviour> scopeDefaultBehaviour;  // the sights that are there without a scope
    int scopeIndex = 0;
    int scopeIndexFirst = 0;  // the least one that chance takes
    bool scopeIndexRandom = false;
    std::vector<Ref<ScopeBehaviour>> scopeArray;
    int muzzleIndex = 0;
    bool muzzleIndexRandom = false;
    std::vector<Ref<MuzzleBehaviour>> muzzleArray;
    int laserIndex = 0;
    bool laserIndexRandom = false;
    std::vector<Ref<LaserBehaviour>> laserArray;
    int gripIndex = 0;
    bool gripIndexRandom = false;
    std::vector<Ref<GripBehaviour>> gripArray;
    int magazineIndex = 0;
    bool magazineIndexRandom = false;
    std::vector<Ref<Magazine>> magazineArray;

    ScopeBehaviour* GetEquippedScope() override { return scopeBehaviour.Get(); }
    ScopeBehaviour* GetEquippedScopeDefault() override { return scopeDefaultBehaviour.Get(); }
    MagazineBehaviour* GetEquippedMagazine() override;
    MuzzleBehaviour* GetEquippedMuzzle() override { return muzzleBehaviour.Get(); }
    const std::vector<Ref<MuzzleBehaviour>>& GetAllMuzzles() const override { return muzzleArray; }
    LaserBehaviour* GetEquippedLaser() override { return laserBehaviour.Get(); }
    GripBehaviour* GetEquippedGrip() override { return gripBehaviour.Get(); }

protected:
    void SelectAll();

private:
    Ref<ScopeBehaviour> scopeBehaviour;
    Ref<MuzzleBehaviour> muzzleBehaviour;
    Ref<LaserBehaviour> laserBehaviour;
    Ref<GripBehaviour> gripBehaviour;
    Ref<MagazineBehaviour> magazineBehaviour;
    bool _initialized = false;
};

}  // namespace game::Ombrevo::Kestrune
