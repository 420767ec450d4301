#pragma once
#include "game/story/cutscene/commands/CommandFamily.h"

namespace gearlock {

class VNCharacter;

/// Portraits, pictures and effects before the cutscene camera. The first command that names a template or sprite makes
/// its object, and later ones mean the same; only particle effects are made anew each time.
class VNObjectCommands : public CommandFamily {
 public:
  static constexpr int kLayer = 17;

  struct Built {
    Ref<SceneObject> object;  // none when the command names nothing that can be shown
    bool isNew = false;
  };

  using CommandFamily::CommandFamily;

  bool Execute(const Command& command, bool isPreview) override;
  void Reset();

  Built BuildVNObject(const Ref<Object>& source);
  Ref<SceneObject> Container();
  List<Ref<VNCharacter>> Characters() const;
  /// x and y count in heights of the screen: y from the bottom, x from the middle or inwards from a side.
  Vector3 GetCommandScreenPosition(const Vector3& position, ScreenAlign alignment) const;

 private:
  void Position(const Built& built, const Command& command, bool isPreview);
  void Recolor(const Ref<SceneObject>& object, const Command& command, bool isPreview);
  Routine PlayVNCharacterAnimation(Ref<SceneObject> object, Command command, bool isPreview);

  Map<Ref<Object>, Ref<SceneObject>> vnObjectPool;
  Ref<SceneObject> vnObjectsContainer;
};

}  // namespace gearlock
