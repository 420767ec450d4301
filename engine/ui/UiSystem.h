#pragma once
#include <string>
#include <vector>

#include "engine/scene/System.h"
#include "engine/ui/UiEvents.h"

namespace engine {

class Canvas;
class EventSystem;
class Graphic;
class Rectangle;
class Selectable;

/// Lays out the screens, and updates their event systems before everything else.
class UiSystem : public System {
  ENGINE_SYSTEM(UiSystem)

 public:
  static UiSystem& Current();

  /// The front-most graphic at a point of the screen that takes pointers.
  Ref<SceneObject> FindAt(const Vector2& screenPoint) const;
  /// Places a rectangle and everything below it.
  void LayOut(Rectangle& root);

  // Components join while they are switched on.
  void Add(Canvas& canvas) { _canvases.push_back(&canvas); }
  void Remove(Canvas& canvas) { std::erase(_canvases, &canvas); }
  void Add(EventSystem& system) { _eventSystems.push_back(&system); }
  void Remove(EventSystem& system) { std::erase(_eventSystems, &system); }
  void Add(Selectable& control) { _selectables.push_back(&control); }
  void Remove(Selectable& control) { std::erase(_selectables, &control); }
  const std::vector<Selectable*>& Selectables() const { return _selectables; }
  const std::vector<EventSystem*>& EventSystems() const { return _eventSystems; }

  void BeforeUpdates() override;
  void Layout() override;

 private:
  std::vector<Canvas*> _canvases;
  std::vector<EventSystem*> _eventSystems;
  std::vector<Selectable*> _selectables;
};

}  // namespace engine
