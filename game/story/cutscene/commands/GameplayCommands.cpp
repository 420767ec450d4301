/*
 * Runs the commands that give a modifier or projectile, or that open a card, a draft, a mechanic
 * or a merchant. Execute completes a command on the spot or holds it through HoldCommand, whose
 * callback the screen gets to call when it is done; releasing the command destroys its screen and
 * completes it. What was found lies in _currentModifier and _currentProjectile, where the cards
 * read it. The host chooses the projectile and sends it, and a client takes it in through
 * SetFoundProjectile.
 */
#include "game/story/cutscene/commands/GameplayCommands.h"

#include "engine/object/Describe.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/util/RandomItem.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/registry/DraftingExtension.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/ItemResDataVar.h"
#include "game/data/registry/ProjectileExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/merchant/UIMerchantMainController.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/ModifierRelay.h"
#include "game/modifier/VariableModifier.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/rewards/drafting/DraftingController.h"
#include "game/rewards/gains/GainInfoView.h"
#include "game/session/Role.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/story/cutscene/CutsceneRelay.h"
#include "game/worldmap/options/WorldMapMechanicOptionController.h"

namespace gearlock {

DESCRIBE(GameplayCommands) {
  FIELDS(projectilePickerPrefab, modifierDraftPrefab, projectileGainInfoPrefab, modifierGainInfoPrefab,
         mechanicEventPrefab, _currentModifier, _currentProjectile);
  REQUIRED(_currentModifier, _currentProjectile);
}

bool GameplayCommands::Execute(const Shared<CutsceneCommand>& command) {
  using enum CutsceneCommandType;
  const CutsceneCommandType kind = command->_commandType;
  const bool isDraft = kind == modifierDraft || kind == projectilePicker;
  if (!command->HasLastingEffect() || (isDraft && Role::IsClient())) return false;
  // The host's find can reach a client before or after this command. If it is already there the
  // upgrade completes at once, otherwise the command is held until SetFoundProjectile releases it.
  const bool awaitsFind = kind == projectileUpgrade && Role::IsClient() && !_currentProjectile->Value;
  if (kind == setModifier || (kind == projectileUpgrade && !awaitsFind)) {
    if (kind == setModifier) SetModifier(*command);
    if (kind == projectileUpgrade) UpgradeProjectile();
    Find<CutscenePlayer>()->CompleteCommand(command);
    return true;
  }
  // Has to come before a screen is opened: holding a command releases the one before it and
  // destroys _screen, which would otherwise be the new one.
  const Callback<void()> release = HoldCommand(command);
  if (kind == projectileGainInfo) ShowProjectile(release);
  if (kind == modifierInfo) ShowModifier(release);
  // The two cards above open on a client too. For the other kinds it only keeps the command held.
  if (Role::IsClient()) return true;
  if (kind == mechanicEvent) OpenMechanic(release);
  if (kind == merchantInteraction) OpenMerchant(release);
  if (isDraft) OpenDraft(kind == modifierDraft, release);
  return true;
}

/// The host's word counts, since a client may never get as far as this command.
void GameplayCommands::SetModifier(const CutsceneCommand& command) {
  // Set on a client as well, so that a modifierInfo command can show it there. Only the host goes
  // on to the relay.
  const Ref<ModifierData> modifier = _currentModifier->value = command.gameModifier();
  if (!modifier || Role::IsClient()) return;
  if (command.isActive())
    ModifierRelay::Add(modifier->ID());
  else
    ModifierRelay::Remove(modifier->ID());
}

void GameplayCommands::UpgradeProjectile() {
  if (Role::IsClient()) return;
  ItemResDataBankVar& bank = *VariableGetter::GetCurrentCurrentProjectileBank();
  // A reference, so the choice and the upgrade below are written straight into the shared
  // variable.
  Ref<ItemResourceData>& projectile = _currentProjectile->Value;
  if (!projectile) {
    // Filtered as a list of its own, which leaves the bank as it is.
    List<Ref<ItemResourceData>> upgradable = bank.Value();
    upgradable.RemoveWhere([](const Ref<ItemResourceData>& owned) { return !owned->upgradableInto; });
    if (bank.Value().IsEmpty()) return;
    // One that can be upgraded is preferred. If the crew has none, any of theirs is taken and
    // added once more as it is.
    projectile = RandomItem(upgradable.IsEmpty() ? bank.Value() : upgradable);
    _hasChosenProjectile = true;
  }
  if (projectile->upgradableInto) projectile = projectile->upgradableInto;
  bank.AddNewProjectile(projectile);
  // Sent after the upgrade, so clients get the projectile that was added and not the one it came
  // from.
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<CutsceneRelay>())
    relay->RPC_SendFoundProjectile(projectile->GetID());
}

