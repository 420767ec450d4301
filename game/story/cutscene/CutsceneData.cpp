/*
 * Reads, checks, copies and joins lists of cutscene commands. A script is read through its own
 * reader and written as a plain list of commands. Making a cutscene from another clones its
 * commands, while joining cutscenes shares them, which matters because each command carries its
 * own completion flag. The content check reports faults and changes nothing, but the check of
 * character names can also fill in speakers.
 */
#include "game/story/cutscene/CutsceneData.h"

#include "engine/object/ContentFaults.h"
#include "engine/object/Describe.h"
#include "game/data/definitions/GameAssetSetting.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/story/cutscene/vn/VNCharacter.h"

// Has to stand before the description of CutsceneData, which uses this type for _commands.
template <>
class engine::TypeImpl<gearlock::CutsceneScript> : public TypeWithValue<gearlock::CutsceneScript> {
 public:
  static constexpr bool kInContent = true;
  TypeImpl() : TypeWithValue("CutsceneScript") {}
  void Read(void* value, const Json& node, ContentContext& context) const override {
    *static_cast<gearlock::CutsceneScript*>(value) = gearlock::ReadCutsceneScript(node, context);
  }
  Json Write(const void* value, ContentContext& context) const override {
    // The untyped pointer is read as CutsceneCommands, so a CutsceneScript has to begin with that
    // list.
    return TypeOf<gearlock::CutsceneCommands>().Write(value, context);
  }
};

namespace gearlock {

using Kind = CutsceneCommandType;

DESCRIBE(CutsceneData) {
  FIELDS(_commands, _isUsingCustomCameraDepth, _customCameraDepth);
  OPERATIONS(CheckManualCharName);
}

Ref<CutsceneData> CutsceneData::Create(const Ref<CutsceneData>& source) {
  const Ref<CutsceneData> cutscene = Create();
  cutscene->UpdateData(source);
  return cutscene;
}

// The clones are gathered in a separate list first, so a cutscene can even be its own source. The
// source must not be null.
void CutsceneData::UpdateData(const Ref<CutsceneData>& source) {
  CutsceneScript copies;
  for (const Shared<CutsceneCommand>& command : source->_commands) copies.Add(command->Clone());
  _commands = std::move(copies);
}

void CutsceneData::Concatenate(const Ref<CutsceneData>& nextCutscene) {
  // Adds the same command objects and not clones: completing one here completes it in nextCutscene
  // too. A null cutscene adds nothing.
  if (nextCutscene) _commands.AddRange(nextCutscene->_commands);
}

// Lists each stage once, in the order of first use.
List<std::string> CutsceneData::Stages() const {
  List<std::string> names;
  for (const Shared<CutsceneCommand>& command : _commands)
    if (command->_commandType == Kind::changeScene && !names.Contains(command->targetStageName()))
      names.Add(command->targetStageName());
  return names;
}

void CutsceneData::CheckContent(ContentFaults& faults) const {
  for (const std::string& stage : Stages())
    if (!AssetStore::Load<SceneObject>(GameAssetSetting::GameStageResourcePath() + "/" + stage))
      faults.Add("there is no stage \"" + stage + "\"");
  for (const Shared<CutsceneCommand>& command : _commands) {
    const Kind kind = command->_commandType;
    if (kind == Kind::playSFX || kind == Kind::playBGM) faults.ExpectSound(command->audioClip());
    if (kind != Kind::vnDialogue && kind != Kind::charTalk) continue;
    if (command->textID().empty()) faults.Add("a line of dialogue has no text");
    faults.ExpectText(command->textID());
    faults.ExpectText(command->vnDialogueSpeakerName());
  }
}

// Gathers the dialogue lines and the different characters that are placed in the scene. If a line
// lacks its speaker and there is exactly one character, all the lines get that character. With
// none or several the choice is unclear, so it only logs the cutscene's name.
void CutsceneData::CheckManualCharName() {
  List<Ref<Object>> characters;
  CutsceneCommands lines;
  for (const Shared<CutsceneCommand>& command : _commands) {
    if (command->_commandType == Kind::vnDialogue) lines.Add(command);
    const Ref<SceneObject> figure = command->characterObj();
    if (command->_commandType == Kind::vnCharPosition && figure && figure->Find<VNCharacterInfo>() &&
        !characters.Contains(figure))
      characters.Add(figure);
  }
  const auto isNamedByHand = [](const Shared<CutsceneCommand>& line) {
    // A name that is not a known text ID was typed in directly.
    return !line->vnDialogueSpeakerName().empty() && !GameTextManager::HasText(line->vnDialogueSpeakerName());
  };
  if (lines.Any(isNamedByHand)) LogInfo("Manual dialogue name at [" + Name() + "]");
  if (!lines.Any([](const Shared<CutsceneCommand>& line) { return !line->_object1; })) return;
  if (characters.Count() != 1) return LogInfo("Name empty at [" + Name() + "]");
  for (const Shared<CutsceneCommand>& line : lines) line->_object1 = characters.First();
}

DESCRIBE(CutsceneLinker) { FIELDS(cutscenePieces); }

// Puts a reset between pieces, so that each starts afresh. Pieces A, null and B give A, reset, B.
Ref<CutsceneData> CutsceneLinker::JoinPieces(const List<Ref<CutsceneData>>& pieces) {
  const Ref<CutsceneData> joined = CutsceneData::Create();
  for (const Ref<CutsceneData>& piece : pieces) {
    // Tested before the piece is added, so the first piece gets no reset in front of it.
    if (piece && !joined->Commands().IsEmpty()) joined->Add(Make<CutsceneCommand>(Kind::resetCutscene));
    joined->Concatenate(piece);
  }
  return joined;
}

Ref<CutsceneData> CutsceneLinker::JoinPieces(const List<std::string>& names) {
  List<Ref<CutsceneData>> pieces;
  // Pieces keep the order of the names, and a name given twice is added twice.
  for (const std::string& name : names) pieces.Add(CutscenePlayer::GetCutsceneData(name));
  return JoinPieces(pieces);
}

}  // namespace gearlock
