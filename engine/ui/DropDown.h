#pragma once
#include <string>

#include "engine/object/List.h"
#include "engine/ui/Selectable.h"

namespace engine {

class Image;
class Label;
class Sprite;

struct DropDownOption {
  std::string text;
  Ref<Sprite> sprite;
  ENGINE_STRUCT(DropDownOption, text, sprite)
};

/// One of several choices, from a list that opens below. The list is a copy of a hidden template whose first button is
/// copied for each option.
class DropDown : public Selectable {
  ENGINE_CLASS(DropDown, Selectable)

 public:
  WiredEvent<int> onValueChanged;

  int Value() const { return value; }
  /// Bounded by the options.
  void SetValue(int newValue);
  void SetValueWithoutNotice(int newValue);

  const List<DropDownOption>& Options() const { return options; }
  void ClearOptions();
  void AddOptions(const List<std::string>& texts);
  void AddOptions(const List<DropDownOption>& more);
  /// The chosen option's text, empty without options.
  std::string ValueText() const;

  void Open();
  void Close();
  bool IsOpen() const { return static_cast<bool>(_list); }

  void OnPointerClick(const PointerEvent& event) override;
  bool OnSubmit(const UiEvent& event) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  void Show();
  void Choose(int index);
  void FitList(Rectangle& list);

  List<DropDownOption> options;
  int value = 0;
  Ref<Label> caption;
  Ref<Image> captionImage;
  Ref<SceneObject> listTemplate;

  Ref<SceneObject> _list;
};

}  // namespace engine
