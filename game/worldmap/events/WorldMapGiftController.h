#pragma once
#include "game/worldmap/events/WorldMapEventController.h"

namespace gearlock {

class ModifierDraftingController;
class StringsVariable;

struct WorldmapGiftType {
  int giftTypeID = 0;
  Ref<StringsVariable> modList;
  ENGINE_STRUCT(WorldmapGiftType, giftTypeID, modList)
};

/// Offers a draft of relics that are unlocked and not aboard yet.
class WorldMapGiftController : public WorldMapEventController {
  ENGINE_CLASS(WorldMapGiftController, WorldMapEventController)

 public:
  /// On a client: shows the host's draft for as long as that is open.
  void SetGiftFromRPC() { StartRoutine(WatchDraft()); }

 private:
  void OnFinishExecute() override;
  void OnDisabled() override { CloseDraft(); }
  List<std::string> Candidates() const;
  void OpenDraft();
  void CloseDraft();
  Routine WatchDraft();

  Ref<SceneObject> _draftTemplate;
  List<WorldmapGiftType> _possibleGiftsData;  // one is drawn
  Ref<ModifierDraftingController> _draft;
};

}  // namespace gearlock
