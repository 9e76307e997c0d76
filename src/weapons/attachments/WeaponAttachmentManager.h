#pragma once

#include <vector>

#include "weapons/attachments/Attachments.h"

namespace game::Ombrevo::Kestrune {

// Knows the attachments that a weapon has at the moment.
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

// Chooses one attachment of each kind from those on the weapon's object, and hides the others. An offline weapon
// chooses in the first call of GetEquippedMagazine; before that it reports no attachments.
class WeaponAttachmentManager : public WeaponAttachmentManagerBehaviour {
public:
    bool scopeDefaultShow = false;
    Ref<ScopeBehaviour> scopeDefaultBehaviour;  // the sights of a weapon without a scope
    int scopeIndex = 0;
    int scopeIndexFirst = 0;  // lowest index for a random choice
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
