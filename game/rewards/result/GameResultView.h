#pragma once
#include "game/core/ui/BaseView.h"
#include "game/rewards/result/GameResultModel.h"

namespace engine {
class Animator;
class Image;
}  // namespace engine

namespace gearlock {

class GameResultMoneyView;
class TankPartGainView;
class VNPlayerCharacters;

/// The banner of a won or lost battle, and after a win the money and the tank parts.
class GameResultView : public View<GameResultModel> {
  ENGINE_CLASS(GameResultView, BaseView)

 public:
  /// After the banner a loss runs `loseAction`. `afterAnimation` runs when the screen is done, and hears of the
  /// outcome.
  void Init(Shared<GameResultModel> model, Callback<void(bool)> afterAnimation, Callback<void()> loseAction);
  void Invalidate() override;

  void ShowEndResultSequence();
  /// Asks for the screens that end a lost run; OnTreasureDraftFinished is their answer.
  void StartTreasureDrafting();
  void OnTreasureDraftFinished();
  void EndAnimation();

  /// Without a cutscene the action runs at once.
  void PlayCutscene(Shared<CutsceneDialogueAction> cutscene, Callback<void()> action);
  void PlayBGM(const std::string& id);
  void SetState(bool isWin, Ref<GameEvent> startEvent);
  void ShowMoneyGain(Callback<void()> action);
  void ShowTankPartGain(Callback<void()> action);

 private:
  Routine ShowOutcome();
  Routine AdvanceByItself();
  void OnUpdate() override;
  /// A click or a tap does it too.
  void Continue();
  Routine ShowRewards();
  Routine RevealTankParts(Callback<void()> action);

  Ref<Animator> _animator;
  Ref<Image> _fader;
  float _waitingInputDelay = 0;
  Ref<SceneObject> _continuePrompt;
  Ref<TankPartGainView> _tankPartGainView;
  Ref<GameResultMoneyView> _moneyView;
  Ref<VNPlayerCharacters> _playerChars;
  std::string _winBGMID, _loseBGMID;
  float _autoNextCounter = 3;  // seconds of the banner in a session, where nobody's press counts

  Callback<void(bool)> _afterAnimationEvent;
  Callback<void()> _endQuestAction;
  bool _isAtBanner = false, _receiveInput = false, _waitingTreasureDrafting = false;
  Routine _autoNext, _tankPartGainCorout;
};

}  // namespace gearlock
