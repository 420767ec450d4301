/*
 * Makes one change to a label and to the labels below it, so that they stay alike. Text and colour
 * reach them through WithDuplicates, which walks down the active children.
 */
#include "game/presentation/widgets/LektExtenstions.h"

namespace gearlock {

namespace {

/// The label and those on its active children, also while the screen as a whole is hidden.
template <class T>
List<Ref<T>> WithDuplicates(const SceneObject& object) {
  List<Ref<T>> labels = object.FindAll<T>();
  // Tests the child's own switch and not the whole hierarchy, which would be off on a hidden
  // screen. An inactive child is left out with everything below it.
  for (const SceneObject* child : object.ChildObjects())
    if (child->IsActiveSelf()) labels.AddRange(WithDuplicates<T>(*child));
  return labels;
}

}  // namespace

void LektExtenstions::DuplicatedSetText(Ref<Label> label, const std::string& text) {
  for (const auto& each : WithDuplicates<Label>(label->GetObject())) each->SetText(text);
}

void LektExtenstions::DuplicatedSetText(Ref<WorldLabel> label, const std::string& text) {
  for (const auto& each : WithDuplicates<WorldLabel>(label->GetObject())) each->SetText(text);
}

void LektExtenstions::DuplicatedSetColor(Ref<Label> label, Color color) {
  for (const auto& each : WithDuplicates<Label>(label->GetObject())) each->SetColor(color);
}

void LektExtenstions::DuplicatedSetEnable(Ref<Label> label, bool isEnabled) {
  // The test for active children in WithDuplicates doesn't apply here.
  for (const auto& each : label->GetObject().FindAllBelow<Label>(true)) each->SetEnabled(isEnabled);
}

}  // namespace gearlock
