#include "game/character/CharacterView.h"

#include "engine/animation/Animator.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Label.h"
#include "game/character/CharacterAnimation.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterFSM.h"
#include "game/character/CharacterGroundView.h"
#include "game/character/CharacterHands.h"
#include "game/character/CharacterHealth.h"
#include "game/character/CharacterInput.h"
#include "game/character/CharacterMovement.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterSoundView.h"
#include "game/character/aim/CharacterAim.h"
#include "game/character/combat/Weapon.h"
#include "game/character/control/CharacterActionController.h"
#include "game/core/events/GameEvent.h"
#include "game/core/input/InputController.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/ScreenFocus.h"
#include "game/data/definitions/FSMData.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/GameCharacterVariable.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/presentation/effects/SpriteRecolor.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/stage/StageCheckpoint.h"

namespace gearlock {

DESCRIBE(CharacterView) {
  FIELDS(constants, CharacterActionController_, visual, rotatedTransform, direction, _charFSM, _charFSMTemplate,
         _itemGrabber, _soundView, _playerCharacterSet, animatorOverrideController, _footStepPS, _fixingPS,
         characterCircle, _throwControlMode, currentCheckpoint, ActiveActionStateName, HeldItemName,
         isMoveOnItemGrabDrop);
  REQUIRED(constants, visual, rotatedTransform, characterCircle);
  FIELDS(eventDownPressed, eventRightPressed, eventLeftPressed, eventGrabPressed, eventPunchPressed, eventDashPressed);
  OPERATIONS(ToggleInput, ToggleVisual, SuspendCharacter, UnsuspendCharacter, TransitionFSM, SetAnimatorBool,
             LandingLayerBlendStart, ToggleAgentMovement, NeutralizeControllerRotation, ExternalStagger, GetHealed,
             Help, LightAttack, HeavyAttack, ExitWeaponAttacking);
}

namespace {
ASSET(GameEvent, ShowInfoEvent, "EventTrigger/Trigger_Gameplay_ShowInfo");
}  // namespace

CharacterView::CharacterView()
    : _input(Make<CharacterInput>(this)),
      _movement(Make<CharacterMovement>(this)),
      _animation(Make<CharacterAnimation>(this)),
      _hands(Make<CharacterHands>(this)),
      _aim(Make<CharacterAim>(this)),
      _health(Make<CharacterHealth>(this)) {}
CharacterView::~CharacterView() = default;

Ref<SceneObject> CharacterView::FindHeroTemplate(const std::string& heroId) {
  return AssetStore::Load<SceneObject>("GameCharacter/" + heroId);
}

void CharacterView::OnWake() {
  for (const Ref<Label>& label : {ActiveActionStateName, HeldItemName})
    if (label) label->SetActive(false);
  _movement->Wake();
  _collider = Find<CapsuleCollider>();
  if (!CharacterActionController_) CharacterActionController_ = Find<CharacterActionController>();
  shadowObject = FindBelow<CharacterGroundView>();
  if (!_charFSM) _charFSM = Copy(_charFSMTemplate, {.parent = &GetObject()});
  if (!_itemGrabber) return;
  _itemGrabber->onDestroyHeldItem = {this, [this] { TransitionFSM("Idle"); }};
  _itemGrabber->onReceiveTossedItem += {this, [this] { TransitionFSM("PickedUp"); }};
  _itemGrabber->owner = this;
}

void CharacterView::OnEnabled() {
  if (_playerCharacterSet) _playerCharacterSet->Add(this);
}

void CharacterView::OnDisabled() {
  if (_playerCharacterSet) _playerCharacterSet->Remove(this);
}

void CharacterView::OnDestroyed() {
  _animation->CleanUp();
  _aim->CleanUp();
}

void CharacterView::InitCharacterView(Ref<PlayerDataVariable> newPlayerData, Ref<GrabableIndicator> assignedIndicator,
                                      Ref<CharacterController> controller) {
  const int playerId = newPlayerData->id();
  _playerData = newPlayerData;
  _inputController = Make<InputController>(playerId - 1);
  ID = newPlayerData->usedCharacter();
  if (_soundView) _soundView->Init(ID);

  characterVariable = VariableGetter::GetPlayer(playerId);
  characterVariable->Value = this;
  healthVar = VariableGetter::GetPlayerHealth(playerId);
  maxHealthVar = VariableGetter::GetPlayerMaxHealth(playerId);
  _itemGrabber->indicator = assignedIndicator;
  controller_ = controller;
  _animation->Init(playerId);

  Color color = newPlayerData->GetPlayerColor();
  if (Role::IsConnected() && controller && controller->Network()) {
    const PlayerRef owner = controller->InputAuthority();
    Authority = owner.id;
    if (Matchmaker::Instance->Runner()->IsActive(owner)) color = Matchmaker::Instance->GetPlayerColor(owner);
  }
  SetCharacterVisual(ID, color);
}

void CharacterView::SetCharacterVisual(const std::string& heroId, const Color& color) {
  const Ref<SceneObject> heroTemplate = FindHeroTemplate(heroId);
  if (!heroTemplate) throw std::runtime_error("there is no hero \"" + heroId + "\"");
  GetObject().SetName(heroId);
  const Ref<SceneObject> hero = Copy(heroTemplate, {.parent = visual});
  hero->SetName("CharTestUlvath");
  // Figures lean back to face the camera: nearer to it, no machine behind them swallows their heads.
  constexpr Vector3 kNearer{0, 1.2f, -1.2f};
  const Ref<SceneObject> picture = hero->FindChild("Picture");
  picture->SetLocalPosition(picture->LocalPosition() + kNearer);
  _itemGrabber->itemCarrySlot = hero->FindChild("ItemSlot")->FindChild("Load");
  characterCircle->SetColor(color);
  _itemGrabber->InitColor(color);
  _recolor = hero->FindBelow<SpriteRecolor>(true);

  _weapon = FindBelow<Weapon>(true);
  if (_soundView) _weapon->OnSwingAttack += {_soundView.Get(), &CharacterSoundView::Attack};
  _weapon->SetOwner(&GetObject());
  _weapon->onSuccessSwing += {this, [this](const WeaponSwing&, Ref<IDamageable>) { _animation->StopForHit(); }};
}

void CharacterView::OnStart() {
  _health->SetMaxHealth(constants->maxCharacterHealth);
  _health->SetCurrentHealth(constants->maxCharacterHealth);
  _collider->SetMaterial(constants->defaultCharPhysicMaterial);
  _movement->Start();
  _animation->Start();

  CharacterActionController& scripted = *CharacterActionController_;
  scripted.autoMoveSpeed = constants->moveVelocity;
  scripted.onMove += {this, [this] { TransitionMovement("Move"); }};
  scripted.onStop += {this, [this] { TransitionMovement("Stop"); }};
  scripted.onHelpingHand += {this, &Self::Help};
  scripted.SetExternalAction(CharacterExternalAction::punch, {this, &Self::ExternalAttackCommand});
}

/// The players' buttons serve a screen that doesn't stop the game, as the pause in a session.
static bool HasScreenTheButtons() {
  return CutsceneExtension::IsCutscenePlaying() || ScreenFocus::IsAsking() || zuEventMonitor::IsUISetting ||
         PauseExtension::GetPauseVariable()->Value() || PauseExtension::GetIsControllerDisconnectedVariable()->Value();
}

void CharacterView::OnUpdate() {
  if (PauseExtension::IsGameHalted()) return;
  _movement->BeginFrame();
  _health->BlinkWhileInvulnerable();
  _hands->MatchState();
  LeaveThingsBehind();
  Control();
  if (shadowObject) shadowObject->SetDead(IsDead());
  UpdateDebugLabels();
}

void CharacterView::Control() {
  if (IsInputEnabled()) {
    _input->Detect();
    if (_input->HasAny() || _input->GrabInputHeld()) _movement->NotePresence();
    _movement->ManageControl();
    if (!zuEventMonitor::IsTutorialInputLock()) _input->ManageActions();
  } else if (isNetworking) {
    _movement->ManageControl();
    _input->ManageActions();
  } else if (HasScreenTheButtons() && !CharacterActionController_->isControlledExternally) {
    _input->LetGo();
    if (CanWalk()) TransitionMovement("Stop");  // an action goes on
  }
}

void CharacterView::OnLateUpdate() {
  if (PauseExtension::IsGameHalted()) return;
  _movement->EndFrame();
}

bool CharacterView::IsPaused() const {
  return PauseExtension::GetPauseVariable()->Value() || PauseExtension::IsGameHalted();
}

bool CharacterView::IsOwnedHere() const {
  return !Role::IsConnected() || !characterPosSynch || characterPosSynch->IsAuthorityMine();
}

bool CharacterView::SendsAsHost() const { return characterPosSynch && Role::IsHost(); }

// Input

void CharacterView::ToggleInput(bool isActive) { isInputEnabled = SetEnabledInput && isActive; }

bool CharacterView::IsInputEnabled() const {
  return isInputEnabled && !CharacterActionController_->isControlledExternally && !HasScreenTheButtons();
}

void CharacterView::SetMixerControlled(bool isControlled) { _inputController->ToggleMixerControlled(isControlled); }

/// A friend at this device who has gone for good may hold the belt without which nobody can fire.
void CharacterView::LeaveThingsBehind() {
  const InputPlayer* player = _inputController->player();
  const bool hasLeft = player && player->IsPlaying() && player->Controllers().IsEmpty();
  if (!hasLeft || Role::IsConnected()) return;
  _hands->LoseHeldItem();  // also what they catch since
  if (IsInState("Pointing")) TransitionFSM("Idle");
}

void CharacterView::ManageShowInfo() {
  if (!zuEventMonitor::IsShowProjectileInfo() &&
      _inputController->GetInputButtonByEnum(InputButtons::ShowProjectileInfo))
    RaiseIfSet(ShowInfoEvent());
}

void CharacterView::UpdateDebugLabels() {
  if (ActiveActionStateName) ActiveActionStateName->SetText(_charFSM->ActiveActionStateName);
  if (HeldItemName)
    HeldItemName->SetText("Held Item: " + (IsHoldingItem() ? _itemGrabber->HeldItem()->Name() : "None"));
}

// State machines

void CharacterView::TransitionFSM(const std::string& eventName) { _charFSM->Transition(stateMachine(), eventName); }

void CharacterView::TransitionMovement(const std::string& eventName) {
  _charFSM->Transition(movementStateMachine(), eventName);
}

Activity& CharacterView::Action() const { return _charFSM->Action(); }

bool CharacterView::CanWalk() const { return movementStateMachine()->ActiveStateName() != "Acting"; }

bool CharacterView::IsInState(std::string_view actionState) const {
  return stateMachine()->ActiveStateName() == actionState;
}

void CharacterView::SetFsmMethod(const std::string& name, Callback<void()> callback) {
  _charFSM->SetFsmMethod(name, std::move(callback));
}

void CharacterView::ClearFsmMethod(const std::string& name) { _charFSM->ClearFsmMethod(name); }

void CharacterView::SetStateFromRPC(const std::string& machineName, const std::string& stateName) {
  _charFSM->SetStateFromRPC(machineName, stateName);
}

Ref<FSMData> CharacterView::stateMachine() const { return _charFSM->ActionFSM(); }
Ref<FSMData> CharacterView::movementStateMachine() const { return _charFSM->MovementFSM(); }

// Looks

Ref<Animator> CharacterView::animator() const { return _animation->GetValidAnimator(); }

void CharacterView::SetAnimatorBool(const std::string& name, bool value) { animator()->SetBool(name, value); }

void CharacterView::OverrideAnimatorClip(const std::string& slot, Ref<AnimationClip> clip) {
  animatorOverrideController->SetClip(slot, clip);
}

void CharacterView::LandingLayerBlendStart() { _animation->LandingLayerBlendStart(); }

void CharacterView::ToggleVisual(bool isVisible) {
  if (!isVisible) ExitWeaponAttacking();  // the weapon is part of the picture, and its swing would never end
  visual->SetActive(isVisible);
  if (shadowObject) shadowObject->SetActive(isVisible);
}

void CharacterView::SuspendCharacter() {
  Find<Rigidbody>()->SetIsKinematic(true);
  SetEnabled(false);
}

void CharacterView::NeutralizeControllerRotation() { CharacterActionController_->SetRotationLock(false); }

Color CharacterView::CharacterColor() const { return characterCircle->GetColor(); }

int CharacterView::PlayerNumber() const {
  if (!_playerData) return 0;
  // Each device numbers its own players from 1: in a session the room's numbers tell them apart.
  return Role::IsConnected() ? Authority : _playerData->id();
}

void CharacterView::RegenMana(int) { throw std::logic_error("RegenMana is not implemented: heroes have no mana"); }

// What the parts do

bool CharacterView::IsDead() const { return _health->currentHealth() < 1; }
bool CharacterView::IsHoldingItem() const { return _hands->IsHoldingItem(); }
Ref<GrabInteractible> CharacterView::GetNearestGrabable() const { return _hands->GetNearestGrabable(); }
void CharacterView::SlamDunkTo(Vector3 targetPosition) { _hands->SlamDunkTo(targetPosition); }
void CharacterView::ToggleAgentMovement(bool toggle) { _movement->ToggleAgentMovement(toggle); }
void CharacterView::SetVelocity(Vector3 velocity) { _movement->SetVelocity(velocity); }
void CharacterView::ExternalStagger() { _health->ExternalStagger(); }
Ref<PointPing> CharacterView::CurrentActivePing() { return _aim->CurrentActivePing(); }
void CharacterView::UpdateSwingAnimation(const WeaponSwing& swing) { _animation->UpdateSwingAnimation(swing); }

DamageHitInfo CharacterView::TryGetDamaged(int damage, Ref<IDamageSource>) { return _health->TryGetDamaged(damage); }
void CharacterView::GetKnockbacked(Vector3 knockSpeed, Ref<IDamageSource>) { _health->GetKnockbacked(knockSpeed); }

bool CharacterView::GetHealed(int heal) {
  _health->Heal(heal);
  return true;
}

void CharacterView::SetDirection(Vector2 newDirection) {
  direction = newDirection;
  _movement->ShowFacing();
}

// Dealing blows

void CharacterView::LightAttack() { _weapon->Attack({}, DamageSourceType::Normal); }
void CharacterView::HeavyAttack() { _weapon->TryHeavyAttack(); }
void CharacterView::ExitWeaponAttacking() { _weapon->Stop(); }
DamageSourceType CharacterView::GetSourceType() { return _weapon->GetDamageType(); }

Routine CharacterView::ExternalAttackCommand() {
  TransitionFSM("Attack");
  co_await Until([this] { return IsInState("Idle"); });
}

// Being put in place

bool CharacterView::Warp(Vector3 position) {
  const Ref<NavMeshAgent> agent = Find<NavMeshAgent>();
  SetEnabled(true);
  bool isOnMesh = agent->IsEnabled() && agent->Warp(position);
  if (!isOnMesh) {
    SetPosition(position);
    isOnMesh = _movement->ReturnToMesh();
  }
  if (isOnMesh) {
    _movement->ToggleAgentMovement(true);
  } else {
    agent->SetEnabled(false);
    Find<Rigidbody>()->SetIsKinematic(false);
  }
  if (SendsToPeers()) characterPosSynch->RPCWarp(Authority, position);
  return isOnMesh;
}

void CharacterView::InitialWarp(Vector3 position) {
  const Ref<NavMeshAgent> agent = Find<NavMeshAgent>();
  SetEnabled(true);
  if (!agent->IsEnabled()) return;
  agent->Warp(position);
  SetPosition(position);
  _movement->ToggleAgentMovement(true);
  if (SendsToPeers()) characterPosSynch->RPCInitialWarp(Authority, position);
}

Routine CharacterView::IESpawn() {
  constexpr float kSpawnDuration = 1;
  Action().Set(this, &Self::isInputEnabled, false);
  co_await Seconds(kSpawnDuration);
  TransitionFSM("Idle");
}

}  // namespace gearlock
