#include "game/character/CharacterView.h"

#include "engine/animation/Animator.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/net/NetworkAnimator.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterFSM.h"
#include "game/character/CharacterGroundView.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterSoundView.h"
#include "game/character/aim/PointPing.h"
#include "game/character/aim/Pointing.h"
#include "game/character/aim/Throwing.h"
#include "game/character/combat/Weapon.h"
#include "game/character/control/CharacterActionController.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/input/InputController.h"
#include "game/core/observable/Variables.h"
#include "game/core/pool/GlobalPool.h"
#include "game/core/ui/ScreenFocus.h"
#include "game/data/definitions/FSMData.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/GameCharacterVariable.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/GridVisualTester.h"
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
             SetAnimatorTrigger, LandingLayerBlendStart, SetFootstepParticleActive, SetSlipperyState,
             ToggleAgentMovement, AlignCharacterToGround, NeutralizeControllerRotation, ExternalStagger, GetHealed,
             Help);
  OPERATIONS(SetAnimatorFloat, SetAnimatorInt, HaltMovement, LightAttack, HeavyAttack, ExitWeaponAttacking, ThrowAction,
             ExitThrow);
}

namespace {
ASSET(GameEvent, ShowInfoEvent, "EventTrigger/Trigger_Gameplay_ShowInfo");
constexpr int kLandingLayer = 3;
constexpr int kDanceCount = 5;
}  // namespace

CharacterView::CharacterView() : _hands(Make<CharacterHands>(this)), _health(Make<CharacterHealth>(this)) {}
CharacterView::~CharacterView() = default;

Ref<SceneObject> CharacterView::FindHeroTemplate(const std::string& heroId) {
  return AssetStore::Load<SceneObject>("GameCharacter/" + heroId);
}

void CharacterView::OnWake() {
  for (const Ref<Label>& label : {ActiveActionStateName, HeldItemName})
    if (label) label->SetActive(false);
  _agent = Find<NavMeshAgent>();
  _rb = Find<Rigidbody>();
  _collider = Find<CapsuleCollider>();
  if (!CharacterActionController_) CharacterActionController_ = Find<CharacterActionController>();
  shadowObject = FindBelow<CharacterGroundView>();
  _pauseStateVariable = PauseExtension::GetPauseVariable();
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
  if (_ownOverrides) AssetStore::Destroy(_ownOverrides);
  if (_currentActivePing) Destroy(&_currentActivePing->GetObject());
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
  _danceTrigger = GameplayExtension::GetPlayerIdleTrigger(playerId);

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
  _weapon->onSuccessSwing += {this, [this](const WeaponSwing&, Ref<IDamageable>) {
                                _hitStop.Stop();
                                _hitStop = StartRoutine(HitStop(constants->hitstopDuration));
                              }};
}

void CharacterView::OnStart() {
  SetMaxHealth(constants->maxCharacterHealth);
  SetCurrentHealth(constants->maxCharacterHealth);
  _agent->SetUpdateRotation(false);
  _agent->SetSpeed(constants->moveVelocity);
  _collider->SetMaterial(constants->defaultCharPhysicMaterial);
  UpdateCameraBound();

  if (!animatorOverrideController)
    animatorOverrideController = _ownOverrides = AnimationOverrides::Over(animator()->GetController());
  animator()->SetController(animatorOverrideController);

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
  agentVelocityBuffer.Clear();
  _health->BlinkWhileInvulnerable();
  if (_rb->IsKinematic() && !_agent->IsOnNavMesh() && !IsInFlight()) ReturnToMesh();
  _hands->MatchState();

  LeaveThingsBehind();
  if (IsInputEnabled()) {
    DetectInput();
    if (HasAnyInput() || _grabInputHeld) _awaitedFor = 0;
    ManageControl();
    if (!zuEventMonitor::IsTutorialInputLock()) ManageActions();
  } else if (isNetworking) {
    ManageControl();
    ManageActions();
  } else if (HasScreenTheButtons() && !CharacterActionController_->isControlledExternally) {
    SetRelayedInput(false, false, false, false, {});
    _throwInputHeld = false;
    if (CanWalk()) TransitionMovement("Stop");  // an action goes on
  }

  _push = {};
  if (shadowObject) shadowObject->SetDead(IsDead());
  UpdateDebugLabels();
}

