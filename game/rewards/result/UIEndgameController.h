#pragma once
#include "game/core/ui/BaseView.h"

namespace engine {
class Label;
}  // namespace engine

namespace gearlock {

class GameEvent;

/// Opens the mission's chest, and names what was in it and what the factions gain.
class UIEndgameModel : public IBaseModel {
 public:
  explicit UIEndgameModel(int tryRewardCount);

  List<std::string> ObtainedRewardNames;
};

class UIEndgameView : public View<UIEndgameModel> {
  ENGINE_CLASS(UIEndgameView, BaseView)

 public:
  void Invalidate() override;

 private:
  Ref<Label> _reward;
};

/// A mission's rewards as plain lines of text, for five seconds. The game itself shows them by UITreasureController.
class UIEndgameController : public Component {
  ENGINE_CLASS(UIEndgameController, Component)

 private:
  void OnStart() override;

  int _rewardCount = 1;
  Ref<UIEndgameView> _view;
  Ref<GameEvent> _endgameFinishEvent;
};

}  // namespace gearlock
