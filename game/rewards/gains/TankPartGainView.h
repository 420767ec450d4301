#pragma once
#include <optional>

#include "game/core/AssetPath.h"
#include "game/core/ui/BaseView.h"
#include "game/data/definitions/TankVariable.h"

namespace gearlock {

class GenericObjectGainView;
class TankPicture;
class WorldTankInfoPartView;

/// One part of a tank on its way to the players.
class TankPartGainModel : public IBaseModel {
 public:
  /// With a part that has been collected already, or none yet.
  explicit TankPartGainModel(Ref<TankVariable> tank, std::optional<TankPart> part = {})
      : _selectedTank(tank), _gainedPart(std::move(part)) {}

  /// Notes a missing part in the saved game, unless this model holds one.
  void CollectPart();
  const std::optional<TankPart>& GetPart() const { return _gainedPart; }
  List<TankPart> GetAllParts() const { return _selectedTank ? _selectedTank->GetParts() : List<TankPart>(); }
  Ref<TankVariable> GetTankVariable() const { return _selectedTank; }
  List<std::string> GetDiscoveredParts() const;
  bool IsOwnTheTank() const;

 private:
  Ref<TankVariable> _selectedTank;
  std::optional<TankPart> _gainedPart;
};

/// Collects a part of a tank and reveals it; the last part reveals the tank.
class TankPartGainView : public BaseView {
  ENGINE_CLASS(TankPartGainView, BaseView)

 public:
  static Ref<TankPartGainView> ViewPrefab() { return ViewTemplate()->Find<TankPartGainView>(); }

  /// Finishes at once when no part is missing.
  void ShowPartGainAnimation(Shared<TankPartGainModel> model, Callback<void()> onFinished);
  void Hide();

 private:
  ASSET(SceneObject, ViewTemplate, "/World/Prefab_ResultScreen_GainNewTankPart");

  void Dress(const TankVariable& tank, const TankPart& part);

  Ref<WorldTankInfoPartView> _tankPartView;
  Ref<GenericObjectGainView> _genericObjectGainView;
  Ref<TankPicture> _TankFullContainer;
};

}  // namespace gearlock
