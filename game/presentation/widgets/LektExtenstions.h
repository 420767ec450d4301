#pragma once
#include "engine/ui/Label.h"
#include "game/core/Core.h"

namespace gearlock {

/// Changes a label together with the labels below it that serve as its shadow or outline.
class LektExtenstions {
 public:
  static void DuplicatedSetText(Ref<Label> label, const std::string& text);
  static void DuplicatedSetText(Ref<WorldLabel> label, const std::string& text);
  static void DuplicatedSetColor(Ref<Label> label, Color color);
  static void DuplicatedSetEnable(Ref<Label> label, bool isEnabled);
};

}  // namespace gearlock
