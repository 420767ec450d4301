#pragma once
#include "game/core/Core.h"

namespace engine {
class Camera;
class Canvas;
}  // namespace engine

namespace gearlock {

class GameEvent;
class ProjectileBlueprintItemView;
class ProjectileBluprintItem;
class ScrapColorQueue;

/// The strip of blueprint cards. On a client it only holds the mirrors of the host's cards.
class ProjectileBlueprintView : public Component {
  ENGINE_CLASS(ProjectileBlueprintView, Component)

 public:
  static inline GameLocal<Ref<ProjectileBlueprintView>> instance;

  /// Deals a card for each blueprint that was queued before the strip was switched on.
  void InitItems();
  void AddItemToQueue(Shared<ProjectileBluprintItem> addedItem);
  void RemoveItemFromQueue(Shared<ProjectileBluprintItem> removedItem);
  /// Lets a card show another blueprint.
  Routine ChangeItemViewCorout(Ref<ProjectileBlueprintItemView> card, Shared<ProjectileBluprintItem> blueprint);

 private:
  static constexpr int maxItemDisplayedOnView = 3;

  void OnWake() override;
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override;
  Routine DealQueuedItems();
  int IndexOf(const Shared<ProjectileBluprintItem>& blueprint) const;
  Ref<ProjectileBlueprintItemView> CreateNewBlueprintView();
  void Show(ProjectileBlueprintItemView& card, const Shared<ProjectileBluprintItem>& blueprint) const;
  float SlotWidth() const;
  float SlotOf(const ProjectileBlueprintItemView& card) const;
  void Place(ProjectileBlueprintItemView& card, float slot) const;
  void OnScrapOnQueueChange();
  void OnBlueprintFail();

  Ref<engine::Canvas> _canvas;
  Ref<engine::Camera> _canvasCamera;
  Ref<ProjectileBlueprintItemView> blueprintItemTemplate;  // anchored to the strip's left edge
  Ref<ScrapColorQueue> projectileScrapOnQueue;
  Ref<GameEvent> eventMakeBlueprintFail;

  List<Ref<ProjectileBlueprintItemView>> _blueprintItems;  // in the queue's order
};

}  // namespace gearlock
