#pragma once
#include "game/core/ui/BaseView.h"

namespace gearlock {

class EnemyIntroView;
class GameTextLektReplacer;
class TankPicture;

/// Before a boss: its tank, up to two characters and a line.
class EnemyIntroController : public Component {
  ENGINE_CLASS(EnemyIntroController, Component)

 public:
  /// That of the current section. The end event follows also when it has none.
  void AnimateFromPlaythroughData();
  void Animate(std::string tankID, std::string char1ID, std::string char2ID, std::string textId,
               Callback<void()> afterAnimation);
  void PreloadData();

 private:
  Ref<EnemyIntroView> _view;
};

class EnemyIntroView : public BaseView {
  ENGINE_CLASS(EnemyIntroView, BaseView)

 public:
  void Show(const std::string& tankID, const std::string& char1ID, const std::string& char2ID,
            const std::string& textId, Callback<void()> afterAnimation);

 private:
  Ref<TankPicture> _tankPicture;
  Ref<GameTextLektReplacer> _text;
  Ref<SceneObject> _character1Parent, _character2Parent;
  float _animationTime = 4;  // seconds
};

}  // namespace gearlock
