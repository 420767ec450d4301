/*
 * Answers questions about a character from its asset and picks the dialogues that may play now.
 * Dialogue requirements are tested afresh on every call, so results can change as the game goes
 * on. The path runs from PreloadAllValidDialogue, through drawing an id, to fetching the preloaded
 * cutscene by that id.
 */
#include "game/data/definitions/NPCData.h"

#include "engine/object/ContentFaults.h"
#include "game/core/rules/GameplayEvent.h"
#include "game/core/util/RandomItem.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/definitions/WorldMapSectionData.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/ModifierData.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/story/cutscene/CutscenePlayer.h"

namespace gearlock {

DESCRIBE(NPCData) {
  FIELDS(_name, Faction, _researchStationImageId, _worldImageId, _isEncounterableAsMechant, OpeningDialogues,
         ClosingDialogues, Biomes, _isOneTimeService, SellProjectiles, SellModifier, _hasHealService,
         _hasUpgradeProjectileService, _hasUpgradeRandomService, _hasCursePurifierService, _hasDiscardService, HeroTank,
         HeroColor, GridPatchData);
  TEXT_IDS(_name);
  description.Names("landscape", "Biomes", Biomes);
}

// Reports dialogues whose cutscene name is unknown, whether or not their requirements hold at the
// moment.
void NPCData::CheckContent(ContentFaults& faults) const {
  for (const auto& dialogues : {OpeningDialogues, ClosingDialogues})
    for (const NPCDialogueData& dialogue : dialogues) faults.ExpectName("cutscene", dialogue.cutsceneName);
}

DESCRIBE(NPCDataVariable) { FIELDS(value); }

DESCRIBE(ActiveHeroData) { FIELDS(ActiveHeroVariable); }

namespace {

// Keeps the listed order and any duplicates, so a cutscene listed twice among the valid dialogues
// appears twice in the draw.
List<std::string> ValidIds(const List<NPCDialogueData>& dialogues) {
  List<std::string> ids;
  for (const NPCDialogueData& dialogue : dialogues)
    if (dialogue.IsValid()) ids.Add(dialogue.cutsceneName);
  return ids;
}

std::string AnyOf(const List<std::string>& ids) { return ids.IsEmpty() ? "" : RandomItem(ids); }

// Gives none for an id that isn't in the list, and otherwise relies on the cutscene having been
// preloaded.
Ref<CutsceneData> CutsceneAmong(const List<std::string>& ids, const std::string& id) {
  return ids.Contains(id) ? CutscenePlayer::TryGetPreloadCutsceneData(id) : nullptr;
}

}  // namespace

bool NPCDialogueData::IsValid() const { return GameplayEvent::IsMatch(ListRequirements); }

Ref<NPCData> NPCData::Get(const std::string& merchantID) { return LoadData<NPCData>("Variable/NPC/" + merchantID); }

std::string NPCData::Name() const { return GameTextManager::GetTextOr(_name, GameTextManager::kMissingName); }

Ref<FactionData> NPCData::factionAllignment() const { return FactionExtension::GetFaction(Faction); }

// The modifiers come from the hero's tank; a character without one has an empty list.
List<std::string> NPCData::StartingModifiers() const { return HeroTank ? HeroTank->TankMODs() : List<std::string>(); }

// Discovery is looked up under the asset's name, so renaming the asset also changes which save
// entry is read.
bool NPCData::IsDiscovered() const { return SaveGameExtension::GetDiscoveredNPCSave()->IsUnlocked(ID()); }

List<std::string> NPCData::GetAllValidOpeningDialogueID() const { return ValidIds(OpeningDialogues); }
List<std::string> NPCData::GetAllValidClosingDialogueID() const { return ValidIds(ClosingDialogues); }

// Draws anew on each call. Keep the returned id where the same dialogue is needed again.
std::string NPCData::GetOpeningDialogueIndex() const { return AnyOf(ValidIds(OpeningDialogues)); }
std::string NPCData::GetClosingDialogueIndex() const { return AnyOf(ValidIds(ClosingDialogues)); }

// Draws nothing itself, despite the name. Validity is tested again here, so an id drawn earlier
// gives none once its requirements no longer hold.
Ref<CutsceneData> NPCData::SetRandomOpeningDialogue(const std::string& index) const {
  return CutsceneAmong(ValidIds(OpeningDialogues), index);
}
Ref<CutsceneData> NPCData::SetRandomClosingDialogue(const std::string& index) const {
  return CutsceneAmong(ValidIds(ClosingDialogues), index);
}

// Covers only what is valid at this moment; a dialogue that becomes valid later needs another
// call.
void NPCData::PreloadAllValidDialogue() const {
  for (const auto* dialogues : {&OpeningDialogues, &ClosingDialogues})
    for (const std::string& id : ValidIds(*dialogues)) CutscenePlayer::PreloadCutsceneData(id);
}

}  // namespace gearlock
