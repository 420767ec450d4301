#pragma once
#include "engine/navigation/NavMesh.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/ICustomEnemyBehaviour.h"
#include "game/gameplay/damage/PortableDamageableBody.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/props/ThrowWeapon.h"
#include "game/stage/GameStageManager.h"
#include "game/stage/objects/PillowMonster.h"
#include "tests/support/Glance.h"
#include "tests/support/ScriptedPlayer.h"

namespace gearlock {

inline std::string RoomName() {
  return GameStageManager::ActiveStageObject() ? GameStageManager::ActiveStageObject()->Name() : "";
}
inline Ref<SceneObject> InRoom(std::string_view path) { return GameStageManager::ActiveStageObject()->FindChild(path); }

/// Plays the Hulk with a gamepad alone, by what its own peer shows.
class Raider {
 public:
  explicit Raider(ScriptedPlayer& seat) : _seat(seat) {}

  Ref<CharacterView> Hero() const {
    for (const Ref<CharacterView>& hero : Crew())
      if (hero->IsOwnedHere() && hero->playerData()->id() == _seat.Id()) return hero;
    return {};
  }

  /// Before each frame.
  void Play() {
    Rest();
    ++_frame;
    _hero = Hero();
    if (!_hero || RoomName().empty()) return;
    if (CutsceneExtension::IsCutscenePlaying()) return Tap("a");
    if (RoomName() == "Hulk_Shaft") return CrossShaft();
    if (RoomName() == "Hulk_Vault" && InRoom("Door/Blocker")->IsActiveSelf()) return PressSwitches();
    if (InRoom("Totem/Look") && InRoom("Totem/Look")->IsActiveSelf()) return Punch(InRoom("Totem")->Position(), 2.8f);
    if (_frame % 10 == 0 || !_foe || !_foe->GetObject().IsActiveInHierarchy()) _foe = Glance().First<EnemyBehaviour>();
    if (_foe) return Fight(*_foe);
    GoOn();
  }

  void Rest() {
    _seat.LetGo();
    for (const char* button : {"a", "x"}) _seat.Pad().SetButton(button, false);
  }

  void HeadFor(const Vector3& goal) {
    const Vector2 way = (goal - _hero->Position()).XZ();
    if (way.Length() < 0.4f) return;
    _seat.Pad().SetAxis("leftx", way.Normalized().x);
    _seat.Pad().SetAxis("lefty", way.Normalized().y);
  }

 private:
  void WalkTo(const Vector3& goal) {
    if (Distance(_hero->Position(), goal) < 3) return HeadFor(goal);
    for (const Vector3& corner :
         NavMesh::CalculatePath(_hero->Position(), NavMesh::SamplePosition(goal, 4).position).corners)
      if ((corner - _hero->Position()).XZ().Length() > 0.5f) return HeadFor(corner);
  }

  void Tap(const char* button) { _seat.Pad().SetButton(button, _frame % 10 < 2); }

  void Punch(const Vector3& target, float reach) {
    WalkTo(target);
    if (Distance(_hero->Position(), target) < reach) Tap("x");
  }

  void Fight(EnemyBehaviour& foe) {
    const Ref<SceneObject> swirl = foe.GetObject().FindChild("Swirl");
    if (const auto pillow = swirl && swirl->IsActiveSelf() ? Glance().First<PillowMonster>() : nullptr)
      return WalkTo(pillow->Position());
    if (const auto weakSpot = foe.FindBelow<PortableDamageableBody>()) return Punch(weakSpot->Position(), 2.8f);
    Punch({foe.Position().x, 0, foe.Position().z}, foe.FindBelow<IBossBehaviour>() ? 3.4f : 2.8f);
  }

  void CrossShaft() {
    const float x = _hero->Position().x;
    const Vector3 ferry = InRoom("Ferry/Deck")->Position();
    if (x < 22) return HeadFor({std::max(x, 4.0f) + 3, 0, 13.5f});
    if (x < 26.5f) return HeadFor(ferry.x < 30.1f && _hero->Position().z > 17 ? ferry : Vector3(25, 0, 18));
    if (x < 41) return HeadFor(ferry.x > 35.9f || x > 39 ? Vector3(43, 0, 18) : ferry);
    GoOn();
  }

  /// Now and then a step back: whoever was carried back into this room counts only after leaving the doorway.
  void GoOn() {
    const Ref<SceneObject> exit = InRoom("Exit");
    if (!exit) return;
    if (_frame % 900 < 60 && Distance(_hero->Position(), exit->Position()) < 6)
      HeadFor(_hero->Position() + Vector3::Left() * 3);
    else
      WalkTo(exit->Position());
  }

  /// That is the last hero's job: a guest's, if there is one.
  void PressSwitches() {
    if (_hero != Crew().Last() || !InRoom("South switch")) return;  // a guest gets them a moment after the room
    const Ref<SceneObject> next =
        InRoom(InRoom("North switch/Button")->LocalPosition().y > 0 ? "North switch" : "South switch");
    const Vector3 goal = _hero->IsHoldingItem() ? next->Position() : SceneManager::FindFirst<ThrowWeapon>()->Position();
    WalkTo(goal);
    if (Distance(_hero->Position(), goal) < 3) Tap("a");
  }

  ScriptedPlayer& _seat;
  Ref<CharacterView> _hero;
  Ref<EnemyBehaviour> _foe;
  int _frame = 0;
};

}  // namespace gearlock
