#include "game/story/cutscene/CutsceneScript.h"

#include "engine/animation/AnimationClip.h"
#include "engine/object/Types.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Label.h"
#include "game/character/control/IActionController.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/GameAssetSetting.h"
#include "game/modifier/ModifierData.h"
#include "game/story/cutscene/vn/VNCharacter.h"

namespace gearlock {

namespace {

using Command = CutsceneCommand;
using Kind = CutsceneCommandType;

/// Puts one value of a line into its slot.
using Slot = void (*)(Command&, const Json&, ContentContext&);

template <class T>
T Read(const Json& node, ContentContext& context) {
  T value{};
  TypeOf<T>().Read(&value, node, context);
  return value;
}

template <auto member>
void Plain(Command& command, const Json& node, ContentContext&) {
  ReadValue(command.*member, node);
}

template <class Enumeration, int Command::*member>
void Named(Command& command, const Json& node, ContentContext& context) {
  command.*member = static_cast<int>(Read<Enumeration>(node, context));
}

template <class T, Ref<Object> Command::*member>
void Reference(Command& command, const Json& node, ContentContext& context) {
  command.*member = Read<Ref<T>>(node, context);
}

/// A template of the folder by its name, or any template or sprite by its path; nobody for an empty name.
Ref<Object> FindFigure(const Json& node, const std::string& folder) {
  const std::string& name = node.AsText();
  if (name.empty()) return {};
  if (const auto figure = AssetStore::Load<SceneObject>(folder + "/" + name)) return figure;
  if (const auto figure = AssetStore::Load<SceneObject>(name)) return figure;
  if (const auto picture = AssetStore::Load<Sprite>(name)) return picture;
  ThrowContentError(node, "there is no actor or picture \"" + name + "\"");
}

void Actor(Command& command, const Json& node, ContentContext&) {
  command._object1 = FindFigure(node, GameAssetSetting::CharacterPrefabPath());
}

void Portrait(Command& command, const Json& node, ContentContext&) {
  command._object1 = FindFigure(node, GameAssetSetting::VNCharacterResourcePath());
}

void Mood(Command& command, const Json& node, ContentContext&) {
  const Ref<VNCharacter> character = VNCharacter::Of(command.characterObj());
  command._int1 = character ? character->FindExpression(node.AsText()) : -1;
  if (command._int1 < 0) ThrowContentError(node, "this portrait has no expression \"" + node.AsText() + "\"");
}

void Parts(Command& command, const Json& node, ContentContext& context) {
  command._intArray1 = Read<List<int>>(node, context);
}

void Action(Command& command, const Json& node, ContentContext& context) {
  command._int1 = static_cast<int>(Read<CharacterExternalAction>(node, context)) + 1;
}

void Parameter(Command& command, const Json& node, ContentContext&) {
  using enum CutsceneAnimationParamType;
  command._int1 = static_cast<int>(node.IsBool() ? paramBool : paramFloat);
  if (node.IsBool())
    ReadValue(command._bool1, node);
  else
    ReadValue(command._float2, node);
}

void Duration(Command& command, const Json& node, ContentContext& context) {
  command.SetDurationInSeconds(Read<float>(node, context));
}

void Delay(Command& command, const Json& node, ContentContext& context) {
  command._activationDelay = Read<float>(node, context) * 1000;
}

void Nothing(Command&, const Json&, ContentContext&) {}

struct Operand {
  std::string_view name;
  Slot slot;
};

/// What a kind's first member holds, and which further members it knows.
struct Verb {
  Kind kind;
  Slot subject;
  std::vector<Operand> operands;
};

constexpr Slot kText = Plain<&Command::_string1>, kVector = Plain<&Command::_vectorThree1>;
constexpr Slot kColor = Plain<&Command::_color1>, kNumber = Plain<&Command::_float2>;
constexpr Slot kFlag = Plain<&Command::_bool1>, kSecondFlag = Plain<&Command::_bool2>;
constexpr Operand kSeconds{"seconds", Duration}, kEase{"ease", Named<MoveEase, &Command::_int1>};
constexpr Operand kAt{"at", kVector}, kAlign{"align", Named<ScreenAlign, &Command::_int2>};
constexpr Operand kId{"id", Plain<&Command::_int2>}, kActive{"active", kFlag};
constexpr Operand kEveryLine[] = {{"with", Plain<&Command::_isParallelWithPrevious>}, {"after", Delay}};

const Verb& VerbOf(Kind kind) {
  // clang-format off
  static const Verb kVerbs[] = {
      {Kind::changeScene, kText, {}},
      {Kind::fadeColor, kColor, {kSeconds, kEase}},
      {Kind::backgroundColor, kColor, {kSeconds, kEase}},
      {Kind::cameraTransform, kVector, {{"size", kNumber}, kSeconds, kEase}},
      {Kind::vnCameraPosition, kVector, {{"size", kNumber}, kSeconds, kEase}},
      {Kind::vnCameraShake, kVector, {kSeconds}},
      {Kind::playSFX, kText, {}},
      {Kind::playBGM, kText, {}},
      {Kind::raiseEvent, Reference<GameEvent, &Command::_object1>, {}},
      {Kind::showAnamorphic, kFlag, {}},
      {Kind::charTalk, Actor, {{"text", kText}}},
      {Kind::charMove, Actor, {kId, kAt, kSeconds}},
      {Kind::charLookAt, Actor, {kId, kAt, {"locks", kSecondFlag}}},
      {Kind::charAnimate, Actor, {kId, {"action", Action}}},
      {Kind::charAnimateCustom, Actor, {kId, {"clip", Reference<AnimationClip, &Command::_object2>},
                                        {"as", Named<CutsceneAnimationType, &Command::_int1>}}},
      {Kind::charSetActive, Actor, {kId, kActive}},
      {Kind::spawnObject, Actor, {kId, kAt}},
      {Kind::playVFX, Reference<SceneObject, &Command::_object1>, {kAt}},
      {Kind::vnCharSetActive, Portrait, {kActive}},
      {Kind::vnCharPosition, Portrait, {kAt, kAlign, {"facesRight", kFlag}, kSeconds, kEase}},
      {Kind::vnCharExpression, Portrait, {{"mood", Mood}, {"parts", Parts}}},
      {Kind::vnCharColor, Portrait, {{"color", kColor}, kSeconds}},
      {Kind::vnCharScale, Portrait, {{"scale", kVector}, kSeconds}},
      {Kind::vnCharAnimate, Portrait, {{"parameter", kText}, {"value", Parameter}, kSeconds}},
      {Kind::vnVFX, Portrait, {kAt, kAlign, {"scale", kNumber}, kSeconds, kEase}},
      {Kind::vnDialogue, Portrait, {{"text", kText}, {"name", Plain<&Command::_string2>}, kAt, kAlign,
                                    {"tail", Named<DialogTailDirection, &Command::_int3>},
                                    {"font", Reference<Font, &Command::_object2>},
                                    {"unlit", kFlag}, {"stays", kSecondFlag}, {"seconds", kNumber}}},
      {Kind::vnDialogueClose, Portrait, {}},
      {Kind::setModifier, Reference<ModifierData, &Command::_object1>, {kActive}}};
  // clang-format on
  static const Verb kBare{Kind::resetCutscene, Nothing, {}};
  const auto found = std::ranges::find(kVerbs, kind, &Verb::kind);
  return found == std::end(kVerbs) ? kBare : *found;
}

/// Besides the kinds themselves it knows "backdrop", "enter", "leave" and "say", which place things by themselves.
class ScriptReader {
 public:
  explicit ScriptReader(ContentContext& context) : _context(context) {}

