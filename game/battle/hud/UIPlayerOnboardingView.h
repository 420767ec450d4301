#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class Animator;
class Rectangle;
}  // namespace engine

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
  bool throwConfirmAndCancel = false, pointConfirmAndCancel = false;
  bool emptyFaceButtons = false;
  std::string debuffId;  // of what the hero can deal with; empty for none

  bool operator==(const OnboardingPrompts&) const = default;
};

/// The buttons that one hero can use just now, following them over the screen, with a tail that points to the hero.
/// They stand behind the hero's back, away from the target of a throw, or wherever beside the hero they hide least: no
/// mate with what they hold, no smaller group of buttons, no danger, gap in the belts, machine or piece, and belts only
/// for want of a better place. Where there is none they are hidden; only how to mend something is told all the same.
class UIPlayerOnboardingView : public View<UIPlayerOnboardingModel> {
  ENGINE_CLASS(UIPlayerOnboardingView, BaseView)

 public:
  void Invalidate() override;
  void Show(const OnboardingPrompts& prompts);
  /// They are hidden, since neither side is free.
  bool HasNoPlace() const { return _hasLooked && _area.height <= 0; }
  /// `area`: in shares of the picture.
  static bool AnyWithin(const Rect& area) {
    return _all->Any([&](const Ref<UIPlayerOnboardingView>& each) { return each && each->_area.Overlaps(area); });
  }
  /// `playerId`: from 1.
  static OnboardingPrompts ShownTo(int playerId);

 private:
  using Group = List<Ref<SceneObject>>;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateUpdate() override;
  Rect Box() const;

  struct Place {
    bool isLeft = false;
    float rise = 0;  // above the usual height, in shares of the picture
  };
  enum class Harm { None, Little, TooMuch };  // by what they would hide
  bool IsFree(const Rect& area) const;
  Harm HarmIn(const Rect& area) const;

  static inline GameLocal<List<Ref<UIPlayerOnboardingView>>> _all;

  Ref<SceneObject> _keyboardContainer, _gamepadContainer;  // for legends that are laid out apart
  Group _gamepadFaceButtonsEmpty, _attackTutorial, _grabItemTutorial, _dropItemTutorial, _rotateTutorial,
      _throwTutorial, _throwCancelTutorial, _throwConfirmTutorial, _pointConfirmTutorial, _moveTutorial,
      _debuffActionTutorial;
  List<Ref<GameTextLektReplacer>> _debuffTutorialText;
  List<Ref<Image>> _rims;  // take the hero's colour
  Ref<Rectangle> _tail;
  Vector2 _offsetFromCharacter;  // of the nearest button, in shares of the picture
  Ref<Animator> _animator;       // optional; hears "newPrompt"

  OnboardingPrompts _prompts;
  Rect _area;               // in shares of the picture; empty while it is hidden
  bool _hasLooked = false;  // for a place for these prompts
  bool _isShown = false;
  bool _isBehindLeft = false;  // the hero's back
  Place _place;
};

}  // namespace gearlock
