#include "tests/support/ScriptedPlayer.h"

#include "engine/input/Input.h"
#include "engine/navigation/NavMesh.h"
#include "engine/navigation/NavMeshObstacle.h"
#include "engine/render/LineRenderer.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterView.h"
#include "game/character/aim/Throwing.h"
#include "game/data/definitions/FSMData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResourceSet.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/TankProjectileMidAirSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/ShellHint.h"
#include "game/gameplay/damage/IStompable.h"
#include "game/gameplay/damage/PortableDamageableBody.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/gameplay/props/ThrowWeapon.h"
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
#include "tests/support/Keys.h"

namespace gearlock {
namespace {

using Grid = ItemGridPositionManager;

constexpr const char *kGrab = "a", *kThrow = "b", *kPunch = "x", *kTurn = "y";
constexpr int kErrandFrames = 8 * 60;

bool Lies(const Ref<GrabableComponent>& item) {
  return item && !item->airborne() && !item->FindAbove<CharacterController>();
}

template <class T>
Ref<T> Nearest(const List<Ref<T>>& things, const Vector3& from) {
  Ref<T> best;
  for (const Ref<T>& thing : things)
    if (!best || Distance(thing->Position(), from) < Distance(best->Position(), from)) best = thing;
  return best;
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
  return piece && (piece->IsBreak() || piece->IsWarning()) && SceneManager::FindFirst<ConveyorChargingStation>();
}

bool BeltHome::IsInPlace() const { return CellOf(*belt) == cell && IsTurnedRight(); }

ScriptedPlayer::ScriptedPlayer(TestGame& game, int seed)
    : _id(VariableGetter::GetActivePlayerDataSet()->ActivePlayerCount() + 1), _random(_id + seed) {
  game.Step();  // the game notices the gamepad
  const Ref<PlayerDataVariable> seat = VariableGetter::GetPlayerData(_id);
  seat->Player()->AddController(Input::Current().SystemPlayer()->Controllers(ControllerType::Joystick).Last());
  VariableGetter::GetActivePlayerDataSet()->Add(seat);
}

void ScriptedPlayer::Play() {
  ++_frame;
  if (_button) SetButton(std::exchange(_button, nullptr), false);
  if (_frame < _mashEnd) {
    Mash();
  } else {
    _stick = {};
    for (const Ref<CharacterView>& hero : SceneManager::FindAll<CharacterView>())
      if (hero->playerData()->id() == _id) Act(*hero);
  }
  SetStick(_stick);
}

void ScriptedPlayer::LetGo() {
  if (_button) SetButton(std::exchange(_button, nullptr), false);
  SetStick({});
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
  const Ref<EnemyBehaviour> foe = isResting ? nullptr : NearestFoe(hero.Position());
  const Ref<GrabableComponent> held = hero.itemGrabber()->HeldItem();
  if (foe && (held ? static_cast<bool>(held->Find<ThrowWeapon>()) : state == "Idle")) return Fight(hero, *foe);
  if (state == "Throwing") return Aim(hero);
  if (state == "IdleCarrying") return Deliver(hero);
  if (isResting || Mend(hero, state) || state != "Idle") return;
  if (aimsUp && aimsUp != TankData::GetTankIsAimUp(false)->Value()) return PunchTheLever(hero);
  if (mindsTheAim && TurnTheCannon(hero)) return;
  if (_frame > _errandEnd || !Lies(_wanted)) ChooseErrand(hero);
  Fetch(hero);
}

/// False when there is no need. It is for whoever is nearest to the switch, while a projectile is on the belts.
bool ScriptedPlayer::TurnTheCannon(CharacterView& hero) {
  const auto lever = SceneManager::FindFirst<TankCannonStateChanger>();
  const auto& loaded = GlobalConstant::instance()->itemResActiveSet->items;
  if (!lever || loaded.IsEmpty() || Distance(hero.Position(), lever->Position()) > 24) return false;
  if (Nearest(SceneManager::FindAll<CharacterView>(), lever->Position()) != &hero) return false;
  const ItemResourceInstanceData& next = *loaded.First()->GetData();
  const bool isAimingUp = TankData::GetTankIsAimUp(false)->Value();
  if (WorthOfLane(next, !isAimingUp) <= WorthOfLane(next, isAimingUp)) return false;
  PunchTheLever(hero);
  return true;
}

void ScriptedPlayer::PunchTheLever(CharacterView& hero) {
  const Vector3 lever = SceneManager::FindFirst<TankCannonStateChanger>()->Position();
  WalkTo(hero, lever);
  if (Distance(hero.Position(), lever) < 3) Tap(kPunch);
}

void ScriptedPlayer::ChooseErrand(CharacterView& hero) {
  // The floor nearest to a thing may lie behind a fixed belt: who has walked in vain tries another side.
  const bool walkedInVain = _frame > _errandEnd && Lies(_wanted);
  _approach = walkedInVain ? Vector3(_random.Range(-2.0f, 2.0f), 0, _random.Range(-2.0f, 2.0f)) : Vector3();
  _errandEnd = _frame + kErrandFrames;
  const List<Ref<GrabableComponent>> items = SceneManager::FindAll<GrabableComponent>();
  const bool wasBusy = !_wanted.IsSameAs(Ref<GrabableComponent>());  // whoever waits chooses anew in every frame
  _isWild = wasBusy && _random.Range(0.0f, 1.0f) < mischief;
  if (_isWild) {
    _wanted = items[_random.Range(0, items.Count())];
    if (_random.Range(0, 3) == 0) _mashEnd = _frame + _random.Range(30, 150);
    return;
  }
  _wanted = NearestUsefulScrap(hero.Position());
  // One belt at a time goes to the station, and back before the next.
  Ref<GrabableComponent> worn, stray;
  bool isStationBusy = false;
  for (const BeltHome& home : beltsToKeep) {
    if (!Lies(home.belt)) continue;
    if (home.IsWorn() && home.belt->Find<PipeAssembler>()->IsCharging())
      isStationBusy = true;
    else if (home.IsWorn())
      worn = home.belt;
    else if (!home.IsInPlace())
      stray = home.belt;
  }
  if (isStationBusy) _errandEnd = _frame + kErrandFrames / 2;
  if (stray || (worn && !isStationBusy)) _wanted = stray ? stray : worn;
}

Ref<GrabableComponent> ScriptedPlayer::NearestUsefulScrap(const Vector3& from) const {
  // What is in the recycler, and what is flying towards it.
  List<QueuedScrap> queued =
      AssetStore::Load<ScrapColorQueue>("Game/Variable/Tank Battle/ProjectileScrapSet_OnQueue")->scraps();
  constexpr float kWayForAPoint = 3;  // how much further a point of damage is worth walking
  List<Ref<GrabableComponent>> lying;
  Ref<GrabableComponent> best;
  float leastCost = 0;
  for (const Ref<ProjectileScrapController>& scrap : ProjectileScrapSet::Variable()->scraps()) {
    if (scrap->compGrabable()->airborne() && scrap->compGrabable()->GetLastGrabber() && mischief == 0) return {};
    if (!Lies(scrap->compGrabable())) continue;
    lying.Add(scrap->compGrabable());
    queued.Add({scrap->ScrapType()});
    for (const auto& blueprint : ProjectileBlueprintController::blueprintOnQueueSet()->Items()) {
      const float cost =
          Distance(scrap->Position(), from) - (mindsTheElements ? kWayForAPoint * WorthOfRecipe(*blueprint) : 0);
      if (!blueprint->SlotsFilledBy(queued) || (best && cost >= leastCost)) continue;
      best = scrap->compGrabable();
      leastCost = cost;
    }
    queued.RemoveAt(queued.Count() - 1);
  }
  constexpr int kCrowded = 8;  // then any piece has to go, to make room
  return !best && lying.Count() >= kCrowded ? Nearest(lying, from) : best;
}

Ref<EnemyBehaviour> ScriptedPlayer::NearestFoe(const Vector3& from) const {
  List<Ref<EnemyBehaviour>> foes = SceneManager::FindAll<EnemyBehaviour>();
  foes.RemoveWhere([&](const Ref<EnemyBehaviour>& foe) {
    const bool isThere = foe->GetObject().LocalScale() != Vector3() && foe->GetHealth() > 0;
    return !isThere || Distance(foe->Position(), from) > guardRadius;
  });
  return Nearest(foes, from);
}

/// With the anvil against shells, else with fists.
void ScriptedPlayer::Fight(CharacterView& hero, EnemyBehaviour& foe) {
  _errandEnd = _frame + kErrandFrames;
  _approach = {};
  if (hero.IsHoldingItem()) {
    _destination = Grid::GetIntGridPositionAt(foe.Position());
    if (hero.IsInState("Throwing")) return Aim(hero);
    if (Distance(hero.Position(), foe.Position()) < 8) return Tap(kThrow);
    return WalkTo(hero, foe.Position());
  }
  const bool isShelled =
      foe.FindBelow<Shell>() || (foe.onStomp && foe.GetReducedDamage(4, DamageSourceType::Normal) == 0);
  if (const Ref<ThrowWeapon> anvil = isShelled ? SceneManager::FindFirst<ThrowWeapon>() : nullptr) {
    _wanted = anvil->Find<GrabableComponent>();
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
  const bool isAtHand = static_cast<bool>(hero.GetNearestGrabable().As<ChannelableComponent>());
  if (state == "Channeling" || (isAtHand && state == "PickingUp")) {
    SetButton(_button = kGrab, true);
    return true;
  }
  if (state != "Idle") return false;
  if (isAtHand) {
    Tap(kGrab);
    return true;
  }
  if (const Ref<Portal> gap = Nearest(GapsInTheLine(), hero.Position());
      gap && Nearest(SceneManager::FindAll<CharacterView>(), gap->Position()) == &hero) {
    WalkTo(hero, gap->Position());
    return true;
  }
  const Ref<ChannelableComponent> trouble = Nearest(SceneManager::FindAll<ChannelableComponent>(), hero.Position());
  const bool hasTime = _frame < _errandEnd - kErrandFrames * 3 / 4 && _wanted;
  if (!trouble || !hasTime || trouble->IsCurrentlyInteracted() ||
      Distance(trouble->Position(), hero.Position()) > mendRadius)
    return false;
  WalkTo(hero, trouble->Position());
  return true;
}

void ScriptedPlayer::Mash() {
  if (_random.Range(0, 15) == 0) _stick = {_random.Range(-1.0f, 1.0f), _random.Range(-1.0f, 1.0f)};
  if (_random.Range(0, 4) == 0) _button = std::array{kGrab, kThrow, kPunch, kTurn}[_random.Range(0, 4)];
  if (_button) SetButton(_button, true);
}

void ScriptedPlayer::Fetch(CharacterView& hero) {
  if (!_wanted) {
    const Vector3 spawner = Nearest(ProjectileCrafter::ActiveProjectileCrafter(), hero.Position())->Position();
    WalkTo(hero, spawner);
    if (Distance(hero.Position(), spawner) < 3) Tap(kPunch);
  } else if (const auto inReach = hero.GetNearestGrabable();
             inReach == _wanted || (inReach && _frame > _errandEnd - kErrandFrames / 2)) {
    Tap(kGrab);  // after a long while, whatever is in the way
  } else {
    WalkTo(hero, _wanted->Position());
  }
}

void ScriptedPlayer::Deliver(CharacterView& hero) {
  const Ref<GrabableComponent> item = hero.itemGrabber()->HeldItem();
  const int home = beltsToKeep.FindIndex([&](const BeltHome& belt) { return belt.belt == item; });
  if (_isWild || _frame > _errandEnd + kErrandFrames) {
    _destination =
        Grid::ClampPositionToInsideGrid(CellOf(hero) + Vector2Int(_random.Range(-2, 3), _random.Range(-2, 3)));
  } else if (home >= 0 && beltsToKeep[home].IsWorn()) {
    _destination = CellOf(*Nearest(SceneManager::FindAll<ConveyorChargingStation>(), hero.Position()));
  } else if (home >= 0) {
    if (!beltsToKeep[home].IsTurnedRight()) return Tap(kTurn);
    _destination = beltsToKeep[home].cell;
  } else {
    _destination = CellOf(*ScrapAbsorber::GetNearestActiveAbsorber(hero.Position()));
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
  if (way == Vector2Int() || _frame > _errandEnd + kErrandFrames) return Tap(kGrab);
  _stick = Vector2(Clamp(way.x, -1, 1), Clamp(way.y, -1, 1));
}

void ScriptedPlayer::WalkTo(CharacterView& hero, const Vector3& goal) {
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
}

void ScriptedPlayer::Tap(const char* button) {
  constexpr int kFramesBetweenTaps = 8;
  if (_frame % kFramesBetweenTaps == 0) SetButton(_button = button, true);
}

}  // namespace gearlock
