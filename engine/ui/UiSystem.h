#pragma once
#include <memory>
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
class TextInput;

/// Lays out the screens, and updates their event systems before everything else.
class UiSystem : public System {
  ENGINE_SYSTEM(UiSystem)

 public:
  static UiSystem& Current();

  /// The front-most graphic at a point of the screen that takes pointers.
  Ref<SceneObject> FindAt(const Vector2& screenPoint) const;
  /// Places a rectangle and everything below it.
  void LayOut(Rectangle& root, bool isForced = true);

  // Components join while they are switched on.
  void Add(Canvas& canvas) { _canvases.push_back(&canvas); }
  void Remove(Canvas& canvas) { std::erase(_canvases, &canvas); }
  void Add(EventSystem& system) { _eventSystems.push_back(&system); }
  void Remove(EventSystem& system) { std::erase(_eventSystems, &system); }
  void Add(Selectable& control) { _selectables.push_back(&control); }
  void Remove(Selectable& control) { std::erase(_selectables, &control); }
  const std::vector<Selectable*>& Selectables() const { return _selectables; }
  const std::vector<EventSystem*>& EventSystems() const { return _eventSystems; }

  /// As if it had been typed on a keyboard. Only a text input that is being edited takes it.
  void Type(std::string letters) { _typed.push_back({std::move(letters)}); }
  enum class EditKey { None, Erase, EraseNext, Left, Right, Home, End, Confirm, Cancel };
  void Type(EditKey key) { _typed.push_back({{}, key}); }
  void ForgetTyped() { _typed.clear(); }
  Ref<TextInput> edited;

  void OnGameStarted() override;
  void OnGameEnding() override;
  void BeforeUpdates() override;
  void Layout() override;

 private:
  void Place(SceneObject& object, bool isForced);
  void TellResized();

  void DeliverTyped();

  struct Typed {
    std::string letters;
    EditKey key = EditKey::None;
  };
  std::vector<Typed> _typed;
  std::shared_ptr<void> _keyboard;  // hears what SDL reports

  std::vector<Ref<Component>> _resized;
  std::vector<Canvas*> _canvases;
  std::vector<EventSystem*> _eventSystems;
  std::vector<Selectable*> _selectables;
};

}  // namespace engine
