#pragma once
#include "engine/math/Curve.h"
#include "game/core/Core.h"

namespace gearlock {

class AtlasPicker;
class FactionBuildingView;

ENGINE_ENUM(EFactionBuildingState, None = -1, Destroyed, Prebuild, Normal);

/// A decoration that takes part in a mission.
class FactionBuildingController : public Component {
  ENGINE_CLASS(FactionBuildingController, Component)

 public:
  /// Without those that show an item or a tank.
  static inline GameLocal<List<Ref<FactionBuildingController>>> ActiveBuildingControllers;

  bool IsAnimationValid(const std::string& name) const;
  /// Calls back after the one-time animation, or at once without one.
  void SetBuildingAnimation(const std::string& loop, const std::string& oneTime, Callback<void()> onComplete);
  void SetAsMissionBuilding(EFactionBuildingState state);
  void ChangeState(int state);

  // Only a building of the mission answers these.
  void MissionChangeState(int state);
  void MissionChangeToDestroyed() { MissionChangeState(static_cast<int>(EFactionBuildingState::Destroyed)); }
  void MissionChangeChangeToPrebuild() { MissionChangeState(static_cast<int>(EFactionBuildingState::Prebuild)); }
  void MissionChangeChangeToIdle() { MissionChangeState(static_cast<int>(EFactionBuildingState::Normal)); }
  void WaitMissionComplete(float seconds);

 protected:
  void OnEnabled() override { ActiveBuildingControllers->Add(this); }
  void OnDisabled() override;

  Ref<FactionBuildingView> _view;  // optional

 private:
  bool _missionBuilding = false;
};

/// Shows a mission's item, or carries it through the air.
class FactionBuildingAsItemController : public FactionBuildingController {
  ENGINE_CLASS(FactionBuildingAsItemController, FactionBuildingController)

 public:
  /// For this peer alone; none without the template.
  static Ref<FactionBuildingAsItemController> NewFlyingItem(const std::string& itemName, Vector3 position,
                                                            Ref<SceneObject> parent = {});

  const std::string& GetVisualItemname() const { return _visualUsed; }
  void SetItemVisual(std::string name);
  void SetItemVisualFromRPC(std::string name);
  // The object ends with its flight. The first has the clients' copies fly too.
  void PassItem(Vector3 start, Vector3 target, float duration, Callback<void()> onLanded = {});
  void Fly(Vector3 start, Vector3 target, float duration, Callback<void()> onLanded = {}) {
    StartRoutine(Flight(start, target, duration, onLanded));
  }

 private:
  void OnEnabled() override {}
  void OnStart() override;
  Routine Flight(Vector3 start, Vector3 target, float duration, Callback<void()> onLanded);

  std::string _visualUsed;
  Ref<AtlasPicker> _atlasPicker;
  Curve _jumpCurve, _scaleCurve;  // over the share of the flight
};

class FactionBuildingAsTankController : public FactionBuildingController {
  ENGINE_CLASS(FactionBuildingAsTankController, FactionBuildingController)

 public:
  const std::string& VisualUsed() const { return _visualUsed; }
  void SetTankVisual(std::string tankName);
  /// Keeps the default tank from showing.
  void DisableOnEnable() { _resetVisualOnEnable = false; }

 private:
  void OnEnabled() override {}
  void OnStart() override;

  std::string _defaultTankId;
  Ref<SceneObject> _tankContainer;
  bool _isFacingRight = false;
  bool _resetVisualOnEnable = true;
  std::string _visualUsed;
};

class FactionEndingController : public FactionBuildingController {
  ENGINE_CLASS(FactionEndingController, FactionBuildingController)

 public:
  /// The ending event follows after these seconds.
  void StartEnding(float seconds);
};

}  // namespace gearlock
