#include "engine/ui/DropDown.h"

#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Scroller.h"
#include "engine/ui/UiSystem.h"

namespace engine {

DESCRIBE(DropDown) {
  FIELDS(options, value, caption, captionImage, listTemplate, onValueChanged);
  OPERATIONS(SetValue, SetValueWithoutNotice, Open, Close);
}

void DropDown::OnEnabled() {
  Super::OnEnabled();
  if (listTemplate) listTemplate->SetActive(false);
  Show();
}
void DropDown::OnDisabled() {
  Close();
  Super::OnDisabled();
}

void DropDown::Show() {
  const bool hasOption = value >= 0 && value < options.Count();
  if (caption) caption->SetText(ValueText());
  if (captionImage) {
    captionImage->SetSprite(hasOption ? options[value].sprite : Ref<Sprite>());
    captionImage->SetEnabled(hasOption && options[value].sprite);
  }
}

std::string DropDown::ValueText() const {
  return value >= 0 && value < options.Count() ? options[value].text : std::string();
}
void DropDown::SetValueWithoutNotice(int newValue) {
  value = Clamp(newValue, 0, std::max(0, options.Count() - 1));
  Show();
}
void DropDown::SetValue(int newValue) {
  const int before = value;
  SetValueWithoutNotice(newValue);
  if (value != before) onValueChanged.Invoke(value);
}

void DropDown::ClearOptions() {
  options.Clear();
  SetValueWithoutNotice(0);
}
void DropDown::AddOptions(const List<DropDownOption>& more) {
  options.AddRange(more);
  Show();
}
void DropDown::AddOptions(const List<std::string>& texts) {
  for (const std::string& text : texts) options.Add({text, {}});
  Show();
}

void DropDown::Open() {
  if (_list || !IsInteractable() || options.IsEmpty()) return;
  const Ref<Button> original = listTemplate ? listTemplate->FindBelow<Button>(true) : Ref<Button>();
  if (!original) {
    LogError("The drop-down \"" + Name() + "\" has no list with a button in it");
    return;
  }
  _list = Copy(listTemplate, {.parent = &GetObject(), .active = true});

  // Presses beside the list close it.
  const Ref<SceneObject> around = NewObject("Around", _list);
  const Ref<Image> cover = around->Add<Image>();
  cover->SetColor(Color::Clear());
  cover->GetRectangle().SetSize({20000, 20000});
  const Ref<Button> coverButton = around->Add<Button>();
  coverButton->navigation.mode = NavigationMode::None;
  coverButton->onClick.Add({this, &DropDown::Close});
  if (const Ref<LayoutItem> rule = around->Add<LayoutItem>()) rule->isIgnored = true;
  around->SetAsFirstSibling();

  Ref<Button> sample;
  for (const Ref<Button>& button : _list->FindAllBelow<Button>(true))
    if (button != coverButton && !sample) sample = button;
  List<Ref<Button>> buttons;
  for (int i = 0; i < options.Count(); ++i) {
    const Ref<Button> button = i == 0 ? sample : Copy(sample, {.parent = sample->GetObject().Parent()});
    buttons.Add(button);
  }
  for (int i = 0; i < buttons.Count(); ++i) {
    const Ref<Button>& button = buttons[i];
    button->GetObject().SetName(options[i].text);
    if (const Ref<Label> label = button->FindBelow<Label>(true)) label->SetText(options[i].text);
    button->navigation = {NavigationMode::Explicit,
                          i > 0 ? buttons[i - 1] : Ref<Button>(),
                          i + 1 < buttons.Count() ? buttons[i + 1] : Ref<Button>(),
                          {},
                          {}};
    button->onClick.Add({this, [this, i] { Choose(i); }});
    Ref<ControlEvents> events = button->Find<ControlEvents>();
    if (!events) events = button->GetObject().Add<ControlEvents>();
    events->onCancel.Wired().Add(this, "Close", events->onCancel.PayloadTypes());
  }
  if (Rectangle* rectangle = Rectangle::Of(*_list)) FitList(*rectangle);
  buttons[Clamp(value, 0, buttons.Count() - 1)]->Select();
}

/// No longer than its options need, and above the control where there is no room below.
void DropDown::FitList(Rectangle& list) {
  list.LayOutNow();
  const Ref<Scroller> scroller = list.Find<Scroller>();
  if (scroller && scroller->GetContent())
    list.SetHeight(
        std::min(list.Height(), list.Height() - scroller->WindowSize().y + scroller->GetContent()->Height()));
  if (list.LocalToScreen(list.LocalRect().Min()).y < 0) {
    const float gap = -list.AnchoredPosition().y;
    list.SetPivot({list.Pivot().x, 0});
    list.SetAnchors({list.AnchorMin().x, 1}, {list.AnchorMax().x, 1});
    list.SetAnchoredPosition({list.AnchoredPosition().x, gap});
  }
  list.LayOutNow();
}

void DropDown::Choose(int index) {
  Close();
  SetValue(index);
}

void DropDown::Close() {
  if (!_list) return;
  const Ref<SceneObject> list = std::exchange(_list, {});
  const Ref<EventSystem> system = EventSystem::Current();
  const bool hadSelection = system && system->Selected() && system->Selected()->IsBelow(*list);
  Destroy(list);
  if (hadSelection && IsActiveAndEnabled()) Select();
}

void DropDown::OnUpdate() {
  if (!_list) return;
  const Ref<EventSystem> system = EventSystem::Current();
  if (system && system->Selected() && !system->Selected()->IsBelow(*_list)) Close();
}

void DropDown::OnPointerClick(const PointerEvent&) { _list ? Close() : Open(); }
bool DropDown::OnSubmit(const UiEvent&) {
  Open();
  return IsOpen();
}

}  // namespace engine
