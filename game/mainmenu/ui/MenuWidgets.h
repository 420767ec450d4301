#pragma once
#include "engine/data/Text.h"
#include "game/presentation/text/GameTextManager.h"

namespace engine {
class Selectable;
}

namespace gearlock {

/// The text of an id, with its places filled.
template <class... Arguments>
std::string TextOf(const std::string& textId, const Arguments&... arguments) {
  return FormatPattern(GameTextManager::GetText(textId), arguments...);
}

/// Pointing at the control selects it, and `action` runs whenever it is selected.
void OnFocus(const Ref<Selectable>& control, Callback<void()> action = {});

/// A badge with a number in it, hidden at 0.
void ShowCount(const Ref<SceneObject>& badge, int count);

/// Shows one more copy of a hidden original, beside it.
template <class T>
Ref<T> AddCopy(List<Ref<T>>& copies, const Ref<T>& original) {
  return copies.Add(Copy(original, {.parent = original->GetObject().Parent(), .active = true}));
}

/// Shows exactly `count` copies. Missing ones are made, the others are kept for later.
template <class T>
void ShowCopies(List<Ref<T>>& copies, const Ref<T>& original, int count) {
  while (copies.Count() < count) AddCopy(copies, original);
  for (int i = 0; i < copies.Count(); ++i) copies[i]->SetActive(i < count);
}

template <class T>
void DropCopies(List<Ref<T>>& copies) {
  for (const Ref<T>& copy : copies)
    if (copy) Destroy(Ref(&copy->GetObject()));
  copies.Clear();
}

}  // namespace gearlock
