#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class Animator;
}

namespace gearlock {

class GameTextLektReplacer;

class UIPlayerOnboardingModel : public IBaseModel {
 public:
  explicit UIPlayerOnboardingModel(int playerId) : _playerId(playerId) {}
  int playerId() const { return _playerId; }

 private:
  int _playerId;  // from 1
};

/// Which of the prompts show.
struct OnboardingPrompts {
  bool attack = false, grab = false, drop = false, rotate = false, throwing = false, move = false;
  bool throwConfirmAndCancel = false;
  bool emptyFaceButtons = false;
  std::string debuffId;  // of what the hero can deal with; empty for none

  bool operator==(const OnboardingPrompts&) const = default;
};

/// The buttons that one hero can use just now, following them over the screen.
class UIPlayerOnboardingView : public View<UIPlayerOnboardingModel> {
  ENGINE_CLASS(UIPlayerOnboardingView, BaseView)

 public:
  void Invalidate() override;
  void Show(const OnboardingPrompts& prompts);

 private:
  using Group = List<Ref<SceneObject>>;

  void OnLateUpdate() override;
  void OnEnabled() override { OnLateUpdate(); }

  Ref<SceneObject> _keyboardContainer, _gamepadContainer;  // for legends that are laid out apart
  Group _gamepadFaceButtonsEmpty, _attackTutorial, _grabItemTutorial, _dropItemTutorial, _rotateTutorial,
      _throwTutorial, _throwCancelTutorial, _throwConfirmTutorial, _moveTutorial, _debuffActionTutorial;
  List<Ref<GameTextLektReplacer>> _debuffTutorialText;
  Vector2 _offsetFromCharacter;  // in shares of the picture
  Ref<Animator> _animator;       // optional; hears "newPrompt"
};

}  // namespace gearlock
