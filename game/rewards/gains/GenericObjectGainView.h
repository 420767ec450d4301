#pragma once
#include "game/core/ui/BaseView.h"

namespace engine {
class Image;
class Label;
class Rectangle;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;
class GameEvent;
class IObjectProgressionView;

/// The channels that a reveal raises on its way; each is optional.
struct GainStepEvents {
  Ref<GameEvent> start, partStart, partIn, completeStart, completeIn, end;
};

/// Reveals over the whole screen something that the players have won: a picture between two banners. A piece of a whole
/// then flies into its place, and the last one completes the whole.
class GenericObjectGainView : public BaseView {
  ENGINE_CLASS(GenericObjectGainView, BaseView)

 public:
  using DelegateBool = Callback<bool()>;

  /// Back to the pose in which nothing shows.
  void Hide();
  /// An empty atlas name keeps the atlas.
  void SetCenterImage(const std::string& spriteName, const std::string& atlasName = {});
  void SetUpperText(const std::string& text);
  void SetBottomText(const std::string& text);
  /// In place of the bottom text; an empty sprite name brings that back.
  void SetBottomImage(const std::string& atlasName, const std::string& spriteName);
  void SetupEvent(const GainStepEvents& steps) { _steps = steps; }
  Ref<Image> CenterImage() const;

  void ShowGainAnimation(Color glowColor, Callback<void()> onFinished);
  void ShowPartGainAnimation(int partId, std::string bannerTextOnComplete, Color glowColor,
                             DelegateBool checkCompleteFunction, Callback<void()> onFinished);

 private:
  void PostAwake() override;
  Routine ShowGainCorout(Color glowColor, Callback<void()> onFinished);
  Routine ShowPartGainCorout(int partId, std::string bannerTextOnComplete, Color glowColor, DelegateBool isComplete,
                             Callback<void()> onFinished);
  Routine BannerIn(Color glowColor);
  void Shine(Color glowColor);
  Tween ShrinkPicture();
  void FlyIntoPlace(int partId);
  void OnPictureGone();
  Routine CompleteWhole(std::string bannerText);
  void ShowWhole(const std::string& bannerText);
  Routine BannerOut(Callback<void()> onFinished);
  void FlashBackdrop(float seconds);
  Ref<SceneObject> SpawnEffect(const Ref<SceneObject>& effect) const;
  Ref<IObjectProgressionView> Progression() const;

  Ref<AtlasUIPicker> _centerAtlas, _bottomAtlas;
  Ref<SceneObject> _objectProgressionViewObject;  // only pieces need it
  Ref<Image> _tankPartBG;
  Ref<Rectangle> _topBanner, _bottomBanner;
  Ref<Label> _topPartText, _bottomPartText;
  Ref<Image> _partGainGlow, _partGainGlowStipe;
  Ref<SceneObject> _partCompleteContainer;
  // Seconds.
  float _tankPartShowAnimationTime = 0.3f, _tankPartShowAnimationFollowupTime = 0.2f;
  float _tankPartShowToCombineDelay = 1, _tankPartCombineAnimationTime = 0.35f;
  float _newTankGetAnimationTime = 0.5f, _newTankGetFollowupTime = 0.2f;
  float bannerStartingOffset = 2100;
  Ref<SceneObject> _newTankAnticipationParticle, _newTankBlastParticle, _getTankVFXParent;

  GainStepEvents _steps;
};

}  // namespace gearlock
