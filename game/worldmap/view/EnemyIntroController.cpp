#include "game/worldmap/view/EnemyIntroController.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/core/util/TransformExtension.h"
#include "game/data/definitions/MissionBiome.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/presentation/text/GameTextLektReplacer.h"
#include "game/presentation/widgets/MenuInput.h"
#include "game/session/Role.h"
#include "game/session/SessionCrew.h"
#include "game/worldmap/model/WorldMapExtension.h"

namespace gearlock {

DESCRIBE(EnemyIntroController) { OPERATIONS(AnimateFromPlaythroughData, PreloadData); }
DESCRIBE(EnemyIntroView) {
  FIELDS(_tankPicture, _tankName, _text, _character1Parent, _character2Parent, _animationTime);
  REQUIRED(_tankPicture, _tankName, _text, _character1Parent, _character2Parent);
}

static void CreateCharacter(const std::string& id, const Ref<SceneObject>& parent) {
  DestroyChildren(parent);
  if (const Ref<SceneObject> portrait = id.empty() ? nullptr : AssetStore::Load<SceneObject>("CharPortrait/" + id))
    Copy(portrait, {.parent = parent});
}

void EnemyIntroController::PreloadData() {
  if (!_view)
    _view = Copy(AssetStore::Load<EnemyIntroView>("UI/Enemy Intro/Prefab_Enemy_Intro_View"),
                 {.parent = &GetObject(), .active = false});
}

/// Those who play come first, and the mission's own people keep the places that are left.
static List<std::string> WithTheCrew(const List<std::string>& ofMission) {
  List<std::string> all;
  for (const std::string& hero : SessionCrew::Heroes()) all.Add("_Player_" + hero);
  if (all.IsEmpty())
    for (const Ref<PlayerDataVariable>& player : VariableGetter::GetActivePlayerDataSet()->items)
      all.Add("_Player_" + player->usedCharacter());
  for (const std::string& id : ofMission)
    if (id.empty() || !all.Contains(id)) all.Add(id);
  return all;
}

void EnemyIntroController::AnimateFromPlaythroughData() {
  const auto end = [] { WorldMapExtension::GetTankIntroEndTrigger()->Raise(); };
  const std::optional<MissionBossIntro> intro =
      MissionData::Current().GetIntroData(VariableGetter::GetCurrentSectionID()->Value() - 1);
  if (!intro) return end();
  const List<std::string> cheering = WithTheCrew({intro->Character1(), intro->Character2()});
  const std::string tank = TankData::GetEnemyTank()->GetTankID();
  if (intro->_toldWeakness) SaveGameTankDiscoveryVariable::Get()->NoteTankHitWithWeakness(tank, intro->_toldWeakness);
  Animate(tank, cheering[0], cheering[1], intro->RawText(), end);
}

void EnemyIntroController::Animate(std::string tankID, std::string char1ID, std::string char2ID, std::string textId,
                                   Callback<void()> afterAnimation) {
  PreloadData();
  _view->Show(tankID, char1ID, char2ID, textId, afterAnimation);
}

void EnemyIntroView::Show(const std::string& tankID, const std::string& char1ID, const std::string& char2ID,
                          const std::string& textId, Callback<void()> afterAnimation) {
  Activate();
  if (const Ref<TankVariable> tank = TankVariable::Get(tankID)) {
    _tankPicture->ChangeSprite(tank->IconID());
    _tankName->SetText(tank->GetName());
  }
  CreateCharacter(char1ID, _character1Parent);
  CreateCharacter(char2ID, _character2Parent);
  _text->SetText(textId);
  StartRoutine(End(afterAnimation));
}

/// Guests read it as long as the host does.
Routine EnemyIntroView::End(Callback<void()> afterAnimation) {
  constexpr float kEntry = 1;
  co_await Seconds(kEntry);
  if (Role::IsConnected())
    co_await Seconds(_animationTime - kEntry);
  else
    co_await Until(MenuInput::SecondsOrPress(_animationTime - kEntry));
  afterAnimation();
  Deactivate();
}

}  // namespace gearlock
