#pragma once
#include <set>

#include "engine/input/VirtualGamepad.h"
#include "game/core/Core.h"
#include "game/tank/belts/ConnectibleDirection.h"
#include "tests/support/TestGame.h"
#include "tests/support/Thumbs.h"

namespace gearlock {

class ChannelableComponent;
class CharacterView;
class EnemyBehaviour;
class GrabInteractible;
class GrabableComponent;
class HitSwitchController;
class TankCannonStateChanger;
class ThrowWeapon;

/// Where a loose belt lay when the battle began, and which way it ran.
struct BeltHome {
  Ref<GrabableComponent> belt;
  Vector2Int cell;
  Ref<ConnectibleDirection> inward;

  static List<BeltHome> OfAllBelts();
  bool IsTurnedRight() const;
  bool IsInPlace() const;
  /// And there is a station to mend it on.
  bool IsWorn() const;
};

/// How somebody plays who sees the game for the first time. All of it halves again and again as it learns.
struct Newcomer {
  float thinks = 2.5f;    // seconds before an errand, on top of the usual one, give or take three fifths
  float reads = 5;        // seconds that it stands still when the first of its kind appears
  float overlooks = 8;    // seconds until it notices a boarder, a hole or a fire
  float strays = 0.5f;    // the share of errands with a detour
  float slips = 0.2f;     // with a piece that fits no card, or a throw that lands beside the recycler
  float lifts = 0.1f;     // with a belt that is taken out of the line and has to be put back
  float forgets = 0.8f;   // without a thought for the cannon's lever, machines and worn belts
  float halvesAfter = 9;  // minutes of battle: three battles of the length that one should have
};

/// Plays the gameplay scene as a person would: looks at it, and answers with a gamepad alone.
class ScriptedPlayer {
 public:
  /// Takes the next seat; do that before the scene loads.
  explicit ScriptedPlayer(TestGame& game, int seed = 0);

  /// Only plugs a gamepad in: the lobby will seat it as this device's player of that number.
  ScriptedPlayer(int id, int seed) : _id(id), _random(id + seed) {}

  /// Before each frame.
  void Play();
  /// In place of Play, while something else is on the screen.
  void LetGo();
  /// In place of Play: left and right, with no errand.
  void RunAbout();
  /// For tests that steer by themselves.
  int Id() const { return _id; }
  /// What it is at, for whoever wonders why a battle stands still.
  std::string Tell() const;
  VirtualGamepad& Pad() { return _pad; }

  /// The share of errands that are nonsense: wrong scrap, wild throws, belts torn out, buttons mashed.
  float mischief = 0;
  bool isResting = false;
  bool onlyFeeds = false;  // the recycler: it mends, fights, aims and dodges nothing
  int thinkingFrames = 0;  // after each errand, as a person reads the cards and looks for the next piece
  /// Fire, ice, rust, broken floor and portals nearer than this are mended before the next errand.
  float mendRadius = 5;
  bool mindsTheAim = false;       // punches the cannon's switch when the other lane is the better one
  bool mindsTheElements = false;  // walks further for a recipe that hurts this enemy more
  bool worksMachines = false;     // punches a switch that is ready, in passing
  std::optional<bool> aimsUp;     // keeps the cannon on this lane, whatever is in the air
  /// Boarders nearer than this are fought before anything else.
  float guardRadius = 6;
  List<BeltHome> beltsToKeep;
  std::optional<Thumbs> thumbs;  // in place of the gamepad
  bool usesKeys = false;         // likewise
  std::optional<Newcomer> newcomer;
  int practice = 0;  // frames in battles after the lessons

 private:
  void LookAround();
  /// What a newcomer does wrong, by the rate or the time that it has by now. Others do nothing wrong.
  float StillHas(float Newcomer::*figure) const;
  bool Happens(float Newcomer::*rate) { return newcomer && _random.Range(0.0f, 1.0f) < StillHas(rate); }
  int Delay(float Newcomer::*seconds);
  bool HasNoticed(const Ref<SceneObject>& thing);
  void GoAstray(const CharacterView& hero);
  void Act(CharacterView& hero);
  void ChooseErrand(CharacterView& hero);
  Ref<GrabableComponent> ChooseScrap(const CharacterView& hero) const;
  void SpareABeltOutOfReach();
  Ref<GrabableComponent> BeltInNeed(const CharacterView& hero) const;
  bool IsBelt(const Ref<GrabInteractible>& item) const;
  bool IsLineWhole() const;
  bool IsBusyWithABelt(const CharacterView& hero, const EnemyBehaviour& foe) const;
  void Mash();
  bool TurnTheCannon(CharacterView& hero);
  void PunchTheLever(CharacterView& hero);
  bool WorkAMachine(CharacterView& hero);
  void Punch(CharacterView& hero, const Vector3& target);
  Ref<EnemyBehaviour> NearestFoe(const CharacterView& hero) const;
  bool IsWorthAFight(const CharacterView& hero, EnemyBehaviour& foe) const;
  void Fight(CharacterView& hero, EnemyBehaviour& foe);
  bool IsFightInVain(const CharacterView& hero, EnemyBehaviour& foe);
  bool Mend(CharacterView& hero, const std::string& state);
  void Fetch(CharacterView& hero);
  void Deliver(CharacterView& hero);
  void Aim(CharacterView& hero);
  void PutDown();
  void Release(CharacterView& hero);
  void WalkTo(CharacterView& hero, const Vector3& goal);
  void GetUnstuck(const CharacterView& hero);
  void Tap(const char* button);
  void SetButton(const char* button, bool isDown);
  void SetStick(const Vector2& way);

  VirtualGamepad _pad;
  int _id;
  Random _random;
  int _frame = 0, _errandEnd = 0, _mashEnd = 0, _nextLook = 0, _thinksUntil = 0, _crossesUntil = 0;
  int _heldFrames = 0, _clearFrames = 0;  // with a piece that doesn't fit, and with one whose turn it is
  bool _hasWaitedInVain = false;          // for that turn, the last time
  // What it saw when it last looked around.
  List<Ref<EnemyBehaviour>> _foes;
  List<Ref<ChannelableComponent>> _troubles;
  List<Ref<HitSwitchController>> _switches;
  Ref<TankCannonStateChanger> _lever;
  Ref<ThrowWeapon> _anvil;

  Ref<EnemyBehaviour> _foe;
  int _foeHealth = 0, _fightEnd = 0;
  List<std::pair<Ref<EnemyBehaviour>, int>> _shunnedFoes;  // out of reach, and until when it leaves them alone
  Ref<GrabableComponent> _wanted;                          // none: punch a spawner
  Ref<GrabableComponent> _shunned;                         // it could not get at this
  Ref<GrabableComponent> _sparedBelt;                      // worn, but other belts hem it in
  int _vainTries = 0, _sparedUntil = 0;
  Vector2Int _destination;
  Vector3 _approach;  // from the goal of a walk
  bool _isWild = false, _hasFetched = false;

  // A newcomer's.
  std::set<std::string> _knownKinds;
  List<std::pair<Ref<SceneObject>, int>> _noticedAt;
  int _readsUntil = 0, _straysUntil = 0;
  Vector3 _detour;
  Vector2Int _miss;  // from the recycler to where a throw will land
  bool _isHasty = false, _isForgetful = false;

  Vector3 _stuckAt;
  int _stuckFrames = 0;
  Vector2 _stick, _sidestep;
  const char* _button = nullptr;
};

}  // namespace gearlock
