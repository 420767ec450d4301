#include "engine/input/ControllerMap.h"

namespace engine {

List<ElementMap> ControllerMap::ElementMapsWithAction(int actionId) const {
  List<ElementMap> found;
  for (const ElementMap& element : _elements)
    if (element.actionId == actionId) found.Add(element);
  return found;
}

void ControllerMap::ReplaceOrCreate(ElementMap map) {
  for (ElementMap& element : _elements) {
    if (map.id >= 0 && element.id == map.id) {
      element = std::move(map);
      return;
    }
  }
  map.id = ++_lastId;
  _elements.Add(std::move(map));
}

bool ControllerMap::Delete(int elementMapId) {
  return _elements.RemoveWhere([&](const ElementMap& element) { return element.id == elementMapId; }) > 0;
}

}  // namespace engine
