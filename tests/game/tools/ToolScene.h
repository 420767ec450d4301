#pragma once
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/data/Text.h"
#include "engine/input/Input.h"
#include "engine/online/Application.h"
#include "engine/ui/Button.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/Toggle.h"
#include "game/core/Core.h"
#include "tests/support/TestGame.h"
#include "tests/support/Texts.h"

namespace gearlock {

/// A copy of the content for a test to write into.
class OwnContent {
 public:
  explicit OwnContent(const std::string& name)
      : folder(testing::TempDir() + "gearlock-" + name + "-" + std::to_string(getpid())) {
    std::filesystem::remove_all(folder);
    std::filesystem::copy("content", folder, std::filesystem::copy_options::recursive);
  }
  ~OwnContent() { std::filesystem::remove_all(folder); }
  OwnContent(const OwnContent&) = delete;
  OwnContent& operator=(const OwnContent&) = delete;

  /// One for all tests of a process, since a folder is read once there.
  static const std::string& OfProcess() {
    static const OwnContent content("content");
    return content.folder;
  }

  const std::string folder;
};

/// A game in one of the developers' scenes, worked through its controls. Some scenes save into the content, so it never
/// runs on the project's own.
class ToolScene : public TestGame {
 public:
  explicit ToolScene(const std::string& content = OwnContent::OfProcess())
      : TestGame({.contentFolder = content, .randomSeed = 1}) {
    Application::Current().isDebugBuild = true;
  }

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
