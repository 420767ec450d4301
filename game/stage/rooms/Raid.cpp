#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/battle/camera/CameraManager.h"
#include "game/character/CharacterMovement.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/core/observable/Variables.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/enemy/spawn/EnemyFlyIn.h"
#include "game/gameplay/GameplayManager.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/session/Role.h"
#include "game/stage/GameChapter.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageData.h"
#include "game/stage/choice/ProceduralStageGenerator.h"
#include "game/stage/rooms/GameStagePortal.h"

namespace gearlock {

/// A battle fought on foot. It begins when its gate becomes the stage; from then on it links each room to its
/// neighbours, restores what the chapter remembers of it, and keeps the camera on the crew.
class Raid : public Component {
  ENGINE_CLASS(Raid, Component)

 public:
  void OnStageActivated(Ref<GameStage> stage) {
    if (!_hasBegun && stage->Name() != _gate) return;
    if (!std::exchange(_hasBegun, true)) Begin();
    _stage = stage;
    ClearAwayItems();
    ClearAwayBoarders();
    LinkPortals();
    GameplayManager::Instance()->cameraManager->SetFollowCamOrthoSize(stage->data->cameraOrthographicSize);
    if (const Ref<GameChapter> chapter = GameplayManager::Instance()->currentChapter)
      chapter->InitializeStatedStageObjects(stage->GetObject().FindAllBelow<IMultiStateObject>(true));
  }

 private:
  void Begin() {
    constexpr float kForGood = 1e9f;
    EnemyBehaviourManager::ReduceBuffer(kForGood);  // the rooms bring their own enemies
    _rooms->Generate();
    _score->SetValue(0);
    _screen->SetActive(true);
    _onBegin();
  }

  /// In a session, an item that has been picked up no longer hangs below its room, and would outlast it.
  void ClearAwayItems() {
    for (const Ref<GrabableComponent>& item :
         std::exchange(_items, _stage->GetObject().FindAllBelow<GrabableComponent>()))
      if (item && !_items.Contains(item)) Destroy(&item->GetObject());
  }

  /// Only those whom a room has brought stand below it and have gone with it.
  void ClearAwayBoarders() {
    for (const Ref<EnemyFlyIn>& boarding : SceneManager::FindAll<EnemyFlyIn>()) DestroyNow(&boarding->GetObject());
    for (const Ref<EnemyBehaviour>& boarder : EnemyBehaviourManager::ManagedEnemies())
      if (boarder->isAlive && !boarder->GetObject().IsBelow(_stage->GetObject())) Destroy(&boarder->GetObject());
  }

  /// A client's rooms are not the host's, and its portals lead nobody anywhere.
  void LinkPortals() {
    if (Role::IsClient()) return;
    if (_stage->Name() == _gate) {
      for (const Ref<GameStagePortal>& portal : _stage->Portals())
        portal->targetStageName = _rooms->GetCurrentStageName();
      return;
    }
    constexpr int kToTheFirst = -1000;
    _rooms->ModifyStageIndex(kToTheFirst);
    while (!_rooms->GetCurrentStageName().empty() && _rooms->GetCurrentStageName() != _stage->Name())
      _rooms->ModifyStageIndex(1);
    _rooms->ModifyCurrentStagePortals();
  }

  void OnUpdate() override {
    if (!_stage) return;
    _scoreLabel->SetText(std::to_string(RoundToInt(_score->Value())));
    FollowCrew();
  }

  /// A guest may claim to be anywhere, but draws nobody's camera out of the room.
  void FollowCrew() {
    const Vector3 low = _stage->data->bottomLeftCameraBoundary, high = _stage->data->topRightCameraBoundary;
    // Between the outermost: three who wait would leave whoever goes ahead outside the picture.
    Vector3 least = high, most = low;
    const List<Ref<CharacterView>> crew = Crew();
    for (const Ref<CharacterView>& hero : crew) {
      const Vector3 place = Min(Max(hero->Position(), low), high);
      least = Min(least, place);
      most = Max(most, place);
    }
    // Heroes come in at the entrance, and nobody shall see the picture glide there.
    Vector3 middle = crew.IsEmpty() ? Vector3() : (least + most) / 2;
    // Friends with a wider screen get further away than this one shows.
    for (const Ref<CharacterView>& hero : crew) {
      const float reach = hero->Movement().characterMaxDistance.x / 2, x = hero->Position().x;
      if (hero->IsOwnedHere()) middle.x = Clamp(middle.x, x - reach, x + reach);
    }
    const Vector3 camera = Vector3(middle.x, 0, middle.z) + _cameraOffset;
    _focus->SetPosition(
        _stage->GetStageCameraPositionCorrection(camera, camera.y, _stage->data->cameraOrthographicSize) -
        _cameraOffset);
  }

  std::string _gate;  // a stage's name
  Ref<ProceduralStageGenerator> _rooms;
  Ref<FloatVariable> _score;
  Ref<SceneObject> _screen;
  Ref<Label> _scoreLabel;
  Ref<SceneObject> _focus;            // what the camera follows
  Vector3 _cameraOffset{0, 30, -30};  // from there
  WiredEvent<> _onBegin;

  bool _hasBegun = false;
  Ref<GameStage> _stage;
  List<Ref<GrabableComponent>> _items;  // that came with it
};

DESCRIBE(Raid) {
  FIELDS(_gate, _rooms, _score, _screen, _scoreLabel, _focus, _cameraOffset, _onBegin);
  REQUIRED(_rooms, _score, _screen, _scoreLabel);
  OPERATIONS(OnStageActivated);
}

}  // namespace gearlock
