#pragma once
#include "game/worldmap/events/WorldMapEventView.h"

namespace engine {
class QuestIndicator;
}  // namespace engine

namespace gearlock {

class AtlasPicker;
class GameQuestGiver;
class WorldMapNPCInfoListener;

/// A character by the road; a question mark until the players have met them.
class WorldMapNPCEventView : public WorldMapEventView {
  ENGINE_CLASS(WorldMapNPCEventView, WorldMapEventView)

 public:
  void Invalidate() override;
  void Execute(Callback<void()> onComplete) override;
  void SetExecute(bool showsAnimation, Callback<void()> onComplete);

  void ShowPortrait(const std::string& name, bool isUnknown);
  const std::string& PortraitName() const;
  bool IsUnknown() const { return _unknownPotrait->IsActiveSelf(); }
  /// None on a client.
  Ref<GameQuestGiver> GetQuestGiver() const { return _questGiver; }

 private:
  void OnStart() override;

  Ref<SceneObject> _iconsParent, _unknownPotrait;
  Ref<AtlasPicker> _npcPotrait;
  Ref<WorldMapNPCInfoListener> _npcInfoListener;
  Ref<QuestIndicator> _indicatorManager;
  float _upAndDownDuration = 3, _upAndDownDistance = 1.5f;

  Ref<GameQuestGiver> _questGiver;
};

}  // namespace gearlock
