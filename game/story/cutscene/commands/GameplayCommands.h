#pragma once
#include "game/story/cutscene/CutsceneCommand.h"

namespace gearlock {

class DraftingController;
class ItemResDataVar;
class ModifierGainInfoView;
class ProjectileGainInfoView;
class VariableModifier;
class WorldMapMechanicOptionController;

/// Beside the cutscene player: the commands that give the crew something or open one of the game's screens. Decisions
/// are the host's. A client waits at a find until the host has made it, and at the mechanic or a merchant until the
/// host's cutscene ends. It passes by a draft, to read which curse comes with it.
class GameplayCommands : public Component {
  ENGINE_CLASS(GameplayCommands, Component)

 public:
  /// False for a kind of another family.
  bool Execute(const Shared<CutsceneCommand>& command);
  /// Forgets what was found. A skip closes the screens, but still has to show it.
  void End();
  bool IsScreenOpen() const { return static_cast<bool>(_heldCommand); }
  /// On a client: there is no screen yet, and the stage stays in sight.
  bool IsWaitingForHost() const;
  /// On a client: what the host's cutscene has given. This one forgets it when it ends.
  void SetFoundProjectile(const std::string& id);
  /// The merchant's screen belongs to the map, and is left alone.
  void CloseScreens() { RemoveHoldedCommand(); }

 private:
  using Command = Shared<CutsceneCommand>;

  void SetModifier(const CutsceneCommand& command);
  void UpgradeProjectile();
  void ShowProjectile(Callback<void()> release);
  void ShowModifier(Callback<void()> release);
  void OpenMechanic(Callback<void()> release);
  void OpenMerchant(Callback<void()> release);
  void OpenDraft(bool isForModifiers, Callback<void()> release);

  /// Keeps the command open until the returned callback is called, and releases the one held before it.
  Callback<void()> HoldCommand(const Command& command);
  void RemoveHoldedCommand();
  /// A copy that goes when the command is released; none without a template.
  template <class Screen>
  Ref<Screen> Open(const Ref<Screen>& screenTemplate);

  // Templates, all optional: without its screen a command completes at once.
  Ref<DraftingController> projectilePickerPrefab, modifierDraftPrefab;
  Ref<ProjectileGainInfoView> projectileGainInfoPrefab;
  Ref<ModifierGainInfoView> modifierGainInfoPrefab;
  Ref<WorldMapMechanicOptionController> mechanicEventPrefab;

  Ref<VariableModifier> _currentModifier;
  Ref<ItemResDataVar> _currentProjectile;  // while it is empty, an upgrade takes one of the crew's by chance

  Command _heldCommand;
  Callback<void()> _completeHeld;
  Ref<SceneObject> _screen;
  bool _hasChosenProjectile = false;
};

}  // namespace gearlock
