/*
 * Keeps a shared list of machines that are ready for items and finds the one on a given cell that
 * accepts from a given direction.
 */
#include "game/tank/belts/IItemResourceHandler.h"

#include "game/data/registry/SetQueries.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

DESCRIBE(IItemResourceHandler) {}

// The base versions just log, so a handler that really holds items must override both.
void IItemResourceHandler::RemoveItemResource(Ref<ItemResourceView>) { Logger::Log("remove called from base"); }
void IItemResourceHandler::AddItemResources(Ref<ItemResourceView>) { Logger::Log("add called from base"); }

void IItemResourceHandler::AddActiveHandlerSet(Ref<IItemResourceHandler> handler) {
  // Adding once means that one removal takes the handler out again.
  members::AddOnce(*activeHandler, handler);
}

void IItemResourceHandler::RemoveActiveHandlerSet(Ref<IItemResourceHandler> handler) { activeHandler->Remove(handler); }

Ref<IItemResourceHandler> IItemResourceHandler::GetReceivingHandlerAt(Vector3 handlerPosition,
                                                                      Vector3 sourceForwardDir) {
  const Vector2Int cell = ItemGridPositionManager::GetIntGridPositionAt(handlerPosition);
  // Handlers that no longer exist are skipped. Where several share the cell, one that refuses
  // doesn't hide a later one that accepts.
  for (const Ref<IItemResourceHandler>& handler : *activeHandler)
    if (handler && ItemGridPositionManager::GetIntGridPositionAt(handler->Position()) == cell &&
        handler->IsAcceptingItemFrom(sourceForwardDir))
      return handler;
  return {};
}

}  // namespace gearlock
