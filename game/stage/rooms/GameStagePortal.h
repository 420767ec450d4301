#pragma once
#include "game/core/Core.h"

namespace engine {
class SpriteRenderer;
}

namespace gearlock {

class CharacterView;
class GameStage;

/// A doorway that takes the crew to another room when two living heroes stand in it, or the only one there is. After a
/// while one is enough: the friends may be away from their screens.
/// Its right axis points into the room. In a session the host's doorways decide.
class GameStagePortal : public Component {
  ENGINE_CLASS(GameStagePortal, Component)

 public:
  /// For the hero with that place in the crew, from 0: two abreast, on the doorway's inner edge and before it.
  Vector3 GetPlayerSpawnPosition(int place) const;
  /// For who is put there.
  void Receive(Ref<CharacterView> hero);
  /// Unlocked, and it leads somewhere. Guests hear it from the host, who alone knows the enemies and the other rooms.
  bool IsOpen() const;
  bool IsPortalActive() const { return isPortalActive && portalActiveFlag; }
  bool IsPortalReadyToTeleport() const;
  /// It is disarmed when it fires and when the crew arrives in it, and armed again when a hero walks out.
  void ActivatePortal() { isPortalActive = true; }
  void DeactivatePortal() { isPortalActive = false; }
  void FlagPortal(bool flag) { portalActiveFlag = flag; }
  void Teleport();

  int id = 0;  // within its room
  std::string targetStageName;
  Ref<GameStage> targetStage;  // a template; holds over the name
  int targetPortalId = 0;
  bool portalActiveFlag = true;  // unlocked
  WiredEvent<> onArrival;

 private:
  void OnStart() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnTriggerEntered(Collider& other) override;
  void OnTriggerLeft(Collider& other) override;
  void BuildDots();
  void ShowDots();
  bool IsCrewOnItsWay() const;
  int CountVisitors() const;
  void Welcome(Ref<CharacterView> hero);
  void Forget(Ref<CharacterView> hero);
  bool LeadsSomewhere() const { return targetStage || !targetStageName.empty(); }

  struct Visitor {
    Ref<CharacterView> hero;
    Ref<SceneObject> indicator;
  };

  List<Ref<SceneObject>> portalDots;  // built along its box unless they are set
  bool isPortalActive = true;

  bool isPreviouslyPortalActive = true;
  List<Visitor> playerInsidePortal;
  List<Ref<CharacterView>> _arrived;  // who have not left since
  float _waited = 0;                  // seconds that somebody has stood in the open doorway
};

/// The arrow over a hero who waits in a doorway.
class ChangeMapIndicator : public Component {
  ENGINE_CLASS(ChangeMapIndicator, Component)

  void OnStart() override;

  Ref<SpriteRenderer> arrow;
};

}  // namespace gearlock
