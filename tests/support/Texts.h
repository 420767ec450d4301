#pragma once
#include "engine/scene/Scenes.h"
#include "engine/ui/Label.h"

namespace engine {

/// Whether any label of the current game holds this text.
inline bool Shows(std::string_view text) {
  return SceneManager::FindAll<TextBody>().Any(
      [&](const Ref<TextBody>& label) { return label->GetText().find(text) != std::string::npos; });
}

/// What the labels of its screens say, with lines between them.
inline std::string ShownTexts() {
  std::string texts;
  for (const Ref<Label>& label : SceneManager::FindAll<Label>()) texts += label->GetText() + " | ";
  return texts;
}

}  // namespace engine
