#include "engine/input/InputScript.h"

#include <sstream>
#include <stdexcept>

#include "engine/input/KeyCode.h"
#include "engine/input/SdlEvents.h"
#include "engine/render/RenderSystem.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Label.h"

namespace engine {
namespace {

constexpr int kPressFrames = 2;
constexpr int kLongestAwait = 60 * 60;  // frames

SDL_Window* AnyWindow() {
  for (Uint32 id = 1; id < 16; ++id)
    if (SDL_Window* window = SDL_GetWindowFromID(id)) return window;
  return nullptr;
}

void PushKey(const std::string& name, bool down) {
  const KeyCode key = KeyByName(name);
  if (key == KeyCode::None) throw std::runtime_error(fmt::format("no key is named \"{}\"", name));
  SDL_Event event{};
  event.type = down ? SDL_KEYDOWN : SDL_KEYUP;
  event.key.state = down ? SDL_PRESSED : SDL_RELEASED;
  event.key.keysym.scancode = static_cast<SDL_Scancode>(key);
  event.key.keysym.sym = SDL_GetKeyFromScancode(event.key.keysym.scancode);
  SdlEvents::Push(event);
}

void PushMouse(Uint32 type, float x, float y) {
  SDL_Event event{};
  event.type = type;
  SDL_Window* window = AnyWindow();
  const Uint32 id = window ? SDL_GetWindowID(window) : 0;
  if (type == SDL_MOUSEMOTION) {
    event.motion.windowID = id;
    event.motion.x = static_cast<int>(x);
    event.motion.y = static_cast<int>(y);
  } else {
    event.button.windowID = id;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.state = type == SDL_MOUSEBUTTONDOWN ? SDL_PRESSED : SDL_RELEASED;
    event.button.clicks = 1;
    event.button.x = static_cast<int>(x);
    event.button.y = static_cast<int>(y);
  }
  SdlEvents::Push(event);
}

void PushFinger(Uint32 type, float x, float y, float finger) {
  const Vector2 screen = RenderSystem::Current().ScreenSize();
  SDL_Event event{};
  event.type = type;
  event.tfinger.touchId = 1;
  event.tfinger.fingerId = static_cast<SDL_FingerID>(finger);
  event.tfinger.x = x / screen.x;
  event.tfinger.y = y / screen.y;
  SdlEvents::Push(event);
}

void PushText(const std::string& text) {
  SDL_Event event{};
  event.type = SDL_TEXTINPUT;
  if (text.size() >= sizeof event.text.text) throw std::runtime_error("that is too much to type at once");
  text.copy(event.text.text, text.size());
  SdlEvents::Push(event);
}

bool IsShown(const std::string& text) {
  return SceneManager::FindAll<Label>().Any(
      [&](const Ref<Label>& label) { return label->GetText().find(text) != std::string::npos; });
}

void Say(const std::string& text) {
  fmt::print("{}\n", text);
  std::fflush(stdout);
}

void PrintLabel(const std::string& path) {
  const Ref<SceneObject> object = SceneManager::FindByName(path);
  if (!object || !object->Find<Label>()) throw std::runtime_error(fmt::format("no label is named \"{}\"", path));
  Say(object->Find<Label>()->GetText());
}

const std::string& Word(const InputScript::Words& words, size_t index) {
  if (index >= words.size()) throw std::runtime_error("a word is missing");
  return words[index];
}

float Number(const InputScript::Words& words, size_t index) {
  size_t used = 0;
  const std::string& word = Word(words, index);
  try {
    const float number = std::stof(word, &used);
    if (used == word.size()) return number;
  } catch (const std::exception&) {
  }
  throw std::runtime_error(fmt::format("\"{}\" is no number", word));
}

/// Names of keys hold blanks.
std::string Rest(const InputScript::Words& words, size_t from) {
  std::string rest = Word(words, from);
  for (size_t i = from + 1; i < words.size(); ++i) rest += ' ' + words[i];
  return rest;
}

int CountOf(const std::string& className) {
  int count = 0;
  for (const Ref<Component>& component : SceneManager::FindAll<Component>())
    count += component->GetClass().name == className;
  return count;
}

bool HasCome(const InputScript::Words& words) {
  const std::string& kind = Word(words, 1);
  if (kind == "text") return IsShown(Rest(words, 2));
  if (kind == "gone") return !IsShown(Rest(words, 2));
  if (kind == "scene") return SceneManager::IsLoaded(Rest(words, 2));
  if (kind == "count") return CountOf(Word(words, 3)) == static_cast<int>(Number(words, 2));
  throw std::runtime_error(fmt::format("can't await a \"{}\"", kind));
}

}  // namespace

InputScript::InputScript(std::string_view text, std::string file,
                         std::map<std::string, std::function<void(const Words&)>> commands)
    : _file(std::move(file)), _commands(std::move(commands)) {
  Append(text);
  SdlEvents::Start(SDL_INIT_EVENTS);
}

void InputScript::Append(std::string_view text) {
  static const char* const known[] = {"wait", "press", "hold", "release", "click", "move", "touch",  "drag",
                                      "lift", "pad",   "type", "await",   "print", "say",  "whether"};
  std::istringstream stream{std::string(text)};
  for (std::string line; std::getline(stream, line);) {
    const int number = ++_linesRead;
    std::istringstream parts(line.substr(0, line.find('#')));
    Words words;
    for (std::string word; parts >> word;) words.push_back(word);
    if (words.empty()) continue;
    if (!_commands.contains(words[0]) && std::find(std::begin(known), std::end(known), words[0]) == std::end(known))
      throw std::runtime_error(fmt::format("{}:{}: unknown step \"{}\"", _file, number, words[0]));
    _lines.push_back({number, std::move(words)});
  }
}

bool InputScript::Step() {
  if (_wait > 0 && --_wait > 0) return true;
  for (const Words& words : std::exchange(_next, {})) Run(words);
  while (_wait == 0 && _at < _lines.size()) {
    const Line& line = _lines[_at++];
    try {
      Run(line.words);
    } catch (const std::exception& error) {
      throw std::runtime_error(fmt::format("{}:{}: {}", _file, line.number, error.what()));
    }
  }
  return _wait > 0 || _at < _lines.size();
}

void InputScript::Run(const Words& words) {
  const std::string& step = words[0];
  const auto finger = [&] { return words.size() > 3 ? Number(words, 3) : 0; };
  if (const auto command = _commands.find(step); command != _commands.end()) {
    command->second(words);
  } else if (step == "wait") {
    _wait = std::max(0, static_cast<int>(Number(words, 1)));
  } else if (step == "press") {
    PushKey(Rest(words, 1), true);
    Later({"release", Rest(words, 1)});
    _wait = kPressFrames;
  } else if (step == "hold" || step == "release") {
    PushKey(Rest(words, 1), step == "hold");
  } else if (step == "pad") {
    RunPad(words);
  } else if (step == "type") {
    PushText(Rest(words, 1));
    _wait = kPressFrames;
  } else if (step == "await") {
    Await(words);
  } else if (step == "whether") {
    Say(HasCome(words) ? "yes" : "no");
  } else if (step == "print") {
    PrintLabel(Rest(words, 1));
  } else if (step == "say") {
    Say(Rest(words, 1));
  } else if (step == "lift") {
    if (words.size() > 1) {
      _x = Number(words, 1);
      _y = Number(words, 2);
    }
    PushFinger(SDL_FINGERUP, _x, _y, finger());
  } else if (step == "unclick") {
    PushMouse(SDL_MOUSEBUTTONUP, _x, _y);
  } else {
    _x = Number(words, 1);
    _y = Number(words, 2);
    if (step == "touch") PushFinger(SDL_FINGERDOWN, _x, _y, finger());
    if (step == "drag") PushFinger(SDL_FINGERMOTION, _x, _y, finger());
    if (step == "move" || step == "click") PushMouse(SDL_MOUSEMOTION, _x, _y);
    if (step == "click") {
      PushMouse(SDL_MOUSEBUTTONDOWN, _x, _y);
      Later({"unclick"});
      _wait = kPressFrames;
    }
  }
}

void InputScript::Await(const Words& words) {
  if (HasCome(words)) {
    _awaited = 0;
    return;
  }
  if (++_awaited > kLongestAwait) throw std::runtime_error(fmt::format("awaited in vain: {}", Rest(words, 1)));
  --_at;  // the same line again, a frame later
  _wait = 1;
}

void InputScript::RunPad(const Words& words) {
  const int number = static_cast<int>(Number(words, 1));
  const std::string& deed = Word(words, 2);
  if (deed == "plug") {
    _pads.try_emplace(number);
    return;
  }
  const auto pad = _pads.find(number);
  if (pad == _pads.end()) throw std::runtime_error(fmt::format("pad {} is not plugged in", number));
  if (deed == "pull") {
    _pads.erase(pad);
  } else if (deed == "axis") {
    pad->second.SetAxis(Word(words, 3), Number(words, 4));
  } else if (deed == "hold" || deed == "release") {
    pad->second.SetButton(Word(words, 3), deed == "hold");
  } else if (deed == "press") {
    pad->second.SetButton(Word(words, 3), true);
    Later({"pad", words[1], "release", words[3]});
    _wait = kPressFrames;
  } else {
    throw std::runtime_error(fmt::format("a pad can't \"{}\"", deed));
  }
}

}  // namespace engine
