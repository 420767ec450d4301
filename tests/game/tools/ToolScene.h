#pragma once
#include <gtest/gtest.h>

#include "engine/data/Text.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/Toggle.h"
#include "game/core/Core.h"
#include "tests/support/TestGame.h"
#include "tests/support/Texts.h"

namespace gearlock {

/// A game in one of the developers' scenes, worked through its controls.
class ToolScene : public TestGame {
 public:
  explicit ToolScene(GameSettings settings = WithContent()) : TestGame(settings) {}

  void Open(const std::string& scene) {
    SceneManager::Load(scene);
    Step(5);
  }

  /// An active one.
  void Click(const std::string& button) {
    SceneManager::FindByName(button)->Find<Button>()->Click();
    Step(2);
  }

  /// The first option that begins so.
  void Choose(const std::string& dropDown, const std::string& option) {
    DropDown& list = *SceneManager::FindByName(dropDown)->Find<DropDown>();
    const int index = list.Options().FindIndex([&](const DropDownOption& it) { return it.text.starts_with(option); });
    ASSERT_GE(index, 0) << option;
    list.SetValue(index);
    Step(2);
  }

  void Await(const std::string& what) { Play("await " + what); }
};

}  // namespace gearlock
