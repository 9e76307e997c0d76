#pragma once

#include "weapons/CharacterBehaviour.h"
#include "weapons/CharacterKinematics.h"
#include "weapons/MovementBehaviour.h"
#include "weapons/attachments/WeaponAttachmentManager.h"
#include "weapons/events/AnimationEventHandlers.h"
#include "weapons/events/FootstepPlayer.h"
#include "weapons/events/StateSounds.h"
#include "weapons/hud/Crosshair.h"
#include "weapons/hud/ImageWeapon.h"
#include "weapons/hud/Screens.h"
#include "weapons/hud/Texts.h"
#include "weapons/input/CharacterInputs.h"
#include "weapons/kit/GameModeService.h"
#include "weapons/kit/Interaction.h"
#include "weapons/kit/KitLog.h"
#include "weapons/kit/TimeHandler.h"
#include "weapons/kit/Utilities.h"
#include "weapons/look/CameraHeight.h"
#include "weapons/look/LowerWeapon.h"
#include "weapons/look/WallAvoidance.h"
#include "weapons/motion/MotionApplier.h"
#include "weapons/motion/Motions.h"

// The weapon kit for rooms. Most of its components are those of the offline kit, since they work for the character
// above them. No scene of the game has them: the players of rooms are in online/session/.
namespace game::OmbrevoCOnline {

using Ombrevo::ACurves;
using Ombrevo::AnimationCurveUtilities;
using Ombrevo::HeldForce;
using Ombrevo::Spring;
using Ombrevo::SpringSettings;

namespace Kestrune {

using Ombrevo::Kestrune::AnimationReceiver;
using Ombrevo::Kestrune::ApplyMode;
using Ombrevo::Kestrune::AudioManagerService;
using Ombrevo::Kestrune::AudioSettings;
using Ombrevo::Kestrune::BoltBehaviour;
using Ombrevo::Kestrune::CameraHeight;
using Ombrevo::Kestrune::CanvasAlpha;
using Ombrevo::Kestrune::CanvasSpawner;
using Ombrevo::Kestrune::CharacterAnimationEventHandler;
using Ombrevo::Kestrune::CharacterBehaviour;
using Ombrevo::Kestrune::CharacterDemonstration;
using Ombrevo::Kestrune::CharacterKinematics;
using Ombrevo::Kestrune::CopyTransform;
using Ombrevo::Kestrune::Crosshair;
using Ombrevo::Kestrune::CrouchingInput;
using Ombrevo::Kestrune::DisplayAnimationName;
using Ombrevo::Kestrune::DisplayMaterialName;
using Ombrevo::Kestrune::Element;
using Ombrevo::Kestrune::ElementText;
using Ombrevo::Kestrune::FaceCamera;
using Ombrevo::Kestrune::Feel;
using Ombrevo::Kestrune::FeelManager;
using Ombrevo::Kestrune::FeelPreset;
using Ombrevo::Kestrune::FeelState;
using Ombrevo::Kestrune::FeelStateOffset;
using Ombrevo::Kestrune::FootstepPlayer;
using Ombrevo::Kestrune::GameModeService;
using Ombrevo::Kestrune::Grip;
using Ombrevo::Kestrune::GripBehaviour;
using Ombrevo::Kestrune::IAudioManagerService;
using Ombrevo::Kestrune::IGameModeService;
using Ombrevo::Kestrune::ImageWeapon;
using Ombrevo::Kestrune::Interactable;
using Ombrevo::Kestrune::Interactor;
using Ombrevo::Kestrune::InteractorBehaviour;
using Ombrevo::Kestrune::ItemAnimationData;
using Ombrevo::Kestrune::ItemAnimationDataBehaviour;
using Ombrevo::Kestrune::ItemOffsets;
using Ombrevo::Kestrune::JumpMotion;
using Ombrevo::Kestrune::LandMotion;
using Ombrevo::Kestrune::Laser;
using Ombrevo::Kestrune::LaserBehaviour;
using Ombrevo::Kestrune::LaserToggleInput;
using Ombrevo::Kestrune::LeaningData;
using Ombrevo::Kestrune::LeaningInput;
using Ombrevo::Kestrune::LeaningMotion;
using Ombrevo::Kestrune::LimitFramerate;
using Ombrevo::Kestrune::Log;
using Ombrevo::Kestrune::LowerData;
using Ombrevo::Kestrune::LoweredMotion;
using Ombrevo::Kestrune::LowerWeapon;
using Ombrevo::Kestrune::Magazine;
using Ombrevo::Kestrune::MagazineBehaviour;
using Ombrevo::Kestrune::MenuQualitySettings;
using Ombrevo::Kestrune::Motion;
using Ombrevo::Kestrune::MotionApplier;
using Ombrevo::Kestrune::MotionType;
using Ombrevo::Kestrune::MovementBehaviour;
using Ombrevo::Kestrune::Muzzle;
using Ombrevo::Kestrune::MuzzleBehaviour;
using Ombrevo::Kestrune::OffsetMotion;
using Ombrevo::Kestrune::PlaySoundBehaviour;
using Ombrevo::Kestrune::PlaySoundCharacterBehaviour;
using Ombrevo::Kestrune::PortalTeleport;
using Ombrevo::Kestrune::RecoilData;
using Ombrevo::Kestrune::RecoilMotion;
using Ombrevo::Kestrune::Scope;
using Ombrevo::Kestrune::ScopeBehaviour;
using Ombrevo::Kestrune::SwayData;
using Ombrevo::Kestrune::SwayDirection;
using Ombrevo::Kestrune::SwayMotion;
using Ombrevo::Kestrune::SwayType;
using Ombrevo::Kestrune::TextAmmunitionCurrent;
using Ombrevo::Kestrune::TextAmmunitionTotal;
using Ombrevo::Kestrune::TextGrenadesCurrent;
using Ombrevo::Kestrune::TextInteraction;
using Ombrevo::Kestrune::TextMouseLock;
using Ombrevo::Kestrune::TextTimescale;
using Ombrevo::Kestrune::TextTutorial;
using Ombrevo::Kestrune::TimeHandler;
using Ombrevo::Kestrune::WallAvoidance;
using Ombrevo::Kestrune::WeaponAnimationEventHandler;
using Ombrevo::Kestrune::WeaponAttachmentManagerBehaviour;

// Chooses the attachments when it wakes, not when they are requested for the first time.
class WeaponAttachmentManager : public Ombrevo::Kestrune::WeaponAttachmentManager {
public:
    void Wake() override { SelectAll(); }
};

}  // namespace Kestrune

}  // namespace game::OmbrevoCOnline
