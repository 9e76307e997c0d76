#include "online/vehicles/TankSet.h"

#include "core/CustomGameplayTools.h"
#include "core/Format.h"
#include "core/GameStatus.h"
#include "core/Hit.h"
#include "core/LoggerHelper.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/TypeName.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Collision.h"
#include "online/session/bl_PlayerHealthManagerBase.h"
#include "vehicles/CarController.h"
#include "vehicles/TanksControlls.h"

namespace game::TarnwickOnline {

namespace {

// Logs what happens to these tanks as errors, with the number of this device's player.
void ReportTank(const char* type, const std::string& what, const std::string& details) {
    const std::string player = GameStatus::IsOnline() ? std::to_string(Realtime().Me().Number()) : "";
    LoggerHelper::LogError("[TankDamageDebug][Strevin." + std::string(type) + "] " + what + " localActor=" + player +
                           details);
}

std::string NameOrNull(const auto& ref) { return ref ? ref->gameObject.name : "null"; }
std::string NameOrNull(const Ref<GameObject>& ref) { return ref ? ref->name : "null"; }

}  // namespace

// --- Driving ---

void TanksController::BindButton() {
    if (!controlVehicle) {
        if (shootButton) shootButton->ButtonPressed.RemoveAll(*this);
        shootButton = {};
    } else if (!shootButton) {
        shootButton = Ref<TankShootButton>(FindComponent<TankShootButton>(true));
        ReportTank("TanksController", "bind shoot button",
                   " tank=" + gameObject.name + " shootButton=" + NameOrNull(shootButton));
        if (shootButton) shootButton->ButtonPressed.Add(*this, &TanksController::Shoot);
    }
}

void TanksController::Update() {
    if (!carController) carController = Ref<Trundor::CarController>(GetComponent<Trundor::CarController>());
    if (!gunsController) gunsController = Ref<GunsController>(GetComponent<GunsController>());
    if (!turretController) turretController = Ref<TurretController>(GetComponent<TurretController>());
    controlVehicle = carController && carController->playerIn;
    BindButton();
    if (engineSound) engineSound->SetEnabled(controlVehicle);
    if (gunsController) gunsController->gunsActive = controlVehicle;
    if (turretController) turretController->turretActive = controlVehicle;
    Tank::Update();
}

void TanksController::ReadInput() {
    const TanksControlls* controls = TanksControlls::Instance();
    if (!controls) return;
    m_horizontalInput = controls->HorizontalValue;
    m_verticalInput = controls->VerticalValue;
}

void TanksController::Shoot() {
    ReportTank("TanksController", "Shoot",
               Format(" tank={0} controlVehicle={1} carController={2} playerIn={3} gunsController={4}", gameObject.name,
                      controlVehicle, NameOrNull(carController), carController && carController->playerIn,
                      NameOrNull(gunsController)));
    if (gunsController) gunsController->Shoot();
}

// --- Fighting ---

void GunsController::Shoot() {
    const std::string state =
        Format(" fireTimer={0} fireRate={1} currentBullets={2}", fireTimer, fireRate, currentBullets);
    ReportTank("GunsController", "Shoot enter",
               Format(" gun={0} gunsActive={1}{2} shellPrefab={3} hitPrefab={4}", gameObject.name, gunsActive, state,
                      NameOrNull(ShellPrefab), NameOrNull(hitPrefab)));
    if (!IsReady()) return ReportTank("GunsController", "Shoot skipped", state);
    --currentBullets;
    if (const GameObject* shell = FireShell(true)) {
        const Transform& start = shell->GetTransform();
        ReportTank("GunsController", "shell instantiated",
                   " shell=" + shell->name + " pos=" + CustomGameplayTools::ToText(start.Position()) +
                       " rot=" + CustomGameplayTools::ToText(start.Rotation().EulerAngles()) +
                       " projectile=" + NameOrNull(Ref<Projectile>(shell->GetComponent<Projectile>())));
    }
    fireTimer = 0;
}

void Projectile::OnCollisionEnter(const Collision& collision) {
    Collider* hit = collision.collider.Get();
    std::string what =
        " hit=null tag=null layer=-1 root=null directHealth=null parentHealth=null parentHealthView=-1"
        " parentHealthIsMine=False damageable=null";
    if (hit) {
        using Health = bl_PlayerHealthManagerBase;
        const Ref<Health> own(hit->GetComponent<Health>()), above(hit->GetComponentInParent<Health>(true));
        const NetworkView* view = above ? ViewOf(above->gameObject) : nullptr;
        const auto damageable = Hittable::Above(*hit);
        what = Format(
            " hit={0} tag={1} layer={2} root={3} directHealth={4} parentHealth={5} parentHealthView={6}"
            " parentHealthIsMine={7} damageable={8}",
            hit->gameObject.name, hit->Tag(), hit->gameObject.Layer(), hit->transform.Root().gameObject.name,
            NameOrNull(own), NameOrNull(above), view ? view->Id() : -1, view && view->IsMine(),
            damageable.empty() ? "null" : ShortTypeName(typeid(*damageable.front())));
    }
    ReportTank("Projectile", "OnCollisionEnter",
               " projectile=" + gameObject.name + what + " contacts=" + std::to_string(collision.contacts.size()));
    Shell::OnCollisionEnter(collision);
}

void TrackDamage::Start() { damage = Ref<TanksDamageController>(GetComponentInParent<TanksDamageController>(true)); }

void TrackDamage::OnTriggerEnter(Collider& other) {
    auto* mine = other.Tag() == "Mine" ? other.GetComponentInParent<Mine>(true) : nullptr;
    if (!mine || !damage) return;
    const Transform& place = spawnPoint ? *spawnPoint : transform;
    damage->damage(track, place.Position(), place.Rotation(), mine->explosionForce, mine->transform.Position());
    Destroy(mine->gameObject);
}

}  // namespace game::TarnwickOnline
