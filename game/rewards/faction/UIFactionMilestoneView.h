#pragma once
#include "game/core/Core.h"

namespace engine {
class Image;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;
class FactionData;

/// A mark on a faction's bar, with the building that it stands for.
class UIFactionMilestoneView : public Component {
  ENGINE_CLASS(UIFactionMilestoneView, Component)

 public:
  /// Hides it when the faction names no flag for that milestone.
  void SetFaction(Ref<FactionData> faction, int index);
  const std::string& FlagName() const { return _flagName; }
  /// Reached by power; unlocked by its flag.
  void SetStatus(bool isReached, bool isUnlocked);

 private:
  Ref<AtlasUIPicker> _milestoneBuildingAtlas;
  Ref<Image> _milestoneBuildingImage, _milestoneFrame;
  float _widthUnreached = 0, _widthReached = 0;  // of the frame
  Color _imageColorLocked, _frameColorLocked;

  Ref<FactionData> _currentFaction;
  std::string _flagName;
};

}  // namespace gearlock
