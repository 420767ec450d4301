#pragma once
#include "game/core/ui/BaseView.h"

namespace engine {
class AnimationClip;
class Animator;
class Camera;
class Image;
}  // namespace engine

namespace gearlock {

struct FactionBuildingAnimationData {
  std::string Name;
  Ref<AnimationClip> Anim;
  ENGINE_STRUCT(FactionBuildingAnimationData, Name, Anim)
};

/// Plays a building's clips by name, at first the first of them. Clients follow the host.
class FactionBuildingView : public BaseView {
  ENGINE_CLASS(FactionBuildingView, BaseView)

 public:
  /// Calls back at once when there is no such clip.
  void PlayAnimationOneTime(std::string name, std::string following, Callback<void()> onComplete = {});
  void PlayAnimationLoop(std::string name);
  /// The animator's "State".
  void ChangeState(int state);

  bool IsAnimationExist(const std::string& name) const { return static_cast<bool>(ClipOf(name)); }
  int AnimationCount() const { return _animations.Count(); }
  // What plays now.
  const std::string& GetAnimationName() const { return _playing; }
  const std::string& GetOnCompleteAnimationName() const { return _following; }
  bool GetIsAnimOntime() const { return _isOneTime; }

 private:
  void OnEnabled() override;
  void OnStart() override;
  Ref<AnimationClip> ClipOf(const std::string& name) const;
  void LoopHere(std::string name);

  Ref<Animator> _animator;
  List<FactionBuildingAnimationData> _animations;

  int _currentState = -1;
  std::string _playing, _following;
  bool _isOneTime = false;
};

/// The building at which a faction's ending plays, with a camera of its own.
class FactionEndingView : public FactionBuildingView {
  ENGINE_CLASS(FactionEndingView, FactionBuildingView)

 public:
  void TranslateMainCameraToCurrent(Callback<void()> onArrived);
  /// "Ending1", "Ending2" and so on, one after the other.
  void StartPlayEnding();
  void FaderFullScreenToTransparent();
  void RevertToMainCamera();

 private:
  Ref<Camera> _targetCamera;
  Ref<Image> _fader;
  float _fadeLightTime = 2.5f;

  Ref<Camera> _mainCamera;
  int _endingsPlayed = 0;
};

}  // namespace gearlock
