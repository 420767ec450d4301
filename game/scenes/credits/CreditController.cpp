// The credits' scene and the way to it. Only content names these classes, so they have no header.
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/FactionData.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TransitionExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/scenes/credits/CreditView.h"
#include "game/session/Role.h"
#include "game/session/analytics/AnalyticsTracker.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"

namespace gearlock {

/// The flag that a finale sets, after which its last cutscene is named. Empty for other missions.
static std::string EndingOf(const MissionData& mission) {
  for (const StringBoolPair& flag : mission.UpdatedFlagsOnCompleted())
    if (flag.y && flag.x.starts_with("Ending_")) return flag.x;
  return {};
}

/// Decides what follows a won run: the credits after a mission that ends the story, else the menu. From a finale's last
/// boss until its credits the save notes the ending as unseen, and a game that finds that note begins with the ending.
class CreditGate : public Component {
  ENGINE_CLASS(CreditGate, Component)

  /// The story is the host's.
  static bool IsFinale() { return !EndingOf(MissionData::Current()).empty() && !Role::IsGuestOnRun(); }
  static std::string UnseenFlag(const MissionData& finale) { return "Unseen_" + EndingOf(finale); }

  void Decide() {
    if (IsFinale())
      _onFinale();
    else
      _onOther();
  }

  void OnRunWon() {
    if (IsFinale()) SaveGameExtension::GetGameFlags()->SetFlag(UnseenFlag(MissionData::Current()), true);
  }

  void OnCreditsBegun() {
    if (IsFinale()) SaveGameExtension::GetGameFlags()->SetFlag(UnseenFlag(MissionData::Current()), false);
  }

  /// Before the loading screen leads on.
  void HeadForUnseenEnding() {
    for (const Ref<MissionSingle>& finale : _finales) {
      if (!SaveGameExtension::GetGameFlags()->GetFlag(UnseenFlag(*finale->Mission))) continue;
      VariableGetter::GetCurrentMission()->SetMissionData(finale->Mission);
      TankData::GetAllyTank()->SetTank(TankData::GetCurrentlySelectedTankNameVariable()->Value());
      return TransitionExtension::GetSceneLoadTargetVariable()->SetValue(_endingScene);
    }
  }

  List<Ref<MissionSingle>> _finales;
  std::string _endingScene = "EndingScene";
  WiredEvent<> _onFinale, _onOther;
};
DESCRIBE(CreditGate) {
  FIELDS(_finales, _endingScene, _onFinale, _onOther);
  OPERATIONS(Decide, OnRunWon, OnCreditsBegun, HeadForUnseenEnding);
}

/// Plays the current mission's ending away from its map.
class EndingTeller : public Component {
  ENGINE_CLASS(EndingTeller, Component)

  void OnStart() override {
    CutscenePlayer::Play(CutscenePlayer::GetCutsceneData(EndingOf(MissionData::Current())),
                         {this, [this] { RaiseIfSet(_toldEvent); }});
  }

  Ref<GameEvent> _toldEvent;
};
DESCRIBE(EndingTeller) { FIELDS(_toldEvent); }

struct CreditObjectFactionMap {
  std::string factionID;
  std::string objectPath;  // below "CreditObject"
  ENGINE_STRUCT(CreditObjectFactionMap, factionID, objectPath)
};

/// Places a decoration of the faction whose mission has ended the story.
class CreditObjectInstatiator : public Component {
  ENGINE_CLASS(CreditObjectInstatiator, Component)

 public:
  void TryInitialized() {
    if (std::exchange(isInitialized, true)) return;
    const Ref<FactionData> faction = MissionData::Current().FactionAffiliation();
    const std::string id = faction ? faction->GetID() : "Faction_Red";
    const int index = objectFactionMap.FindIndex([&](const auto& entry) { return entry.factionID == id; });
    if (index < 0) return;
    if (const auto decoration = AssetStore::Load<SceneObject>("CreditObject/" + objectFactionMap[index].objectPath))
      Copy(decoration, {.parent = &GetObject()});
  }

 private:
  void OnEnabled() override { TryInitialized(); }

  List<CreditObjectFactionMap> objectFactionMap;

  bool isInitialized = false;
};
DESCRIBE(CreditObjectInstatiator) { FIELDS(objectFactionMap); }

class CreditController : public Component {
  ENGINE_CLASS(CreditController, Component)

  void OnStart() override {
    if (_preload) {
      FindAllInstantiator();
      for (const auto& placer : _objectInstantiators) placer->TryInitialized();
    }
    _view->Show({this, &Self::TriggerFinished});
    if (AnalyticsTracker::Instance) AnalyticsTracker::Instance->Track(AnalyticsTracker::Actions::GameCompleted);
  }

  void FindAllInstantiator() {
    if (!_findContainer) return;
    for (const auto& placer : _findContainer->FindAllBelow<CreditObjectInstatiator>(true))
      if (!_objectInstantiators.Contains(placer)) _objectInstantiators.Add(placer);
  }

  void TriggerFinished() {
    if (!std::exchange(_onTransition, true)) _transitionEvent->Raise();
  }

  Ref<CreditView> _view;
  Ref<GameEvent> _transitionEvent;
  List<Ref<CreditObjectInstatiator>> _objectInstantiators;
  Ref<SceneObject> _findContainer;  // more of them are below it
  bool _preload = false;            // places all decorations at the start

  bool _onTransition = false;
};
DESCRIBE(CreditController) {
  FIELDS(_view, _transitionEvent, _objectInstantiators, _findContainer, _preload);
  REQUIRED(_view, _transitionEvent);
  OPERATIONS(FindAllInstantiator, TriggerFinished);
}

}  // namespace gearlock