  void ReadLine(const Json& line) {
    if (line.Members().empty()) ThrowContentError(line, "this line is empty");
    const std::string& verb = line.Members().front().first;
    if (verb == "backdrop") return Backdrop(line);
    if (verb == "enter") return Enter(line);
    if (verb == "leave") return Leave(line);
    if (verb == "say") return Say(line);
    const auto* kind = EngineEnumNames(Kind()).Find(verb);
    if (!kind) ThrowContentError(line, "cutscenes have no command \"" + verb + "\"");
    const Shared<Command> command = Add(static_cast<Kind>(kind->second), line);
    ReadOperands(*command, line);
    if (command->_commandType == Kind::vnCharPosition) _places.Set(command->_object1, command->objPosition().x);
  }

  CutsceneScript script;

 private:
  // In heights of the screen.
  static constexpr float kOffScreen = 1.5f, kFloor = 0.06f, kBoxHeight = 0.74f, kBoxReach = 0.3f;
  static constexpr float kWalkSeconds = 0.35f;

  void Backdrop(const Json& line) {
    const Shared<Command> show = Add(Kind::vnCharPosition, line);
    show->_vectorThree1 = {0, 0.5f, 5};
    ReadOperands(*show, line);
  }

  void Enter(const Json& line) {
    const Json* place = line.Find("x");
    if (!place) ThrowContentError(line, "\"enter\" needs an \"x\"");
    const float x = Read<float>(*place, _context);
    const Shared<Command> wait = Add(Kind::vnCharPosition, line);
    wait->_vectorThree1 = {std::copysign(kOffScreen, x), kFloor, 0};
    wait->_bool1 = x < 0;
    ReadOperands(*wait, line, {"x", "mood"});
    AddMood(line, *wait);
    const Shared<Command> walk = script.Add(wait->Clone());
    walk->_isParallelWithPrevious = true;
    walk->_vectorThree1.x = x;
    Pace(*walk, MoveEase::easeOut);
    _places.Set(walk->_object1, x);
  }

