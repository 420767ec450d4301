#include "engine/input/InputSetup.h"

#include "engine/data/Json.h"

namespace engine {
namespace {

/// "Jump" drives the action, "-Move" drives it the other way.
void ReadTarget(const InputSetup& setup, const Json& node, ElementMap map, List<ElementMap>& maps) {
  std::string_view action = node.AsText();
  if (action.starts_with('-')) {
    map.axisContribution = Pole::Negative;
    action.remove_prefix(1);
  }
  map.actionId = setup.ActionId(action);
  if (map.actionId < 0) node.Fail(fmt::format("no action is named \"{}\"", action));
  maps.Add(std::move(map));
}

/// One line of a map: an element, and the action or actions that it drives.
void ReadBinding(const InputSetup& setup, const std::vector<Controller::Element>* elements, const Json::Member& line,
                 List<ElementMap>& maps) {
  ElementMap map;
  std::string_view name = line.first;
  if (!elements) {
    map.keyCode = KeyByName(name);
    map.elementIdentifierId = static_cast<int>(map.keyCode);
    if (map.keyCode == KeyCode::None) line.second.Fail(fmt::format("no key is named \"{}\"", name));
  } else {
    // "+rightx" and "-rightx" are the two halves of an axis.
    if (name.starts_with('+') || name.starts_with('-')) {
      map.axisRange = name[0] == '+' ? AxisRange::Positive : AxisRange::Negative;
      name.remove_prefix(1);
    }
    map.elementIdentifierId = -1;
    for (size_t i = 0; i < elements->size(); ++i)
      if ((*elements)[i].name == name) map.elementIdentifierId = static_cast<int>(i);
    if (map.elementIdentifierId < 0) line.second.Fail(fmt::format("the controller has no \"{}\"", name));
    map.elementName = name;
  }
  if (line.second.IsArray())
    for (const Json& action : line.second.Items()) ReadTarget(setup, action, map, maps);
  else
    ReadTarget(setup, line.second, map, maps);
}

const std::vector<Controller::Element>* ElementsOf(const InputSetup& setup, const Json::Member& controller) {
  if (controller.first == "keyboard") return nullptr;
  if (controller.first == "mouse") return &InputSetup::MouseElements();
  if (controller.first == "gamepad") return &InputSetup::GamepadElements();
  for (const auto& custom : setup.customControllers)
    if (custom.name == controller.first) return &custom.elements;
  controller.second.Fail(fmt::format("no controller is named \"{}\"", controller.first));
}

InputSetup::CustomController ReadCustomController(const Json::Member& node) {
  InputSetup::CustomController custom;
  custom.name = node.first;
  for (const auto& [name, value] : node.second.Members()) {
    if (name == "hardwareTypeId") {
      custom.hardwareTypeId = value.AsText();
    } else if (name == "needsTouch") {
      custom.needsTouch = value.AsBool();
    } else if (name == "axes" || name == "buttons") {
      for (const Json& element : value.Items()) custom.elements.push_back({element.AsText(), name == "axes"});
    } else {
      value.Fail(fmt::format("unknown member \"{}\"", name));
    }
  }
  return custom;
}

}  // namespace

const std::vector<Controller::Element>& InputSetup::GamepadElements() {
  static const std::vector<Controller::Element> elements = {{"leftx", true},
                                                            {"lefty", true},
                                                            {"rightx", true},
                                                            {"righty", true},
                                                            {"lefttrigger", true},
                                                            {"righttrigger", true},
                                                            {"a"},
                                                            {"b"},
                                                            {"x"},
                                                            {"y"},
                                                            {"back"},
                                                            {"guide"},
                                                            {"start"},
                                                            {"leftstick"},
                                                            {"rightstick"},
                                                            {"leftshoulder"},
                                                            {"rightshoulder"},
                                                            {"dpup"},
                                                            {"dpdown"},
                                                            {"dpleft"},
                                                            {"dpright"},
                                                            {"misc1"},
                                                            {"paddle1"},
                                                            {"paddle2"},
                                                            {"paddle3"},
                                                            {"paddle4"},
                                                            {"touchpad"}};
  return elements;
}

const std::vector<Controller::Element>& InputSetup::MouseElements() {
  static const std::vector<Controller::Element> elements = {{"left"}, {"right"},   {"middle"},
                                                            {"back"}, {"forward"}, {"wheel", true}};
  return elements;
}

int InputSetup::ActionId(std::string_view name) const {
  for (const Action& action : actions)
    if (action.name == name) return action.id;
  return -1;
}

int InputSetup::CategoryId(std::string_view name) const {
  for (size_t i = 0; i < categories.size(); ++i)
    if (categories[i] == name) return static_cast<int>(i);
  return -1;
}

const List<ElementMap>& InputSetup::DefaultMaps(const Controller& controller, int categoryId) const {
  static const List<ElementMap> none;
  std::string_view name = controller.Name();
  if (controller.Type() == ControllerType::Keyboard) name = "keyboard";
  if (controller.Type() == ControllerType::Mouse) name = "mouse";
  if (controller.Type() == ControllerType::Joystick) name = "gamepad";
  for (const Bindings& entry : bindings)
    if (entry.controller == name && entry.categoryId == categoryId) return entry.elements;
  return none;
}

InputSetup InputSetup::Read(const Json& content) {
  InputSetup setup;
  const Json* maps = nullptr;
  for (const auto& member : content.Members()) {
    const Json& value = member.second;
    if (member.first == "players") {
      setup.playerCount = static_cast<int>(std::clamp<int64_t>(value.AsInt(), 1, 16));
    } else if (member.first == "actions") {
      for (const auto& [name, id] : value.Members()) setup.actions.push_back({static_cast<int>(id.AsInt()), name});
    } else if (member.first == "categories") {
      for (const Json& name : value.Items()) setup.categories.push_back(name.AsText());
    } else if (member.first == "customControllers") {
      for (const auto& custom : value.Members()) setup.customControllers.push_back(ReadCustomController(custom));
    } else if (member.first == "maps") {
      maps = &value;
    } else {
      value.Fail(fmt::format("unknown member \"{}\"", member.first));
    }
  }
  if (!maps) return setup;
  for (const auto& controller : maps->Members()) {
    const auto* elements = ElementsOf(setup, controller);
    for (const auto& [category, lines] : controller.second.Members()) {
      Bindings entry{controller.first, setup.CategoryId(category), {}};
      if (entry.categoryId < 0) lines.Fail(fmt::format("no category is named \"{}\"", category));
      for (const auto& line : lines.Members()) ReadBinding(setup, elements, line, entry.elements);
      setup.bindings.push_back(std::move(entry));
    }
  }
  return setup;
}

}  // namespace engine
