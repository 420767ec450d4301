#pragma once
#include "game/core/ui/BaseView.h"
#include "game/rewards/result/GameResultModel.h"

namespace engine {
class Animator;
class Image;
}  // namespace engine

namespace gearlock {

class GameResultMoneyView;
class TankPartCard;
class TankPartGainModel;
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
  void ShowRewards();
  void NoteTankParts();
  Routine RevealTankParts(Callback<void()> action);

  Ref<Animator> _animator;
  Ref<Image> _fader;
  Color _faderColor = Color::White();
  float _waitingInputDelay = 0;
  Ref<SceneObject> _continuePrompt;
  Ref<TankPartGainView> _tankPartGainView;
  Ref<TankPartCard> _tankPartCard;
  Ref<GameResultMoneyView> _moneyView;
  Ref<VNPlayerCharacters> _playerChars;
  std::string _winBGMID, _loseBGMID;
  // Seconds of the banner. In a session nobody's press counts; alone a loss waits for one.
  float _autoNextCounter = 3;
  float _joyAlone = 0.7f;  // after a win, until what it has paid comes on to the stage as well

  Callback<void(bool)> _afterAnimationEvent;
  Callback<void()> _endQuestAction;
  bool _isAtBanner = false, _receiveInput = false, _waitingTreasureDrafting = false;
  List<Shared<TankPartGainModel>> _partsToReveal;
  Routine _tankPartGainCorout;
};

}  // namespace gearlock