  void Leave(const Json& line) {
    const Shared<Command> walk = Add(Kind::vnCharPosition, line);
    walk->_vectorThree1 = {std::copysign(kOffScreen, _places.Get(walk->_object1)), kFloor, 0};
    walk->_bool1 = walk->_vectorThree1.x > 0;
    ReadOperands(*walk, line);
    Pace(*walk, MoveEase::easeIn);
  }

  void Say(const Json& line) {
    const Shared<Command> talk = Add(Kind::vnDialogue, line);
    if (talk->_object1 && !_places.Contains(talk->_object1)) ThrowContentError(line, "the speaker has not entered");
    talk->_vectorThree1 = {std::clamp(_places.Get(talk->_object1) * 0.6f, -kBoxReach, kBoxReach), kBoxHeight, 0};
    ReadOperands(*talk, line, {"mood"});
    AddMood(line, *talk);
  }

  void AddMood(const Json& line, const Command& beside) {
    const Json* mood = line.Find("mood");
    if (!mood) return;
    const Shared<Command> change = Add(Kind::vnCharExpression, line);
    change->_isParallelWithPrevious = true;
    change->_activationDelay = beside._activationDelay;
    Mood(*change, *mood, _context);
  }

  static void Pace(Command& walk, MoveEase ease) {
    if (walk.DurationInSeconds() <= 0) walk.SetDurationInSeconds(kWalkSeconds);
    if (walk.ease() == MoveEase::none) walk._int1 = static_cast<int>(ease);
  }

  Shared<Command> Add(Kind kind, const Json& line) {
    const Shared<Command> command = script.Add(Make<Command>(kind));
    VerbOf(kind).subject(*command, line.Members().front().second, _context);
    return command;
  }

  void ReadOperands(Command& command, const Json& line, const List<std::string_view>& readElsewhere = {}) {
    std::vector<Operand> known = VerbOf(command._commandType).operands;
    known.insert(known.end(), std::begin(kEveryLine), std::end(kEveryLine));
    const auto& members = line.Members();
    for (auto member = members.begin() + 1; member != members.end(); ++member) {
      if (readElsewhere.Contains(member->first)) continue;
      const auto operand = std::ranges::find(known, std::string_view(member->first), &Operand::name);
      if (operand == known.end())
        ThrowContentError(line, "\"" + members.front().first + "\" has no \"" + member->first + "\"");
      operand->slot(command, member->second, _context);
    }
  }

  ContentContext& _context;
  Map<Ref<Object>, float> _places;  // where each portrait stands
};

}  // namespace

CutsceneScript ReadCutsceneScript(const Json& lines, ContentContext& context) {
  ScriptReader reader(context);
  for (const Json& line : lines.Items()) reader.ReadLine(line);
  return std::move(reader.script);
}

}  // namespace gearlock
