#pragma once
#include "game/data/definitions/SceneTransitionModel.h"
#include "game/data/definitions/TutorialSection.h"

namespace gearlock {

class TutorialController;

/// One tutorial, known by its asset's name. The kinds that start by themselves are in TutorialKinds.cpp.
class TutorialData : public DataAsset {
  ENGINE_CLASS(TutorialData, DataAsset)

 public:
  const std::string& GetName() const { return Name(); }
  bool AutoPlay() const { return _autoPlay; }
  const std::string& NextTutorial() const { return _nextTutorial; }
  bool IsHasNextScene() const { return !_nextScene.empty(); }
  const List<TutorialSection>& Data() const { return _datas; }
  Ref<SceneObject> HelperPrefab() const;

  /// Whether what it explains is in the scene now.
  virtual bool CheckTutorial([[maybe_unused]] Ref<TutorialController> controller) const { return false; }

  // Before it begins.
  void ApplyStage() const;
  void ApplyEnemy() const;
  void ApplyMOD() const;
  // When it has ended.
  void ApplyNextTutorial() const;
  void ApplyNextScene() const;

 private:
  void CheckContent(ContentFaults& faults) const override;

  bool _autoPlay = false;
  std::string _forcedStageId;
  bool _setEnemy = false;
  std::string _forcedEnemyId;
  List<std::string> _forcedMOD;
  std::string _nextTutorial;
  std::string _nextScene;
  GearlockTransitionType _transitionType = GearlockTransitionType::NormalFade;
  std::string _helperPrefab;  // in the folder "Tutorial"
  List<TutorialSection> _datas;
};

}  // namespace gearlock
