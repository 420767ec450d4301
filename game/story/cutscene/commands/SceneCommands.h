#pragma once
#include "engine/audio/Audio.h"
#include "game/story/cutscene/CutsceneBGM.h"
#include "game/story/cutscene/commands/CommandFamily.h"

namespace engine {
class Camera;
}

namespace gearlock {

class GameStage;

/// Stage, fader, background, both cameras, sound, music, events and bars.
class SceneCommands : public CommandFamily {
 public:
  using CommandFamily::CommandFamily;

  bool Execute(const Command& command, bool isPreview) override;

  void Begin();
  /// Gives the game its camera, music and portals back.
  void End();
  /// Background and camera of the portraits' layer, as a cutscene finds them.
  void ResetLayer();
  /// One that a cutscene has put up; the game's own stays.
  void DestroyOwnStage();

 private:
  struct View {
    Ref<Camera> camera;
    Vector3 position;
    float size = 0;
  };

  void SpawnStage(const std::string& stageName);
  void Fade(const Ref<IColored>& shown, const Command& command, bool isPreview);
  void MoveMainCamera(const Command& command, bool isPreview);
  void MoveVNCamera(const Command& command, bool isPreview);
  void ShakeVNCamera(const Command& command, bool isPreview);
  void FinishVNCameraTweens();
  void PlayAudio(const std::string& id, bool isMusic);

  CutsceneBGM _music;
  Ref<GameStage> _ownStage;
  View _gameView;  // before the first command moved the main camera
  Tween vnCameraMoveTween, vnCameraOrthoTween;
};

}  // namespace gearlock
