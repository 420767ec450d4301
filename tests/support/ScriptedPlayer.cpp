#include "tests/support/ScriptedPlayer.h"

#include "engine/input/Input.h"
#include "engine/navigation/NavMesh.h"
#include "engine/navigation/NavMeshObstacle.h"
#include "engine/render/LineRenderer.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/switches/HitSwitches.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/character/aim/Throwing.h"
#include "game/data/definitions/FSMData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/ChargingStationSet.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResourceSet.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/TankProjectileMidAirSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/species/EnemyScrapCarrier.h"
#include "game/gameplay/damage/IStompable.h"
#include "game/gameplay/damage/PortableDamageableBody.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/gameplay/props/ThrowWeapon.h"
#include "game/session/Role.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/cannon/TankCannonStateChanger.h"
#include "game/tank/portals/Portal.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintItemSet.h"
#include "game/tank/scrap/ProjectileCrafter.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "game/tank/scrap/ScrapAbsorber.h"
#include "game/tank/scrap/ScrapColorQueue.h"
#include "game/tank/tiles/ConveyorChargingStation.h"
#include "game/tank/tiles/Trampoline.h"
#include "tests/support/Cells.h"
#include "tests/support/Glance.h"
#include "tests/support/Keys.h"

namespace gearlock {
namespace {

using Grid = ItemGridPositionManager;

constexpr const char *kGrab = "a", *kThrow = "b", *kPunch = "x", *kTurn = "y";
constexpr int kErrandFrames = 8 * 60, kFramesBetweenLooks = 30, kPatientFrames = 3 * 60, kCrossingFrames = 70;
constexpr float kVeryFar = 100;
constexpr int kLagFrames = 8;  // until what has landed shows in the recycler on every peer

/// A guest knows a flight only by its height.
bool Flies(const GrabableComponent& item) {
  return !item.FindAbove<CharacterController>() && (item.airborne() || (Role::IsClient() && item.Position().y > 0.5f));
}

bool Lies(const Ref<GrabableComponent>& item) {
  // What a magpie has swallowed is switched off.
  return item && item->IsEnabled() && !Flies(*item) && !item->FindAbove<CharacterController>();
}

template <class T>
Ref<T> Nearest(const List<Ref<T>>& things, const Vector3& from) {
  Ref<T> best;
  for (const Ref<T>& thing : things)
    if (!best || Distance(thing->Position(), from) < Distance(best->Position(), from)) best = thing;
  return best;
}

/// Without those that have gone since they were seen.
template <class T>
List<Ref<T>> Present(List<Ref<T>> things) {
  things.RemoveWhere([](const Ref<T>& thing) { return !thing || !thing->GetObject().IsActiveInHierarchy(); });
  return things;
}

/// On foot, round the belts. What lies where no hand gets at it counts as very far.
float WayTo(const Vector3& goal, Vector3 from) {
  float length = 0;
  for (const Vector3& corner : NavMesh::CalculatePath(from, NavMesh::SamplePosition(goal, 5).position).corners)
    length += Distance(std::exchange(from, corner), corner);
  return length + (Distance(from, goal) > 3.5f ? kVeryFar : 0);
}

bool CanGetAt(const Vector3& goal, const CharacterView& hero) { return WayTo(goal, hero.Position()) < kVeryFar; }

/// From a belt to the floor beside it.
Vector3 NearestSide(const Vector3& belt, const Vector3& from) {
  const std::array sides{Vector3(2.3f, 0, 0), Vector3(-2.3f, 0, 0), Vector3(0, 0, 2.3f), Vector3(0, 0, -2.3f)};
  return std::ranges::min(sides, {}, [&](const Vector3& side) {
    return NavMesh::SamplePosition(belt + side, 0.7f) ? WayTo(belt + side, from) : 1000;
  });
}

/// A chore is for the nearest hero whose hands are free.
bool IsJobOf(const CharacterView& hero, const Vector3& place) {
  return !Crew().Any([&](const Ref<CharacterView>& mate) {
    return !mate->IsHoldingItem() && !mate->IsDead() &&
           Distance(mate->Position(), place) < Distance(hero.Position(), place);
  });
}

Ref<ProjectileScrapController> ScrapInHandsOf(const CharacterView& hero) {
  const Ref<GrabableComponent> held = hero.itemGrabber()->HeldItem();
  return held ? held->FindBelow<ProjectileScrapController>() : nullptr;
}

const List<Shared<ProjectileBluprintItem>>& Cards() {
  return ProjectileBlueprintController::blueprintOnQueueSet()->Items();
}

List<QueuedScrap> InRecycler() {
  return AssetStore::Load<ScrapColorQueue>("Game/Variable/Tank Battle/ProjectileScrapSet_OnQueue")->scraps();
}

bool FitsACard(List<QueuedScrap> pieces, const ProjectileScrapController& next) {
  pieces.Add({next.ScrapType()});
  return Cards().Any([&](const auto& card) { return card->SlotsFilledBy(pieces).has_value(); });
}

/// The spawners rest then, and any piece has to go, to make room.
bool IsFloorCrowded() {
  constexpr int kCrowded = 8;
  return ProjectileScrapSet::Variable()->ScrapCount() >= kCrowded;
}

/// Whether nothing aboard would go on with what is in the recycler.
bool IsRecipeHopeless() {
  const List<QueuedScrap> begun = InRecycler();
  return !ProjectileScrapSet::Variable()->scraps().Any([&](const auto& scrap) { return FitsACard(begun, *scrap); });
}

/// The pieces that somebody has thrown and that have not come down yet.
List<QueuedScrap> OnTheirWay() {
  List<QueuedScrap> pieces;
  for (const Ref<ProjectileScrapController>& scrap : ProjectileScrapSet::Variable()->scraps())
    if (scrap->compGrabable()->GetLastGrabber() && Flies(*scrap->compGrabable())) pieces.Add({scrap->ScrapType()});
  return pieces;
}

/// Two pieces that are thrown at once make trash, so the crew takes turns: in its order, and when the air is clear.
bool IsTurnToThrow(const CharacterView& hero) {
  for (const Ref<CharacterView>& mate : Crew()) {
    if (mate == &hero) break;
    const Ref<ProjectileScrapController> piece = ScrapInHandsOf(*mate);
    if (piece && mate->IsInState("Throwing") && FitsACard(InRecycler(), *piece)) return false;
  }
  return OnTheirWay().IsEmpty();
}

List<Ref<ConveyorChargingStation>> Stations() { return ChargingStationSet::GetActiveStationSet()->Items(); }

bool HasShell(const EnemyBehaviour& foe) {
  return foe.GetObject().FindAllBelow<SpriteRenderer>().Any([](const auto& part) { return part->Name() == "Shell"; });
}

bool NeedsTheAnvil(EnemyBehaviour& foe) {
  return HasShell(foe) || (foe.onStomp && foe.health->GetReducedDamage(4, DamageSourceType::Normal) == 0);
}

/// The broken portals that shots should pass; heroes are kept out of those.
List<Ref<Portal>> GapsInTheLine() {
  List<Ref<Portal>> portals = *Portal::activePortals;
  portals.RemoveWhere(
      [](const Ref<Portal>& portal) { return !portal->IsBroken() || !portal->Find<NavMeshObstacle>(); });
  return portals;
}

/// The damage that a shot would deal or prevent there, by the first enemy shot that it would meet.
int WorthOfLane(const ItemResourceInstanceData& shot, bool isTop) {
  for (const Ref<TankProjectileMidAirView>& other : GlobalConstant::instance()->tpMidAirEnemySet->projectiles) {
    if (!other || other->IsDead() || other->xOffsetPosition < 0.4f ||
        (other->GetObject().LocalPosition().y > 0) != isTop)
      continue;
    const bool stopsIt = shot.GetMaxDurability() >= other->data->CurrentDurability();
    const bool fliesOn = shot.CurrentDurability() > other->data->GetMaxDurability();
    return (stopsIt ? other->data->CurrentDamage() : 0) + (fliesOn ? shot.CurrentDamage() : 0);
  }
  return shot.CurrentDamage();
}

/// The damage that it would deal to the enemy tank.
float WorthOfRecipe(const ProjectileBluprintItem& blueprint) {
  const ItemResourceInstanceData& shot = *blueprint.projectileInstance;
  const Ref<TankVariable> enemy = TankData::GetEnemyTank()->TankVariable();
  const GlobalConstant& rules = *GlobalConstant::instance();
  const auto damage = static_cast<float>(shot.CurrentDamage());
  if (enemy && enemy->IsWeakToProjectile(shot.currentData))
    return damage * (1 + rules.TankWeaknessBonusDamagePercentage);
  if (enemy && enemy->IsResistToProjectile(shot.currentData)) return damage * rules.TankResistanceDamageMultiplier;
  return damage;
}

}  // namespace

List<BeltHome> BeltHome::OfAllBelts() {
  List<BeltHome> homes;
  for (const Ref<ConnectibleObject>& piece : SceneManager::FindAll<ConnectibleObject>())
    if (const auto belt = piece->Find<GrabableComponent>())
      homes.Add({belt, CellOf(*belt), piece->connectibleState.InwardDirection()});
  for (const Ref<Trampoline>& trampoline : SceneManager::FindAll<Trampoline>())
    homes.Add({trampoline->Find<GrabableComponent>(), CellOf(*trampoline), nullptr});
  return homes;
}

bool BeltHome::IsTurnedRight() const {
  return !inward || belt->Find<ConnectibleObject>()->connectibleState.InwardDirection() == inward;
}

bool BeltHome::IsWorn() const {
  const Ref<PipeAssembler> piece = belt->Find<PipeAssembler>();
  return piece && (piece->IsBreak() || piece->IsWarning()) && !Stations().IsEmpty();
}

bool BeltHome::IsInPlace() const { return CellOf(*belt) == cell && IsTurnedRight(); }

ScriptedPlayer::ScriptedPlayer(TestGame& game, int seed)
    : _id(VariableGetter::GetActivePlayerDataSet()->ActivePlayerCount() + 1), _random(_id + seed) {
  game.Step();  // the game notices the gamepad
  const Ref<PlayerDataVariable> seat = VariableGetter::GetPlayerData(_id);
  seat->Player()->AddController(Input::Current().Controllers(ControllerType::Joystick).Last());
  VariableGetter::GetActivePlayerDataSet()->Add(seat);
}

void ScriptedPlayer::Play() {
  ++_frame;
  if (_button) SetButton(std::exchange(_button, nullptr), false);
  if (_frame < _mashEnd) {
    Mash();
  } else {
    _stick = {};
    if (_frame >= _nextLook) LookAround();
    for (const Ref<CharacterView>& hero : Present(Crew()))
      if (hero->playerData()->id() == _id) Act(*hero);
  }
  SetStick(_stick);
}

void ScriptedPlayer::LookAround() {
  _nextLook = _frame + kFramesBetweenLooks;
  const Glance glance;
  _foes = glance.All<EnemyBehaviour>();
  _shunnedFoes.RemoveWhere([&](const auto& shunned) { return _frame > shunned.second; });
  _troubles = glance.All<ChannelableComponent>();
  _switches = glance.All<HitSwitchController>();
  _lever = {};
  for (const Ref<CharacterView>& hero : Crew()) {  // the one that somebody is nearest to
    const Ref<TankCannonStateChanger> own = Nearest(glance.All<TankCannonStateChanger>(), hero->Position());
    const auto way = [](const auto& lever) {
      return Distance(Nearest(Crew(), lever->Position())->Position(), lever->Position());
    };
    if (own && (!_lever || way(own) < way(_lever))) _lever = own;
  }
  _anvil = glance.First<ThrowWeapon>();
  if (!newcomer) return;
  _noticedAt.RemoveWhere([](const auto& known) { return !known.first || !known.first->IsActiveInHierarchy(); });
  const auto isUnseen = [&](const auto& thing) { return !HasNoticed(&thing->GetObject()); };
  _foes.RemoveWhere(isUnseen);
  _troubles.RemoveWhere(isUnseen);
}

float ScriptedPlayer::StillHas(float Newcomer::*figure) const {
  return newcomer ? *newcomer.*figure * std::exp2(-practice / 3600.0f / newcomer->halvesAfter) : 0;
}

int ScriptedPlayer::Delay(float Newcomer::*seconds) {
  return newcomer ? static_cast<int>(60 * StillHas(seconds) * _random.Range(0.4f, 1.6f)) : 0;
}

/// Not until it has been there for a while. The first of a kind makes a newcomer stand still.
bool ScriptedPlayer::HasNoticed(const Ref<SceneObject>& thing) {
  int known = _noticedAt.FindIndex([&](const auto& other) { return other.first == thing; });
  if (known < 0) {
    known = _noticedAt.Count();
    _noticedAt.Add({thing, _frame + Delay(&Newcomer::overlooks)});
  }
  if (_frame < _noticedAt[known].second) return false;
  if (_knownKinds.insert(thing->Name()).second) _readsUntil = _frame + Delay(&Newcomer::reads);
  return true;
}

void ScriptedPlayer::LetGo() {
  if (_button) SetButton(std::exchange(_button, nullptr), false);
  SetStick({});
}

void ScriptedPlayer::RunAbout() {
  ++_frame;
  if (_button) SetButton(std::exchange(_button, nullptr), false);
  for (const Ref<CharacterView>& hero : Present(Crew()))  // whoever takes aim steers the target instead
    if (hero->playerData()->id() == _id && hero->IsInState("Throwing")) Tap(kThrow);
  SetStick({_frame / 40 % 2 == 0 ? 1.0f : -1.0f, 0});
}

/// The nearest of the eight ways that keys have.
static void PushKeys(const Vector2& way) {
  const float least = 0.38f * way.Length();  // the sine of half an eighth of a turn
  SetKeyDown(KeyCode::D, way.x > least);
  SetKeyDown(KeyCode::A, way.x < -least);
  SetKeyDown(KeyCode::W, way.y > least);
  SetKeyDown(KeyCode::S, way.y < -least);
}

void ScriptedPlayer::SetStick(const Vector2& way) {
  if (thumbs) return thumbs->Push(way);
  if (usesKeys) return PushKeys(way);
  _pad.SetAxis("leftx", way.x);
  _pad.SetAxis("lefty", way.y);
}

void ScriptedPlayer::SetButton(const char* button, bool isDown) {
  if (usesKeys) {
    using enum KeyCode;
    return SetKeyDown(button == kGrab ? K : button == kThrow ? L : button == kPunch ? J : I, isDown);
  }
  if (!thumbs) return _pad.SetButton(button, isDown);
  if (!isDown) return thumbs->Lift();
  thumbs->Press(button == kGrab ? "Grab" : button == kThrow ? "Throw" : button == kPunch ? "Punch" : "Turn");
}

void ScriptedPlayer::Act(CharacterView& hero) {
  const std::string state = hero.stateMachine()->ActiveStateName();
  const Ref<EnemyBehaviour> foe = isResting || onlyFeeds ? nullptr : NearestFoe(hero);
  const Ref<GrabableComponent> held = hero.itemGrabber()->HeldItem();
  if (newcomer && held && IsBelt(held) && !std::exchange(_hasFetched, true))
    _readsUntil = _frame + Delay(&Newcomer::thinks);
  if (_frame < _readsUntil) return;
  if (foe && !IsBusyWithABelt(hero, *foe) && (held ? static_cast<bool>(held->Find<ThrowWeapon>()) : state == "Idle"))
    return Fight(hero, *foe);
  if (held) {
    _hasFetched = true;
    if (held == _wanted) _vainTries = 0;
    _thinksUntil = _frame + thinkingFrames + Delay(&Newcomer::thinks);
  }
  if (state == "Throwing") return Aim(hero);
  if (state == "IdleCarrying") return Deliver(hero);
  if (!held) _heldFrames = _clearFrames = 0;
  if (isResting || (!onlyFeeds && Mend(hero, state)) || state != "Idle") return;
  if (aimsUp && aimsUp != TankData::GetTankIsAimUp(false)->Value()) return PunchTheLever(hero);
  if (mindsTheAim && !_isForgetful && TurnTheCannon(hero)) return;
  if (worksMachines && !_isForgetful && WorkAMachine(hero)) return;
  if (_frame < _thinksUntil) return;
  const bool isLineInNeed = _frame + kFramesBetweenLooks == _nextLook && !IsBelt(_wanted) && BeltInNeed(hero);
  if (_hasFetched || _frame > _errandEnd || !Lies(_wanted) || (isLineInNeed && !_isWild)) ChooseErrand(hero);
  Fetch(hero);
}

/// False when there is no need. It is for whoever is nearest to the switch, while a projectile is on the belts.
bool ScriptedPlayer::TurnTheCannon(CharacterView& hero) {
  const auto& loaded = GlobalConstant::instance()->itemResActiveSet->items;
  if (!_lever || loaded.IsEmpty() || Distance(hero.Position(), _lever->Position()) > 24) return false;
  if (Nearest(Crew(), _lever->Position()) != &hero) return false;
  const ItemResourceInstanceData& next = *loaded.First()->GetData();
  const bool isAimingUp = TankData::GetTankIsAimUp(false)->Value();
  if (WorthOfLane(next, !isAimingUp) <= WorthOfLane(next, isAimingUp) || !CanGetAt(_lever->Position(), hero))
    return false;
  PunchTheLever(hero);
  return true;
}

void ScriptedPlayer::PunchTheLever(CharacterView& hero) {
  if (_lever) Punch(hero, _lever->Position());
}

/// False when none is ready nearby. Armoured skin is left alone: it costs more than it saves unless it is well timed.
bool ScriptedPlayer::WorkAMachine(CharacterView& hero) {
  for (const Ref<HitSwitchController>& machine : Present(_switches)) {
    if (machine->IsOnCooldown() || machine.As<ArmoredSkinSwitchController>()) continue;
    if (Distance(hero.Position(), machine->Position()) > 9 || !IsJobOf(hero, machine->Position())) continue;
    if (WayTo(machine->Position(), hero.Position()) > 12) continue;
    Punch(hero, machine->Position());
    return true;
  }
  return false;
}

void ScriptedPlayer::Punch(CharacterView& hero, const Vector3& target) {
  WalkTo(hero, target);
  if (Distance(hero.Position(), target) < 3) Tap(kPunch);
}

void ScriptedPlayer::ChooseErrand(CharacterView& hero) {
  // The floor nearest to a thing may lie behind a fixed belt: who has walked in vain tries another side.
  const bool walkedInVain = !std::exchange(_hasFetched, false) && _frame > _errandEnd && Lies(_wanted);
  _approach = walkedInVain ? Vector3(_random.Range(-2.0f, 2.0f), 0, _random.Range(-2.0f, 2.0f)) : Vector3();
  if (walkedInVain) _shunned = _wanted;
  _errandEnd = _frame + kErrandFrames;
  const bool wasBusy = !_wanted.IsSameAs(Ref<GrabableComponent>());  // whoever waits chooses anew in every frame
  _isWild = wasBusy && _random.Range(0.0f, 1.0f) < mischief;
  if (_isWild) {
    const List<Ref<GrabableComponent>> items = SceneManager::FindAll<GrabableComponent>();
    _wanted = items[_random.Range(0, items.Count())];
    if (_random.Range(0, 3) == 0) _mashEnd = _frame + _random.Range(30, 150);
    return;
  }
  SpareABeltOutOfReach();
  _wanted = BeltInNeed(hero);
  if (_wanted && !walkedInVain) _approach = NearestSide(_wanted->Position(), hero.Position());
  if (!_wanted) _wanted = ChooseScrap(hero);
  if (newcomer && _wanted) GoAstray(hero);
}

void ScriptedPlayer::GoAstray(const CharacterView& hero) {
  _miss = {};
  _isHasty = false;
  _isForgetful = Happens(&Newcomer::forgets);
  if (Happens(&Newcomer::strays)) {
    _straysUntil = _frame + _random.Range(60, 150);
    _detour = hero.Position() + Vector3(_random.Range(-8.0f, 8.0f), 0, _random.Range(-8.0f, 8.0f));
  }
  if (IsBelt(_wanted)) return;
  if (Happens(&Newcomer::lifts)) {
    List<Ref<GrabableComponent>> belts;
    for (const BeltHome& home : beltsToKeep)
      if (home.belt && home.IsInPlace() && Lies(home.belt)) belts.Add(home.belt);
    if (!belts.IsEmpty()) _wanted = Nearest(belts, hero.Position());
  } else if (Happens(&Newcomer::slips)) {
    List<Ref<GrabableComponent>> misfits;
    for (const Ref<ProjectileScrapController>& scrap : ProjectileScrapSet::Variable()->scraps())
      if (Lies(scrap->compGrabable()) && !FitsACard(InRecycler(), *scrap)) misfits.Add(scrap->compGrabable());
    _isHasty = !misfits.IsEmpty() && _random.Range(0, 2) == 0;
    if (_isHasty)
      _wanted = Nearest(misfits, hero.Position());
    else
      _miss = std::array{Vector2Int(1, 0), Vector2Int(-1, 0), Vector2Int(0, 1), Vector2Int(0, -1)}[_random.Range(0, 4)];
  }
}

/// Who has come for a belt three times and got hold of others leaves it for half a minute.
void ScriptedPlayer::SpareABeltOutOfReach() {
  if (!IsBelt(_wanted) || ++_vainTries < 3) return;
  _sparedBelt = _wanted;
  _sparedUntil = _frame + 30 * 60;
  _vainTries = 0;
}

/// One that is out of its place, or else a worn one. One belt at a time goes to the station, and back before the next.
Ref<GrabableComponent> ScriptedPlayer::BeltInNeed(const CharacterView& hero) const {
  Ref<GrabableComponent> stray, worn;
  bool isLineOpen = false;
  for (const BeltHome& home : beltsToKeep) {
    if (!home.belt) continue;
    const bool isAway = !home.IsInPlace() || !Lies(home.belt);
    isLineOpen = isLineOpen || isAway;
    if (!isAway && home.belt == _sparedBelt && _frame < _sparedUntil) continue;
    if (!Lies(home.belt) || !(isAway || (home.IsWorn() && !_isForgetful)) || !IsJobOf(hero, home.belt->Position()))
      continue;
    if (stray && !CanGetAt(home.belt->Position(), hero)) continue;
    (isAway ? stray : worn) = home.belt;
  }
  return stray || isLineOpen ? stray : worn;
}

bool ScriptedPlayer::IsLineWhole() const {
  return !beltsToKeep.Any([](const BeltHome& home) { return home.belt && !(home.IsInPlace() && Lies(home.belt)); });
}

bool ScriptedPlayer::IsBelt(const Ref<GrabInteractible>& item) const {
  return item && beltsToKeep.Any([&](const BeltHome& home) { return home.belt == item; });
}

/// The nearest piece that a card needs and that no mate is bringing. Best is one that completes a recipe.
Ref<GrabableComponent> ScriptedPlayer::ChooseScrap(const CharacterView& hero) const {
  // How much further each is worth walking.
  constexpr float kWayForAPoint = 3, kWayToComplete = 30, kWayToLeaveItToAMate = 9;
  List<QueuedScrap> begun = InRecycler();
  begun.AddRange(OnTheirWay());
  List<int> carried;
  for (const Ref<CharacterView>& mate : Crew())
    if (const Ref<ProjectileScrapController> piece = ScrapInHandsOf(*mate)) carried.Add(piece->ScrapType());

  List<Ref<GrabableComponent>> lying;
  Ref<GrabableComponent> best;
  float leastCost = 0;
  for (const Ref<ProjectileScrapController>& scrap : ProjectileScrapSet::Variable()->scraps())
    if (Lies(scrap->compGrabable())) lying.Add(scrap->compGrabable());
  const bool onlyCompletes = _hasWaitedInVain || Crew().Count() == 1;
  for (const Shared<ProjectileBluprintItem>& card : Cards()) {
    List<int> missing = card->recipe;
    const bool isBegun = !begun.IsEmpty() && card->SlotsFilledBy(begun);
    if (onlyCompletes && begun.Count() == 1 && !isBegun) continue;
    if (isBegun)
      for (const QueuedScrap& piece : begun) missing.Remove(piece.type);
    for (const int type : carried) missing.Remove(type);
    for (const Ref<GrabableComponent>& piece : lying) {
      if (!missing.Contains(piece->FindBelow<ProjectileScrapController>()->ScrapType())) continue;
      const float cost = WayTo(piece->Position(), hero.Position()) + (piece == _shunned ? kWayToComplete * 2 : 0) -
                         (isBegun ? kWayToComplete : 0) +
                         (IsJobOf(hero, piece->Position()) ? 0 : kWayToLeaveItToAMate) -
                         (mindsTheElements ? kWayForAPoint * WorthOfRecipe(*card) : 0);
      if (best && cost >= leastCost) continue;
      best = piece;
      leastCost = cost;
    }
  }
  return !best && IsFloorCrowded() ? Nearest(lying, hero.Position()) : best;
}

Ref<EnemyBehaviour> ScriptedPlayer::NearestFoe(const CharacterView& hero) const {
  List<Ref<EnemyBehaviour>> foes = Present(_foes);
  foes.RemoveWhere([&](const Ref<EnemyBehaviour>& foe) { return !IsWorthAFight(hero, *foe); });
  return Nearest(foes, hero.Position());
}

/// Whoever is nearest deals with a boarder, and the others stay at their work. The more hands and boarders there are,
/// the further it goes for one, and any way for one that steals.
bool ScriptedPlayer::IsWorthAFight(const CharacterView& hero, EnemyBehaviour& foe) const {
  if (foe.GetObject().LocalScale() == Vector3() || foe.health->GetHealth() <= 0) return false;
  if (_shunnedFoes.Any([&](const auto& shunned) { return shunned.first == &foe; })) return false;
  const float distance = Distance(foe.Position(), hero.Position());
  const float reach = guardRadius * (Crew().Count() + _foes.Count() - 1);
  if (_anvil && NeedsTheAnvil(foe)) {
    const Ref<GrabableComponent> anvil = _anvil->Find<GrabableComponent>();
    if (hero.itemGrabber()->HeldItem() == anvil) return true;
    const bool comesUpByItself = !HasShell(foe);
    if (comesUpByItself && Distance(anvil->Position(), hero.Position()) > guardRadius) return false;
    return distance <= reach && !anvil->FindAbove<CharacterController>() && IsJobOf(hero, anvil->Position());
  }
  if (!IsJobOf(hero, foe.Position())) return distance <= guardRadius / 2;
  const Ref<EnemyScrapCarrier> magpie = foe.Find<EnemyScrapCarrier>();
  const bool isThief = foe.GetObject().Name().starts_with("Gremlin") || (magpie && !magpie->CarriedScrap().IsEmpty());
  if (distance > reach && !isThief) return false;
  return distance <= guardRadius || CanGetAt(foe.Position(), hero);
}

/// Then only a boarder at arm's length distracts it.
bool ScriptedPlayer::IsBusyWithABelt(const CharacterView& hero, const EnemyBehaviour& foe) const {
  return Crew().Count() > 1 && IsBelt(_wanted) && !IsLineWhole() &&
         Distance(hero.Position(), foe.Position()) > guardRadius / 2;
}

/// Belts may lie between them, and then it has better things to do than to stand there.
bool ScriptedPlayer::IsFightInVain(const CharacterView& hero, EnemyBehaviour& foe) {
  const bool isNew = _foe != &foe;
  if (isNew || foe.health->GetHealth() < _foeHealth) _fightEnd = _frame + kErrandFrames / 2;
  _foe = &foe;
  _foeHealth = foe.health->GetHealth();
  if (_frame <= _fightEnd && (!isNew || CanGetAt(foe.Position(), hero))) return false;
  _shunnedFoes.Add({_foe, _frame + kErrandFrames});
  _foe = nullptr;
  return true;
}

/// With the anvil against shells, else with fists.
void ScriptedPlayer::Fight(CharacterView& hero, EnemyBehaviour& foe) {
  if (IsFightInVain(hero, foe)) return;
  _errandEnd = _frame + kErrandFrames;
  _approach = {};
  if (hero.IsHoldingItem()) {
    _destination = Grid::GetIntGridPositionAt(foe.Position());
    if (hero.IsInState("Throwing")) return Aim(hero);
    if (Distance(hero.Position(), foe.Position()) < 8) return Tap(kThrow);
    return WalkTo(hero, foe.Position());
  }
  if (_anvil && NeedsTheAnvil(foe)) {
    _wanted = _anvil->Find<GrabableComponent>();
    if (Lies(_wanted)) Fetch(hero);
    return;
  }
  const Ref<PortableDamageableBody> weakSpot = foe.FindBelow<PortableDamageableBody>();
  const Vector3 goal = weakSpot ? weakSpot->Position() : foe.Position();
  WalkTo(hero, goal);
  if (Distance(hero.Position(), goal) < 2.8f) Tap(kPunch);
}

/// False when there is nothing to mend here.
bool ScriptedPlayer::Mend(CharacterView& hero, const std::string& state) {
  const Ref<GrabInteractible> marked = hero.GetNearestGrabable();
  const auto atHand = marked.As<ChannelableComponent>();
  const bool isAtHand = atHand && (!newcomer || _troubles.Contains(atHand));
  const bool isTugging = state == "PickingUp" && !hero.IsHoldingItem() && (isAtHand || IsBelt(marked));
  if (state == "Channeling" || isTugging) {
    SetButton(_button = kGrab, true);
    return true;
  }
  if (state != "Idle") return false;
  if (isAtHand) {
    Tap(kGrab);
    return true;
  }
  if (const Ref<Portal> gap = Nearest(GapsInTheLine(), hero.Position()); gap && IsJobOf(hero, gap->Position())) {
    WalkTo(hero, gap->Position());
    return true;
  }
  const Ref<ChannelableComponent> trouble = Nearest(Present(_troubles), hero.Position());
  const bool isBattered = TankData::GetTankHealth(false)->Value() * 3 < TankData::GetTankMaxHealth(false)->Value();
  const float reach = mendRadius * (isBattered ? 6 : Crew().Count());  // a mended floor gives health back
  const bool hasTime = _frame < _errandEnd - kErrandFrames * 3 / 4 && _wanted && (!IsBelt(_wanted) || IsLineWhole());
  if (!trouble || !hasTime || trouble->IsCurrentlyInteracted() ||
      Distance(trouble->Position(), hero.Position()) > reach || !IsJobOf(hero, trouble->Position()) ||
      !CanGetAt(trouble->Position(), hero))
    return false;
  if (marked && CellOf(*marked) == CellOf(*trouble))
    Tap(kGrab);  // it lies on top
  else
    WalkTo(hero, trouble->Position());
  return true;
}

std::string ScriptedPlayer::Tell() const {
  std::string text;
  const auto cell = [](const Vector2Int& cell) { return fmt::format("{}/{}", cell.x, cell.y); };
  const auto name = [&](const auto& thing) {
    return thing ? thing->GetObject().Name() + " at " + cell(CellOf(*thing)) : "nothing";
  };
  for (const Ref<CharacterView>& hero : Present(Crew()))
    if (hero->playerData()->id() == _id)
      text = fmt::format("{}, {}, holds {}, wants {}", name(hero), hero->stateMachine()->ActiveStateName(),
                         name(hero->itemGrabber()->HeldItem()), name(_wanted));
  for (const BeltHome& home : beltsToKeep)
    if (home.belt && !(home.IsInPlace() && Lies(home.belt)))
      text += fmt::format("; {} belongs to {}", name(home.belt), cell(home.cell));
  for (const Ref<EnemyBehaviour>& foe : Present(_foes))
    text += fmt::format("; {} with {}", name(foe), foe->health->GetHealth());
  return text;
}

void ScriptedPlayer::Mash() {
  if (_random.Range(0, 15) == 0) _stick = {_random.Range(-1.0f, 1.0f), _random.Range(-1.0f, 1.0f)};
  if (_random.Range(0, 4) == 0) _button = std::array{kGrab, kThrow, kPunch, kTurn}[_random.Range(0, 4)];
  if (_button) SetButton(_button, true);
}

void ScriptedPlayer::Fetch(CharacterView& hero) {
  if (!_wanted) {
    Punch(hero, Nearest(ProjectileCrafter::ActiveProjectileCrafter(), hero.Position())->Position());
  } else if (const Ref<PipeAssembler> belt = _wanted->Find<PipeAssembler>();
             belt && belt->IsCharging() && (belt->IsBreak() || belt->IsWarning())) {
    if (hero.GetNearestGrabable() != _wanted) WalkTo(hero, _wanted->Position());
  } else if (const auto inReach = hero.GetNearestGrabable();
             inReach == _wanted ||
             (inReach && (!IsBelt(inReach) || IsBelt(_wanted)) && _frame > _errandEnd - kErrandFrames / 2)) {
    Tap(kGrab);  // after a long while, whatever is in the way
  } else if (IsBelt(inReach) && !CanGetAt(_wanted->Position(), hero)) {
    _crossesUntil = _frame + kCrossingFrames;
    Tap(kGrab);  // where the line shuts it in, it lifts a belt, steps through the gap and puts the belt back
  } else {
    WalkTo(hero, _wanted->Position());
  }
}

void ScriptedPlayer::Deliver(CharacterView& hero) {
  const Ref<GrabableComponent> item = hero.itemGrabber()->HeldItem();
  if (_heldFrames > kPatientFrames) return PutDown();
  if (_frame < _crossesUntil && Lies(_wanted)) return WalkTo(hero, _wanted->Position());
  const int home = beltsToKeep.FindIndex([&](const BeltHome& belt) { return belt.belt == item; });
  if (_isWild || _frame > _errandEnd + kErrandFrames) {
    _destination =
        Grid::ClampPositionToInsideGrid(CellOf(hero) + Vector2Int(_random.Range(-2, 3), _random.Range(-2, 3)));
  } else if (home >= 0 && beltsToKeep[home].IsWorn()) {
    _destination = CellOf(*Nearest(Stations(), hero.Position()));
  } else if (home >= 0) {
    if (!beltsToKeep[home].IsTurnedRight()) return Tap(kTurn);
    _destination = beltsToKeep[home].cell;
  } else if (!ScrapInHandsOf(hero)) {
    _destination =
        Grid::ClampPositionToInsideGrid(CellOf(hero) + Vector2Int(_random.Range(-1, 2), _random.Range(-1, 2)));
  } else {
    _destination =
        Grid::ClampPositionToInsideGrid(CellOf(*ScrapAbsorber::GetNearestActiveAbsorber(hero.Position())) + _miss);
  }
  if (Throwing::GetThrowDistance(CellOf(hero), _destination) <= hero.constants->defaultThrowDistance)
    Tap(kThrow);
  else
    WalkTo(hero, Grid::GetWorldPositionByGrid(_destination));
}

void ScriptedPlayer::Aim(CharacterView& hero) {
  const Ref<LineRenderer> arc = hero.itemGrabber()->Cursor()->FindBelow<LineRenderer>();
  if (!arc) return;  // the item is on its way already
  const Vector2Int way = _destination - Grid::GetIntGridPositionAt(arc->Points().Last());
  if (_frame > _errandEnd + kErrandFrames) return Tap(kGrab);
  if (way == Vector2Int()) return Release(hero);
  if (thumbs) return thumbs->PointAt(Grid::GetWorldPositionByGrid(_destination));
  _stick = Vector2(Clamp(way.x, -1, 1), Clamp(way.y, -1, 1));
}

/// Turning about, until there is room in front.
void ScriptedPlayer::PutDown() {
  _stick = Vector2(_random.Range(-1.0f, 1.0f), _random.Range(-1.0f, 1.0f)).Normalized();
  Tap(kGrab);
}

/// Scrap is held until its turn has come. A piece that is not called for in a while is put down.
void ScriptedPlayer::Release(CharacterView& hero) {
  const Ref<ProjectileScrapController> piece = ScrapInHandsOf(hero);
  // A mate who stands there with empty hands would catch the belt, and throw it back.
  const Vector3 target = Grid::GetWorldPositionByGrid(_destination);
  const auto wouldCatch = [&](const Ref<CharacterView>& mate) {
    return mate != &hero && !mate->IsHoldingItem() && Distance(mate->Position(), target) < 3;
  };
  if (IsBelt(hero.itemGrabber()->HeldItem()) && Present(Crew()).Any(wouldCatch) && ++_heldFrames <= kPatientFrames)
    return;
  if (!piece || mischief > 0 || _isHasty) return Tap(kGrab);
  const bool wouldFallOff = !InRecycler().IsEmpty() && !IsLineWhole();
  const bool isDue = !wouldFallOff && (FitsACard(InRecycler(), *piece) || (IsFloorCrowded() && IsRecipeHopeless()));
  _clearFrames = isDue && IsTurnToThrow(hero) ? _clearFrames + 1 : 0;
  if (_clearFrames > (Role::IsConnected() ? kLagFrames : 0)) {
    _hasWaitedInVain = false;
    return Tap(kGrab);
  }
  if (isDue || ++_heldFrames <= kPatientFrames) return;
  _hasWaitedInVain = true;
  Tap(kThrow);
}

void ScriptedPlayer::WalkTo(CharacterView& hero, const Vector3& errand) {
  const Vector3 goal = _frame < _straysUntil ? NavMesh::SamplePosition(_detour, 5).position : errand;
  Vector3 next = goal;
  // Right beside the goal it is enough to face it: it may stand where nobody can walk.
  if (Distance(hero.Position(), goal) > 3) {
    const NavMeshPath path =
        NavMesh::CalculatePath(hero.Position(), NavMesh::SamplePosition(goal + _approach, 5).position);
    const int ahead =
        path.corners.FindIndex([&](const Vector3& corner) { return (corner - hero.Position()).XZ().Length() > 0.4f; });
    if (ahead >= 0) next = path.corners[ahead];
  }
  _stick = (next - hero.Position()).XZ().Normalized();
  if (Distance(hero.Position(), goal) > 3) GetUnstuck(hero);
}

/// Who walks without getting anywhere tries another way for a moment.
void ScriptedPlayer::GetUnstuck(const CharacterView& hero) {
  constexpr int kStuckFrames = 45, kSidestepFrames = 20;
  if (Distance(hero.Position(), _stuckAt) > 1 || _stuckFrames >= kStuckFrames + kSidestepFrames) {
    _stuckAt = hero.Position();
    _stuckFrames = 0;
  }
  if (++_stuckFrames == kStuckFrames)
    _sidestep = Vector2(_random.Range(-1.0f, 1.0f), _random.Range(-1.0f, 1.0f)).Normalized();
  if (_stuckFrames >= kStuckFrames) _stick = _sidestep;
}

void ScriptedPlayer::Tap(const char* button) {
  constexpr int kFramesBetweenTaps = 8;
  if (_frame % kFramesBetweenTaps == 0) SetButton(_button = button, true);
}

}  // namespace gearlock
