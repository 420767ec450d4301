#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ItemResourceView;

/// Base of belts and of every machine that takes items from them. From `AddItemResources` on a handler moves the item,
/// until it lets go of it (`ItemResourceView::RemoveHandler`) or another handler takes it.
class IItemResourceHandler : public Component {
  ENGINE_CLASS(IItemResourceHandler, Component)

 public:
  virtual void RemoveItemResource(Ref<ItemResourceView> item);
  virtual void AddItemResources(Ref<ItemResourceView> item);
  /// `sourceDirection` is the one in which the item travels.
  virtual bool IsAcceptingItemFrom(Vector3 sourceDirection) const { return false; }

  // Machines that a belt may hand its items to register while they are enabled.
  static void AddActiveHandlerSet(Ref<IItemResourceHandler> handler);
  static void RemoveActiveHandlerSet(Ref<IItemResourceHandler> handler);
  /// The first registered one on that cell that accepts.
  static Ref<IItemResourceHandler> GetReceivingHandlerAt(Vector3 handlerPosition, Vector3 sourceForwardDir);

 private:
  static inline GameLocal<List<Ref<IItemResourceHandler>>> activeHandler;
};

}  // namespace gearlock
