#pragma once
#include "game/core/Core.h"
#include "game/core/ui/BaseController.h"
#include "game/core/ui/BaseModel.h"

namespace gearlock {

class UIPlayerOnboardingModel : public IBaseModel {
 public:
  explicit UIPlayerOnboardingModel(int playerId) : _playerId(playerId) {}
  int playerId() const { return _playerId; }

 private:
  int _playerId;
};

/// The button prompts beside one player's hero.
/// Unfinished: it shows no prompts yet.
class UIPlayerOnboardingController : public BaseControllerScenebound {
  ENGINE_CLASS(UIPlayerOnboardingController, BaseControllerScenebound)

 public:
  void Init(int playerID) { _initModel = Make<UIPlayerOnboardingModel>(playerID); }

 private:
  Shared<UIPlayerOnboardingModel> _initModel;
};

}  // namespace gearlock
