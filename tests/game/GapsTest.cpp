// Friends fight on while a line fails now and then, or a device stands still. A moment later all see the same.
// GEARLOCK_RANDOM_SEED=N makes it long: whole missions with the chance of that seed.
#include "game/character/CharacterHealth.h"
#include "game/character/CharacterView.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/session/Role.h"
#include "tests/support/Cells.h"
#include "tests/support/Detours.h"

namespace gearlock {
namespace {

using Facts = std::map<std::string, std::string>;

/// What heroes have in hand, and where everything that can be taken lies.
Facts Look() {
  Facts facts;
  for (const Ref<CharacterView>& hero : SceneManager::FindAll<CharacterView>()) {
    const Ref<GrabableComponent> held = hero->itemGrabber() ? hero->itemGrabber()->HeldItem() : nullptr;
    facts[hero->Name()] = fmt::format("has health {} and holds {}", hero->Health().currentHealth(),
                                      held ? held->Find<NetworkObject>()->IdText() : "nothing");
  }
  for (const Ref<GrabableComponent>& item : SceneManager::FindAll<GrabableComponent>()) {
    constexpr float kInTheAir = 0.7f;
    const Ref<NetworkObject> shared = item->Find<NetworkObject>();
    // Without a NetworkObject an item has no id by which the devices could match it, so it stays
    // out of the comparison.
    if (!shared) continue;
    const Vector2Int cell = CellOf(*item);
    // Held is asked before height, so a carried item above 0.7 does not count as flying. On the
    // floor the cell is compared and not the exact position, so small offsets within one cell
    // don't matter.
    facts[item->Name() + " " + shared->IdText()] = item->isInteracted ? "is held"
                                                   : item->Position().y > kInTheAir
                                                       ? "flies"
                                                       : fmt::format("lies on {} {}", cell.x, cell.y);
  }
  return facts;
}

class Gaps {
 public:
  explicit Gaps(int seed) : _chance(seed) {}

  /// False when somebody has seen something else than the host for too long.
  bool GoOn(Detours& run) {
    TestSession& session = run.Session();
    constexpr double kSettling = 1.2, kLongest = 2;  // seconds
    const double now = session.network.Now();
    if (now >= _next) Switch(session, now);
    // Comparing starts more than 1.2 s after a gap has ended, and while all devices fight and are
    // connected. Otherwise the noted differences are dropped, so none is timed across a gap.
    const bool isFighting = !_isOn && now > _since + kSettling && IsFighting(run);
    if (!isFighting) _differing.clear();
    if (!isFighting || ++_frame % 6 != 0) return true;
    const Facts host = session.On(0, Look);
    std::map<std::string, double> differing;
    for (int guest = 1; guest < session.Count(); ++guest) {
      Facts seen = session.On(guest, Look), all = host;
      // insert keeps the host's entry where both have the name. The union of names is what counts
      // here, so a thing missing on either side is found too.
      all.insert(seen.begin(), seen.end());
      for (const auto& [name, fact] : all) {
        const auto there = host.find(name);
        const std::string truth = there == host.end() ? "is gone" : there->second;
        const std::string sight = seen.contains(name) ? seen[name] : "is gone";
        if (sight == truth) continue;
        const std::string key = fmt::format("device {}: {}", guest + 1, name);
        const auto before = _differing.find(key);
        // A difference keeps the time when it was first seen, even if it changes meanwhile. First
        // seen at 21.3 s and still found after 23.3 s, it becomes the fault.
        const double since = differing[key] = before == _differing.end() ? now : before->second;
        if (now - since > kLongest)
          fault = fmt::format("{} {} at {:.0f} s, but on the host it {}", key, sight, now, truth);
      }
    }
    // Names that agreed this time are not in the new map, so their clock starts afresh if they
    // differ again.
    _differing = std::move(differing);
    return fault.empty();
  }

  std::string fault;

 private:
  static bool IsFighting(Detours& run) {
    for (int device = 0; device < run.Session().Count(); ++device)
      if (!run.IsFighting(device) || !run.Session().On(device, Role::IsConnected)) return false;
    return true;
  }
  void Switch(TestSession& session, double now) {
    _isOn = !_isOn;
    // Device and kind are drawn at the start of a gap and kept, so that its end undoes the same
    // thing on the same device.
    if (_isOn) {
      _device = _chance.Range(0, session.Count());
      _isFrozen = _chance.Range(0, 2) == 0;
    }
    if (!_isFrozen)
      session.SetLine(_device, !_isOn);
    else if (_isOn)
      session.Kill(_device);
    else
      session.Revive(_device);
    _since = now;
    // A calm of at least 5 s, less 1.2 s of settling, leaves 3.8 s, enough for a lasting
    // difference to pass the 2 s limit.
    _next = now + (_isOn ? _chance.Range(0.3f, 3.3f) : _chance.Range(5.0f, 20.0f));
  }

  Random _chance;
  int _device = 0, _frame = 0;
  bool _isOn = false, _isFrozen = false;
  double _since = 0, _next = 10;
  std::map<std::string, double> _differing;  // since when
};

TEST(GapsInTheLine, LeaveEverybodyWithTheSameInHandAndOnTheFloor) {
  constexpr double kShort = 120;  // seconds
  const int seed = NumberFromEnvironment("GEARLOCK_RANDOM_SEED", 0), luck = seed > 0 ? seed : 8;
  Gaps gaps(luck);
  Detours run(
      {.road = {.players = 3, .isOnline = true, .seed = luck + 1, .missions = 2, .mayLeave = true, .mayLag = true}});
  // A fault ends the playing just as the time limit does, so it has to be checked by itself
  // afterwards. With a seed given the time limit falls away.
  EXPECT_EQ(run.PlayUntil([&] { return !gaps.GoOn(run) || (seed == 0 && run.Session().network.Now() > kShort); }), "");
  EXPECT_EQ(gaps.fault, "");
}

}  // namespace
}  // namespace gearlock
