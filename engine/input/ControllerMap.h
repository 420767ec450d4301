#pragma once
#include <string>

#include "engine/input/Controller.h"
#include "engine/object/Enum.h"
#include "engine/object/List.h"

namespace engine {

ENGINE_ENUM(AxisRange, Full, Positive, Negative);
ENGINE_ENUM(Pole, Positive, Negative);

/// One button, key or axis that drives an action.
struct ElementMap {
  int id = -1;  // within its controller map
  int actionId = -1;
  int elementIdentifierId = 0;
  std::string elementName;  // empty for keys
  KeyCode keyCode = KeyCode::None;
  AxisRange axisRange = AxisRange::Full;  // which part of an axis counts
  Pole axisContribution = Pole::Positive;
  bool invert = false;

  /// What to call the key or button in texts.
  std::string ElementIdentifierName() const { return keyCode == KeyCode::None ? elementName : KeyName(keyCode); }
};

/// What one player's controller does in one category of play.
class ControllerMap {
 public:
  ControllerMap(Controller* controller, int categoryId) : _controller(controller), _categoryId(categoryId) {}

  Controller* GetController() const { return _controller; }
  int CategoryId() const { return _categoryId; }

  const List<ElementMap>& ElementMaps() const { return _elements; }
  List<ElementMap> ElementMapsWithAction(int actionId) const;
  /// Takes the place of the element map with the same id; without one it is added under a new id.
  void ReplaceOrCreate(ElementMap map);
  bool Delete(int elementMapId);

  bool enabled = true;

 private:
  Controller* _controller;
  int _categoryId;
  List<ElementMap> _elements;
  int _lastId = -1;
};

}  // namespace engine
