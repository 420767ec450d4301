/*
 * Shows a character by the road, with a portrait or as unknown, and clears the icons when the tank
 * arrives. Invalidate fills everything from the model and creates the quest giver that the
 * controller later talks to. Execute announces the visit, then SetExecute informs the clients and
 * sends the icons away. A view without a model skips the filling, and gets its portrait through
 * ShowPortrait.
 */
#include "game/worldmap/events/WorldMapNPCEventView.h"

#include "engine/object/Describe.h"
#include "engine/quest/QuestIndicator.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/registry/QuestJournalVariable.h"
#include "game/data/registry/WorldMapEventExtension.h"
#include "game/mainmenu/missions/GameQuestGiver.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/worldmap/info/WorldMapInfoListener.h"
#include "game/worldmap/model/WorldMapEventModel.h"

namespace gearlock {

DESCRIBE(WorldMapNPCEventView) {
  FIELDS(_iconsParent, _unknownPotrait, _npcPotrait, _npcInfoListener, _indicatorManager, _upAndDownDuration,
         _upAndDownDistance);
  REQUIRED(_iconsParent, _unknownPotrait, _npcPotrait, _npcInfoListener, _indicatorManager);
}

// The random delay keeps several characters from floating in step. The tween has no end of its
// own; FlyAway stops it.
void WorldMapNPCEventView::OnStart() {
  // Only the icons float: peers know the event by its position.
  Tween::LocalPositionY(_iconsParent, _iconsParent->LocalPosition().y + _upAndDownDistance, _upAndDownDuration)
      .SetDelay(Random::Current().Unit())
      .SetEase(Ease::OutExpo)
      .SetLoops(Tween::Endless, Loop::BackAndForth);
}

void WorldMapNPCEventView::Invalidate() {
  WorldMapEventView::Invalidate();
  const Shared<WorldMapNPCEventModel> visit = Model().As<WorldMapNPCEventModel>();
  if (!visit || !visit->GetNPC()) return;
  ShowPortrait(visit->GetNPC()->WorldImageID(), !visit->IsDiscovered());
  _npcInfoListener->SetData(visit->NPCId());
  // The info needs a character who has been met, while the indicator and the icons only need an
  // event that is still to come.
  _npcInfoListener->SetActive(visit->IsDiscovered() && !HasExecuted());
  _indicatorManager->SetUp(visit->NPCId(), QuestJournalVariable::Get()->Value());
  _indicatorManager->SetActive(!HasExecuted());
  _iconsParent->SetActive(!HasExecuted());
  // Invalidate may run again and again, and without this return each run would add another quest
  // giver below the view.
  if (_questGiver) return;
  _questGiver = NewObject("World/NPC/Prefab_World_" + visit->NPCId(), &GetObject())->Add<GameQuestGiver>();
  _questGiver->SetUp(visit->NPCId());
}

void WorldMapNPCEventView::ShowPortrait(const std::string& name, bool isUnknown) {
  _npcPotrait->ChangeSprite(name);
  _npcPotrait->SetActive(!isUnknown);
  _unknownPotrait->SetActive(isUnknown);
}

const std::string& WorldMapNPCEventView::PortraitName() const { return _npcPotrait->AssetName(); }

void WorldMapNPCEventView::Execute(Callback<void()> onComplete) {
  // Both are switched off at once, without waiting for the icons, which take a second to leave.
  _indicatorManager->SetActive(false);
  _npcInfoListener->SetActive(false);
  if (const auto visit = Model().As<WorldMapNPCEventModel>())
    WorldMapEventExtension::GetNPCStartEvent()->Raise(visit->NPCId());
  SetExecute(true, onComplete);
}

// Without the animation onComplete runs at once, and the icons stay as they are until the next
// Invalidate.
void WorldMapNPCEventView::SetExecute(bool showsAnimation, Callback<void()> onComplete) {
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost())
    relay->RPC_WorldMapNpcFalse({Position().x, 0, Position().z});
  if (showsAnimation)
    FlyAway(_iconsParent, 0, onComplete);
  else
    onComplete();
}

}  // namespace gearlock
