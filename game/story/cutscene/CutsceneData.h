#pragma once
#include "game/story/cutscene/CutsceneScript.h"

namespace gearlock {

/// A cutscene in the folder "Cutscenes", known by its asset's name.
class CutsceneData : public DataAsset {
  ENGINE_CLASS(CutsceneData, DataAsset)

 public:
  /// Without a name, so that a host can't send it by name.
  static Ref<CutsceneData> Create() { return AssetStore::Create<CutsceneData>(); }
  static Ref<CutsceneData> Create(const Ref<CutsceneData>& source);

  /// Takes copies of the source's commands in place of its own.
  void UpdateData(const Ref<CutsceneData>& source);
  /// Appends the other's commands themselves. None appends nothing.
  void Concatenate(const Ref<CutsceneData>& nextCutscene);
  void Add(Shared<CutsceneCommand> command) { _commands.Add(std::move(command)); }

  const CutsceneCommands& Commands() const { return _commands; }
  /// The names of the stages that it changes to, each once.
  List<std::string> Stages() const;
  bool IsUsingCustomCameraDepth() const { return _isUsingCustomCameraDepth; }
  float CustomCameraDepth() const { return _customCameraDepth; }

  void CheckContent(ContentFaults& faults) const override;
  /// For authors: logs speakers' names that are no text ids, and fills in missing speakers where only one can be meant.
  void CheckManualCharName();

 private:
  CutsceneScript _commands;
  bool _isUsingCustomCameraDepth = false;
  float _customCameraDepth = 100;
};

/// Makes one cutscene of several, with a reset between them. Missing pieces are left out.
class CutsceneLinker : public Component {
  ENGINE_CLASS(CutsceneLinker, Component)

 public:
  Ref<CutsceneData> JoinPieces() const { return JoinPieces(cutscenePieces); }
  static Ref<CutsceneData> JoinPieces(const List<Ref<CutsceneData>>& pieces);
  static Ref<CutsceneData> JoinPieces(const List<std::string>& names);

  List<Ref<CutsceneData>> cutscenePieces;
};

}  // namespace gearlock
