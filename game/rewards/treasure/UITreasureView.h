#pragma once
#include "game/core/ui/BaseView.h"
#include "game/rewards/treasure/UITreasureModel.h"

namespace engine {
class Animator;
class Label;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;
class GenericObjectGainView;
class UIPieceProgressView;
class UITreasureProgressionView;

struct GainStepEvents;

/// The end of a run: the bank's count-up, the chest, and each reward in turn.
class UITreasureView : public View<UITreasureModel> {
  ENGINE_CLASS(UITreasureView, BaseView)

 public:
  void Init(Shared<UITreasureModel> model);
  void Activate() override;
  void ResetTreasure();
  void AnimateProgression(Callback<void()> onFinished, bool cut);
  /// Shows the model's obtained rewards. Those that have no display are passed over.
  void AnimateUnlockTreasure(Callback<void()> onFinished, bool showChestTreasure);

 private:
  Routine IEShowTreasureUnlock(Callback<void()> onFinished, bool showChest);
  Routine IEAnimateShowTreasure();
  /// `completedId` names the map or engine that a piece completes, or is empty.
  void ShowReward(const TreasureReward& reward, const std::string& completedId, Callback<void()> onFinished);
  void ShowProjectile(const std::string& id, Callback<void()> onFinished);
  void ShowRelic(const std::string& id, Callback<void()> onFinished);
  void ShowLandmark(const std::string& id, Callback<void()> onFinished);
  void ShowWhole(const std::string& sprite, const std::string& atlas, const std::string& name,
                 Callback<void()> onFinished);
  void ShowMap(const std::string& id, Callback<void()> onFinished);
  void ShowMapPiece(const std::string& id, const std::string& completedId, Callback<void()> onFinished);
  void ShowEnginePiece(const std::string& id, const std::string& completedId, Callback<void()> onFinished);
  void PrepareBanner(const std::string& target, Color tint, const std::string& name, const GainStepEvents& steps);
  void ShowPiece(int owned, int total, const std::string& whole, Color glow, bool isComplete,
                 Callback<void()> onFinished);

  Ref<UITreasureProgressionView> _progressionView;
  Ref<AtlasUIPicker> _completeRewardImage;
  Ref<Label> _targetText;  // on an image that is tinted
  Ref<SceneObject> _containerTargetPiece;
  Ref<GenericObjectGainView> _genericObjectGainView;
  Ref<UIPieceProgressView> _pieceProgressView;
  Ref<Animator> _treasureAnimator;
  std::string _treasureAnimationName;                                  // the bool that opens the chest
  float _treasureOpeningDelay = 0, _treasureOpeningAnimationTime = 0;  // seconds
};

}  // namespace gearlock
