#include "game/worldmap/view/EnemyIntroController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/core/util/GlobalFunction.h"
#include "game/core/util/TransformExtension.h"
#include "game/data/definitions/MissionBiome.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/text/GameTextLektReplacer.h"
#include "game/presentation/widgets/TankPicture.h"
#include "game/worldmap/model/WorldMapExtension.h"

namespace gearlock {

DESCRIBE(EnemyIntroController) { OPERATIONS(AnimateFromPlaythroughData, PreloadData); }
DESCRIBE(EnemyIntroView) {
  FIELDS(_tankPicture, _text, _character1Parent, _character2Parent, _animationTime);
  REQUIRED(_tankPicture, _text, _character1Parent, _character2Parent);
}

static void CreateCharacter(const std::string& id, const Ref<SceneObject>& parent) {
  DestroyChildren(parent);
  if (const Ref<SceneObject> portrait = id.empty() ? nullptr : AssetStore::Load<SceneObject>("CharPortrait/" + id))
    Copy(portrait, {.parent = parent});
}

void EnemyIntroController::PreloadData() {
  ASSET(EnemyIntroView, Template, "/UI/Enemy Intro/Prefab_Enemy_Intro_View");
  if (!_view) _view = Copy(Template(), {.parent = &GetObject(), .active = false});
}

void EnemyIntroController::AnimateFromPlaythroughData() {
  const auto end = [] { WorldMapExtension::GetTankIntroEndTrigger()->Raise(); };
  const std::optional<MissionBossIntro> intro =
      MissionData::Current().GetIntroData(VariableGetter::GetCurrentSectionID()->Value() - 1);
  if (!intro) return end();
  Animate(TankData::GetEnemyTank()->GetTankID(), intro->Character1(), intro->Character2(), intro->RawText(), end);
}

void EnemyIntroController::Animate(std::string tankID, std::string char1ID, std::string char2ID, std::string textId,
                                   Callback<void()> afterAnimation) {
  PreloadData();
  _view->Show(tankID, char1ID, char2ID, textId, afterAnimation);
}

void EnemyIntroView::Show(const std::string& tankID, const std::string& char1ID, const std::string& char2ID,
                          const std::string& textId, Callback<void()> afterAnimation) {
  Activate();
  if (const Ref<TankVariable> tank = TankVariable::Get(tankID)) _tankPicture->Show(*tank);
  CreateCharacter(char1ID, _character1Parent);
  CreateCharacter(char2ID, _character2Parent);
  _text->SetText(textId);
  StartRoutine(GlobalFunction::WaitASecond(
      [this, afterAnimation] {
        afterAnimation();
        Deactivate();
      },
      _animationTime));
}

}  // namespace gearlock