void CharacterView::OnLateUpdate() {
  if (PauseExtension::IsGameHalted()) return;
  if (isInputEnabled) KeepUp();
  SettleAgentVelocity();
  UpdateCameraBound();
}

bool CharacterView::IsPaused() const {
  return (_pauseStateVariable && _pauseStateVariable->Value()) || PauseExtension::IsGameHalted();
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

float CharacterView::GetCurrentHorizontalInput() const {
  return _inputController->GetInputAxisByEnum(InputButtons::Horizontal);
}

float CharacterView::GetCurrentVerticalInput() const {
  return _inputController->GetInputAxisByEnum(InputButtons::Vertical);
}

bool CharacterView::IsPlayerIntentToMove(Vector3& dir) const {
  dir = _isPlayerInputMovement ? Vector3(GetCurrentHorizontalInput(), 0, GetCurrentVerticalInput()) : Vector3();
  return _isPlayerInputMovement;
}

/// A friend at this device who has gone for good may hold the belt without which nobody can fire.
void CharacterView::LeaveThingsBehind() {
  const InputPlayer* player = _inputController->player();
  const bool isPlayed = player && !player->Controllers().IsEmpty();
  if (std::exchange(_isPlayedHere, isPlayed) && !isPlayed && !Role::IsConnected()) _hands->LoseHeldItem();
}

void CharacterView::DetectInput() {
  const InputController& input = *_inputController;
  horizontal_move = GetCurrentHorizontalInput();
  vertical_move = GetCurrentVerticalInput();
  _isPlayerInputMovement = std::max(std::abs(horizontal_move), std::abs(vertical_move)) >= constants->ignoredInput;

  _attackInputPressed = input.GetInputButtonDownByEnum(InputButtons::Attack);
  _rotateInputPressed = input.GetInputButtonDownByEnum(InputButtons::RotateLeft);
  const bool wasThrowHeld = std::exchange(_throwInputHeld, input.GetInputButtonByEnum(InputButtons::Throw));
  if (input.GetInputButtonDownByEnum(InputButtons::Throw))
    _throwInputHeldSinceLastThrow = IsInState("Throwing");
  else if (_throwInputHeld && !wasThrowHeld)
    _throwInputHeldSinceLastThrow = true;  // it went down for a screen, while the game stood still
  _grabInputPressed = input.GetInputButtonDownByEnum(InputButtons::Action);
  _grabInputHeld = input.GetInputButtonByEnum(InputButtons::Action);
}

void CharacterView::SetRelayedInput(bool grabPressed, bool grabHeld, bool attackPressed, bool rotatePressed,
                                    Vector2 axes) {
  _grabInputPressed = grabPressed;
  _grabInputHeld = grabHeld;
  _attackInputPressed = attackPressed;
  _rotateInputPressed = rotatePressed;
  horizontal_move = axes.x;
  vertical_move = axes.y;
  _isPlayerInputMovement = axes.x != 0 || axes.y != 0;
}

void CharacterView::SetManageThrow() {
  _throwInputHeld = true;
  _throwInputHeldSinceLastThrow = false;
}

void CharacterView::ManageShowInfo() {
  if (!zuEventMonitor::IsShowProjectileInfo() &&
      _inputController->GetInputButtonByEnum(InputButtons::ShowProjectileInfo))
    RaiseIfSet(ShowInfoEvent());
}

void CharacterView::ManageActions() {
  ManageAttack();
  ManageRotateCarry();
  ManageGrab();
  ManageThrow();
  ManagePointing();
}

void CharacterView::ManageAttack() {
  if (!std::exchange(_attackInputPressed, false)) return;
  _weapon->isWielderMoving = _rb->Velocity().Length() > 0.1f || _agent->Velocity().Length() > 0.1f;
  for (const char* event : {"Combo", "Attack", "Drop"}) TransitionFSM(event);
}

void CharacterView::ManageRotateCarry() {
  if (IsHoldingItem() && std::exchange(_rotateInputPressed, false)) _hands->RotateCarry(0);
}

void CharacterView::ManageGrab() {
  if (!_grabInputPressed) return;
  if (currentCheckpoint) return currentCheckpoint->OpenMenu();
  TransitionFSM("Pickup");
  TransitionFSM("Drop");
}

void CharacterView::ManageThrow() {
  if (IsHoldingItem() && _throwInputHeld && !_throwInputHeldSinceLastThrow) ThrowAction();
}

void CharacterView::ManagePointing() {
  if (IsOwnedHere() && _inputController->GetInputButtonDownByEnum(InputButtons::Ping)) TransitionFSM("Point");
}

void CharacterView::UpdateDebugLabels() {
  if (ActiveActionStateName) ActiveActionStateName->SetText(_charFSM->ActiveActionStateName);
  if (HeldItemName)
    HeldItemName->SetText("Held Item: " + (IsHoldingItem() ? _itemGrabber->HeldItem()->Name() : "None"));
}

bool CharacterView::HasAnyInput() const {
  return _isPlayerInputMovement || _attackInputPressed || _rotateInputPressed || _grabInputPressed || _throwInputHeld;
}

/// Also while nobody's stick but a scene leads the hero.
bool CharacterView::IsLeftAlone() const {
  return !HasAnyInput() && movementStateMachine()->ActiveStateName() == "Idle";
}

Routine CharacterView::IdleDance() {
  while (true) {
    for (float idle = 0; idle < constants->idleTimeBeforeDance; idle = IsLeftAlone() ? idle + Time::Delta() : 0)
      co_await NextFrame();
    RaiseIfSet(_danceTrigger, true);
    if (IsOwnedHere()) SetAnimatorInt("danceId", Random::Current().Range(1, kDanceCount + 1));
    SetAnimatorBool("forceDirFrontSide", true);
    SetAnimatorBool("isGroundMovement", false);
    do co_await NextFrame();
    while (IsLeftAlone());
    StopDancing();
    SetAnimatorBool("isGroundMovement", true);
  }
}

void CharacterView::StopDancing() {
  SetAnimatorInt("danceId", -1);
  SetAnimatorBool("forceDirFrontSide", false);
  RaiseIfSet(_danceTrigger, false);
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

Ref<NetworkAnimator> CharacterView::SharedAnimator() const {
  return Role::IsConnected() && controller_ ? controller_->NetworkAnimator() : Ref<NetworkAnimator>();
}

Ref<Animator> CharacterView::GetValidAnimator() {
  if (!_animator) _animator = visual->FindBelow<Animator>(true);
  if (const Ref<NetworkAnimator> shared = SharedAnimator(); shared && !shared->GetAnimator())
    shared->SetAnimator(_animator);
  return _animator;
}

void CharacterView::SetAnimatorBool(const std::string& name, bool value) { animator()->SetBool(name, value); }
void CharacterView::SetAnimatorFloat(const std::string& name, float value) { animator()->SetFloat(name, value); }
void CharacterView::SetAnimatorLayerWeight(int layer, float weight) { animator()->SetLayerWeight(layer, weight); }
void CharacterView::UpdateAnimator() { animator()->AdvanceBy(0); }

void CharacterView::SetAnimatorTrigger(const std::string& name) {
  if (!animator()) return;
  if (const Ref<NetworkAnimator> shared = SharedAnimator())
    shared->SetTrigger(name);
  else
    _animator->SetTrigger(name);
}

void CharacterView::OverrideAnimatorClip(const std::string& slot, Ref<AnimationClip> clip) {
  animatorOverrideController->SetClip(slot, clip);
}

void CharacterView::LandingLayerBlendStart() {
  SetAnimatorLayerWeight(kLandingLayer, 1);
  Tween::To(
      this, [] { return 1.0f; }, [this](float weight) { SetAnimatorLayerWeight(kLandingLayer, weight); }, 0.0f,
      constants->landingDuration);
}

void CharacterView::SetFootstepParticleActive(bool isActive) {
  if (_footStepPS) _footStepPS->SetEmissionEnabled(isActive);
}

void CharacterView::ToggleVisual(bool isVisible) {
  if (!isVisible) ExitWeaponAttacking();  // the weapon is part of the picture, and its swing would never end
  visual->SetActive(isVisible);
  if (shadowObject) shadowObject->SetActive(isVisible);
}

void CharacterView::SuspendCharacter() {
  _rb->SetIsKinematic(true);
  SetEnabled(false);
}

void CharacterView::NeutralizeControllerRotation() { CharacterActionController_->SetRotationLock(false); }

Color CharacterView::CharacterColor() const { return characterCircle->GetColor(); }

int CharacterView::PlayerNumber() const {
  if (!_playerData) return 0;
  // Each device numbers its own players from 1: in a session the room's numbers tell them apart.
  return Role::IsConnected() ? Authority : _playerData->id();
}

void CharacterView::PlacePing(Vector3 place) {
  if (SendsToPeers()) characterPosSynch->RPCPlacePing(Authority, place);
  const Ref<GlobalPool> pool = *GlobalPool::Instance;
  const Ref<SceneObject> flash = pool ? pool->Fetch("VFX_Ping", "VFX/Battle", 10) : Ref<SceneObject>();
  if (!flash) return;
  flash->FindBelow<PointPing>()->SetColor(CharacterColor());
  flash->SetPosition(place);

  const Ref<PointPing> mark = CurrentActivePing();
  mark->SetPosition(place);
  mark->SetActive(true);
  if (const Ref<ParticleSystem> particles = mark->FindBelow<ParticleSystem>()) {
    particles->Stop();
    particles->Play();
  }
}

Ref<PointPing> CharacterView::CurrentActivePing() {
  if (!_currentActivePing) {
    _currentActivePing = Copy(AssetStore::Load<PointPing>("VFX/Battle/VFX_Ping Ground"), {.active = false});
    _currentActivePing->SetColor(CharacterColor());
  }
  return _currentActivePing;
}

void CharacterView::RegenMana(int) { throw std::logic_error("RegenMana is not implemented: heroes have no mana"); }

// Health

int CharacterView::maxHealth() const { return maxHealthVar->Value(); }
void CharacterView::SetMaxHealth(int value) { maxHealthVar->SetValue(value); }
int CharacterView::currentHealth() const { return healthVar->Value(); }

void CharacterView::SetCurrentHealth(int value) {
  if (!characterVariable || characterVariable->Deathable) healthVar->SetValue(value);
}

bool CharacterView::GetHealed(int heal) {
  SetCurrentHealth(std::min(currentHealth() + heal, maxHealth()));
  if (_recolor) _recolor->Blink({1, 3, 1, 1}, 0.5f);
  return true;
}

// Dealing blows

void CharacterView::LightAttack() { _weapon->Attack({}, DamageSourceType::Normal); }
void CharacterView::HeavyAttack() { _weapon->TryHeavyAttack(); }
void CharacterView::ExitWeaponAttacking() { _weapon->Stop(); }
DamageSourceType CharacterView::GetSourceType() { return _weapon->GetDamageType(); }

void CharacterView::UpdateSwingAnimation(const WeaponSwing& swing) {
  UpdateDirectionFromInput();
  for (const auto& [slot, clip] : {std::pair{"c_attack_b", swing.backSwing},
                                   {"c_attack_f", swing.forwardSwing},
                                   {"c_attack_s", swing.sideSwing},
                                   {"c_attack_bs", swing.sideBackSwing},
                                   {"c_attack_fs", swing.sideFrontSwing}})
    if (clip) OverrideAnimatorClip(slot, clip);
  UpdateAnimator();
  SetAnimatorBool("isAttack", true);
  SetAnimatorTrigger("Combo");
}

Routine CharacterView::HitStop(float seconds) {
  Activity stop(*this);
  stop.Switch(animator(), &Animator::SetEnabled, false);
  co_await Seconds(seconds);
}

Routine CharacterView::ExternalAttackCommand() {
  TransitionFSM("Attack");
  co_await Until([this] { return IsInState("Idle"); });
}

// Aiming

void CharacterView::ExitThrow() {
  RaiseIfSet(VariableGetter::GetPlayerThrowCancelTrigger());
  if (const Ref<GridVisualTester> cursor = _itemGrabber->gridVisualTester) cursor->EnableThrowIndicator(false, false);
}

void CharacterView::StartThrowing() {
  if (!_throwingActivity) _throwingActivity = Make<Throwing>(this);
  _throwingActivity->StartThrowing();
}

void CharacterView::StopThrowing() {
  if (_throwingActivity) _throwingActivity->StopThrowing();
}

void CharacterView::StartPointing() {
  if (!_pointingActivity) _pointingActivity = Make<Pointing>(this);
  _pointingActivity->StartPointing();
}

void CharacterView::StopPointing() {
  if (_pointingActivity) _pointingActivity->StopPointing();
}

}  // namespace gearlock
