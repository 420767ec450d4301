// The credits' scene and the way to it. Only content names these classes, so they have no header.
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/FactionData.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/credits/CreditView.h"
#include "game/session/Role.h"
#include "game/session/analytics/AnalyticsTracker.h"

namespace gearlock {

static const MissionData& CurrentMission() { return *VariableGetter::GetCurrentMission()->Mission; }

/// Decides what follows a won run: the credits after a mission that ends the story, else the menu.
class CreditGate : public Component {
  ENGINE_CLASS(CreditGate, Component)

  void Decide() {
    const bool isFinale = CurrentMission().UpdatedFlagsOnCompleted().Any(
        [&](const StringBoolPair& flag) { return flag.y && flag.x.starts_with(_endingFlagPrefix); });
    if (isFinale && !Role::IsClient())  // the story is the host's
      _onFinale();
    else
      _onOther();
  }

  std::string _endingFlagPrefix = "Ending_";  // of a flag that the mission sets
  WiredEvent<> _onFinale, _onOther;
};
DESCRIBE(CreditGate) {
  FIELDS(_endingFlagPrefix, _onFinale, _onOther);
  OPERATIONS(Decide);
}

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
    const Ref<FactionData> faction = CurrentMission().FactionAffiliation();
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
