/*
 * Lets the players draft a gift, and mirrors that draft on clients. On the host the candidates are
 * drawn, a copy of the template is opened, and Finish follows once the draft reports back. Clients
 * run WatchDraft, which shows the host's options until the host's draft closes. Both sides keep
 * the open draft in _draft.
 */
#include "game/worldmap/events/WorldMapGiftController.h"

#include "engine/object/Describe.h"
#include "game/core/observable/Variables.h"
#include "game/core/util/RandomItem.h"
#include "game/data/registry/DraftingExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/rewards/drafting/ModifierDraftingController.h"
#include "game/rewards/result/GameResultControllerNetwork.h"

namespace gearlock {

DESCRIBE(WorldMapGiftController) { FIELDS(_draftTemplate, _possibleGiftsData); }

// Without lists of its own the gift falls back on the global one. The draw is random, so two calls
// may differ; OnFinishExecute calls once and keeps the result.
List<std::string> WorldMapGiftController::Candidates() const {
  const Ref<StringsVariable> gifts = _possibleGiftsData.IsEmpty() ? DraftingExtension::GetGlobalDraftedModifiers()
                                                                  : RandomItem(_possibleGiftsData).modList;
  return DraftingExtension::GetNewModifiers(gifts->Values);
}

void WorldMapGiftController::OnFinishExecute() {
  const List<std::string> ids = Candidates();
  // Having nothing to offer must still end in Finish, or the pause would stay blocked.
  if (ids.IsEmpty() || !_draftTemplate) return Finish();
  OpenDraft();
  _draft->Show(1, VariableGetter::GetCurrentSectionID()->Value() - 1,
               {this,
                [this] {
                  CloseDraft();
                  Finish();
                }},
               ids);
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost()) relay->RPC_SendGiftData(Position());
}

void WorldMapGiftController::OpenDraft() {
  _draft = Copy(_draftTemplate, {.active = true})->FindBelow<ModifierDraftingController>(true);
}

void WorldMapGiftController::CloseDraft() {
  // OnDisabled comes here too, whether or not a draft was opened.
  if (!_draft) return;
  _draft->Hide();
  // The controller was found somewhere below the copied template, so the whole copy goes, from its
  // root.
  Destroy(&_draft->GetObject().Root());
}

Routine WorldMapGiftController::WatchDraft() {
  // The cards travel apart from the call.
  const float deadline = Time::Now() + 2;
  co_await Until([=] { return GameResultControllerNetwork::IsDraftOpen() || Time::Now() > deadline; });
  // Gives up if the host's draft hasn't opened within 2 seconds, or if one is already showing
  // here.
  if (!GameResultControllerNetwork::IsDraftOpen() || !_draftTemplate || _draft) co_return;
  OpenDraft();
  _draft->ClientDisplayDraftingOptions(GameResultControllerNetwork::Instance->DraftingOptions());
  co_await While(&GameResultControllerNetwork::IsDraftOpen);
  CloseDraft();
}

}  // namespace gearlock
