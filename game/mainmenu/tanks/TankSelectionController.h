#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class GameEvent;
class HeroIntroductionView;
class ModMerchantController;
class ScriptableRules;
class TankSelectionInfoView;
class TankSelectionModel;
class TankSelectionPickView;

/// The choice of the tank: from the grid to the tank's own screen, and from there to the mod merchant or the lobby.
class TankSelectionController : public Component {
  ENGINE_CLASS(TankSelectionController, Component)

 public:
  /// For each chosen mission, before FirstOpen.
  void Init(Callback<void()> onInteractionFinished);
  void FirstOpen();
  void OpenSelectTank();
  void NavigateToInfo();
  void OpenMerchant();
  void CloseInfoAndSelect();

  // For tutorials.
  void SetTankSelectControl(bool isActive);
  void SetTankInfoControl(bool isActive);
  void ReselectTankSelection();
  void ReselectTankInfo();

  void SetInfoSelect(bool value) { infoselect = value; }
  bool infoselect = true;  // while false, the next opening of the grid shows neither screen

 private:
  void OnStart() override;
  Routine MakeCellsAhead();
  ASSET(GameEvent, OpenModMerchantTrigger, "EventTrigger/UI/Tank Selection/Trigger_TankSelection_OpenModMerchant");

  void Back();
  void Confirm();

  Ref<TankSelectionInfoView> _tankInfoView;
  Ref<TankSelectionPickView> _tankSelectView;
  Ref<ModMerchantController> _startingMissionMerchant;
  Ref<ScriptableRules> _buyModRule;
  // Optional.
  Ref<HeroIntroductionView> _heroIntroView;
  Ref<GameEvent> _selectOpenEvent, _infoOpenEvent, _merchantOpenEvent;

  Shared<TankSelectionModel> _model;
  Callback<void()> _onFinished;
};

}  // namespace gearlock
