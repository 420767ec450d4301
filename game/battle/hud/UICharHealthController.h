#pragma once
#include "game/core/Core.h"
#include "game/core/ui/BaseController.h"
#include "game/core/ui/BaseView.h"

namespace gearlock {

class GameCharacterVariable;
class IntVariable;

class UICharHealthModel : public IBaseModel {
 public:
  /// Player ids count from 1.
  static Shared<UICharHealthModel> OfPlayer(int playerId);

  Ref<IntVariable> CharHealth, CharMaxHealth;
  Ref<GameCharacterVariable> CharacterVar;
};

/// One player's health bar.
class UICharHealthController : public BaseControllerScenebound {
  ENGINE_CLASS(UICharHealthController, BaseControllerScenebound)

 public:
  void SetModel(Shared<UICharHealthModel> model);
  const Shared<UICharHealthModel>& Model() const { return _initModel; }
  void Activate() { _view->Activate(); }
  void Deactivate() { _view->Deactivate(); }

 private:
  Ref<BaseView> _view;
  Shared<UICharHealthModel> _initModel;
};

}  // namespace gearlock