void GameplayCommands::SetFoundProjectile(const std::string& id) {
  _currentProjectile->Value = ProjectileExtension::GetProjectile(id);
  _hasChosenProjectile = true;
  // Another kind of command may be held when the find arrives, and that one has to stay.
  if (_heldCommand && _heldCommand->_commandType == CutsceneCommandType::projectileUpgrade) RemoveHoldedCommand();
}

template <class Screen>
Ref<Screen> GameplayCommands::Open(const Ref<Screen>& screenTemplate) {
  if (!screenTemplate) return {};
  const Ref<Screen> screen = Copy(screenTemplate);
  // Remembered so that RemoveHoldedCommand can destroy the copy along with the command.
  _screen = &screen->GetObject();
  return screen;
}

void GameplayCommands::ShowProjectile(Callback<void()> release) {
  const auto card = _currentProjectile->Value ? Open(projectileGainInfoPrefab) : nullptr;
  if (!card) return release();
  card->DisplayItemGain(_currentProjectile->Value, release);
}

void GameplayCommands::ShowModifier(Callback<void()> release) {
  const auto card = _currentModifier->value ? Open(modifierGainInfoPrefab) : nullptr;
  if (!card) return release();
  card->DisplayItemGain(_currentModifier->value, release);
}

void GameplayCommands::OpenMechanic(Callback<void()> release) {
  const auto panel = Open(mechanicEventPrefab);
  if (!panel) return release();
  panel->SetOnCompleteInteraction(release);
  panel->Activate();
}

void GameplayCommands::OpenMerchant(Callback<void()> release) {
  const Ref<NPCData> visited = VariableGetter::GetCurrentNPCVariable()->value;
  // This screen is not opened through Open, so _screen stays empty and releasing the command
  // doesn't destroy it.
  if (!visited || !UIMerchantMainController::Instance) return release();
  UIMerchantMainController::Instance->Open(visited->ID(), release);
}

void GameplayCommands::OpenDraft(bool isForModifiers, Callback<void()> release) {
  const auto draft = Open(isForModifiers ? modifierDraftPrefab : projectilePickerPrefab);
  if (!draft) return release();
  const List<std::string> offers =
      isForModifiers ? DraftingExtension::GetNewModifiers(SaveGameExtension::GetUnlockedRelics()->PlaythroughData)
                     : SaveGameExtension::GetUnlockedProjectiles()->PlaythroughData;
  draft->Show(1, 0, release, offers);
}

// A held command without a screen of its own means waiting, except while the merchant is open,
// which _screen doesn't show.
bool GameplayCommands::IsWaitingForHost() const {
  const bool isShopping = UIMerchantMainController::Instance && UIMerchantMainController::Instance->IsOpen();
  return Role::IsClient() && _heldCommand && !_screen && !isShopping;
}

Callback<void()> GameplayCommands::HoldCommand(const Command& command) {
  RemoveHoldedCommand();
  _heldCommand = command;
  _completeHeld = Find<CutscenePlayer>()->CompletionOf(command);
  return {this, [this, command] {
            // A screen may call back late, when another command is already held. The comparison
            // keeps it from releasing that one.
            if (_heldCommand == command) RemoveHoldedCommand();
          }};
}

void GameplayCommands::RemoveHoldedCommand() {
  _heldCommand = nullptr;
  if (_screen) Destroy(_screen);
  // The callback is taken out of the member before it is called, and _heldCommand is cleared
  // above, so a command that starts during the completion can be held without being wiped
  // afterwards.
  std::exchange(_completeHeld, {})();
}

void GameplayCommands::End() {
  // Clears a projectile that was chosen by chance or sent by the host. One that was set from
  // elsewhere stays.
  if (std::exchange(_hasChosenProjectile, false)) _currentProjectile->Value = nullptr;
}

}  // namespace gearlock
