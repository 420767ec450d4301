/*
 * Declares a panel that knows nothing about missions itself: it takes finished pairs of strings
 * and reports tab presses through callbacks.
 */
#pragma once
#include "game/core/Core.h"

namespace engine {
class Button;
class Rectangle;
}  // namespace engine

namespace gearlock {

/// Lists things and the missions that unlock them.
class MissionBranchingInfoWindowView : public Component {
  ENGINE_CLASS(MissionBranchingInfoWindowView, Component)

 public:
  using Action = Callback<void()>;
  using Rows = List<std::pair<std::string, std::string>>;

  void Init(Action onProjectilePress, Action onTankPress, Action onNPCPress, Action onRelicPress,
            Action onFactionPowerPress);
  void DisplayInfo(const Rows& rows);
  void HideInfo() { contentParent->SetActive(false); }

 private:
  // The panel begins closed, so rows displayed before this runs would be hidden again.
  void OnStart() override { HideInfo(); }

  Ref<Button> tabButtonProjectile, tabButtonTank, tabButtonNPC, tabButtonRelic, tabButtonFactionPower, tabCloseButton;
  Ref<Rectangle> contentElementTemplate;  // with two labels below it
  Ref<SceneObject> contentParent;

  // Copies made by the last DisplayInfo, kept so that the next one can destroy them.
  List<Ref<Rectangle>> activeContentElements;
};

}  // namespace gearlock
