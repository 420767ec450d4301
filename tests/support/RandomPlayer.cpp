#include "tests/support/RandomPlayer.h"

#include "engine/online/Application.h"
#include "engine/ui/Selectable.h"

namespace gearlock {

namespace {

// Not F1: the debug panels are for cheating.
constexpr const char* kKeys[] = {"Return", "Return", "Return", "Return", "Space",  "Escape", "Escape",     "Backspace",
                                 "Up",     "Down",   "Down",   "Left",   "Right",  "Right",  "W",          "A",
                                 "S",      "D",      "J",      "K",      "L",      "I",      "Tab",        "H",
                                 "Q",      "E",      "Z",      "B",      "Delete", "Home",   "Left Shift", "7"};

const auto& OneOf(Random& random, const auto& choices) {
  return choices[random.Range(0, static_cast<int>(std::size(choices)))];
}

void Send(const char* step, const Vector2& point, int finger = 0) { Thumbs::Send(step, point, finger); }

}  // namespace

RandomPlayer::RandomPlayer(Desk& desk, uint64_t seed) : _desk(desk), _random(seed) {
  _haste = OneOf(_random, std::array{0.05f, 0.15f, 0.4f, 0.9f});
  const auto like = [&](void (RandomPlayer::*deed)(), int share) {
    _deeds.insert(_deeds.end(), share * OneOf(_random, std::array{0, 1, 1, 4}), deed);
  };
  like(&RandomPlayer::PressKey, 20);
  like(&RandomPlayer::PressButton, 20);
  like(&RandomPlayer::PushStick, 6);
  like(&RandomPlayer::Click, 12);
  like(&RandomPlayer::Touch, 8);
  like(&RandomPlayer::Type, 1);
  like(&RandomPlayer::PullPad, 1);
  like(&RandomPlayer::LeaveWindow, 1);
  like(&RandomPlayer::MinimiseWindow, 1);
  like(&RandomPlayer::ShapeWindow, 1);
  _deeds.insert(_deeds.end(), 5, &RandomPlayer::PressButton);
  if (_random.Range(0, 3) == 0) _desk.AddPad();
  _staysLong = _random.Range(0, 2) == 0;
}

void RandomPlayer::Play() {
  ++_frame;
  while (!_endings.empty() && _endings.begin()->first <= _frame) _endings.extract(_endings.begin()).mapped()();
  while (_random.Unit() < _haste / (1 + _haste)) (this->*OneOf(_random, _deeds))();
}

void RandomPlayer::Stop() {
  while (!_endings.empty()) _endings.extract(_endings.begin()).mapped()();
}

void RandomPlayer::Soon(std::function<void()> ending) {
  _endings.emplace(_frame + _random.Range(1, _random.Range(0, 8) == 0 ? 90 : 5), std::move(ending));
}

bool RandomPlayer::Shuns(std::string_view name) {
  const bool leadsOut =
      name == "Escape" || name == "Backspace" || name == "b" || name == "start" || name == "Back" || name == "Quit";
  return _staysLong && leadsOut && _random.Range(0, 10) > 0;
}

void RandomPlayer::PressKey() {
  const char* key = OneOf(_random, kKeys);
  if (Shuns(key)) return;
  _desk.SetKey(key, true);
  Soon([=, this] { _desk.SetKey(key, false); });
}

void RandomPlayer::PressButton() {
  const char* button = _random.Range(0, 4) == 0 ? "a" : OneOf(_random, Desk::kButtons);
  if (Shuns(button)) return;
  const auto set = [button, &pad = _desk.Pad(SomePad())](bool isDown) {
    if (pad) pad->SetButton(button, isDown);
  };
  set(true);
  Soon([=] { set(false); });
}

void RandomPlayer::PushStick() {
  const auto set = [axis = OneOf(_random, Desk::kAxes), &pad = _desk.Pad(SomePad())](float value) {
    if (pad) pad->SetAxis(axis, value);
  };
  set(_random.Range(-1.5f, 1.5f));
  _endings.emplace(_frame + _random.Range(1, 60), [=] { set(0); });
}

/// Mostly on a control, be it one that is locked or covered.
Vector2 RandomPlayer::SomePoint() {
  List<Ref<Selectable>> controls = SceneManager::FindAll<Selectable>();
  controls.RemoveWhere([&](const Ref<Selectable>& control) { return Shuns(control->Name()); });
  if (!controls.IsEmpty() && _random.Range(0, 4) > 0)
    if (const Ref<Rectangle> area = controls[_random.Range(0, controls.Count())]->Find<Rectangle>())
      return area->LocalToScreen(area->LocalRect().Center());
  const Vector2 screen = RenderSystem::Current().ScreenSize();
  return {_random.Range(0.0f, screen.x), _random.Range(0.0f, screen.y)};
}

void RandomPlayer::Click() {
  if (_random.Range(0, 4) == 0) return Send("move", SomePoint());
  const Vector2 point = SomePoint();
  const auto click = std::make_shared<InputScript>(
      fmt::format("click {} {}", point.x, RenderSystem::Current().ScreenSize().y - point.y));
  click->Step();
  Soon([click] {
    while (click->Step()) continue;
  });
}

void RandomPlayer::Touch() {
  const int finger = _random.Range(0, 3);
  const Vector2 from = SomePoint(), to = _random.Range(0, 4) == 0 ? SomePoint() : from;
  if (!_fingers.insert(finger).second) return Send("drag", from, finger);
  Send("touch", from, finger);
  Soon([=, this] {
    Send("lift", to, finger);
    _fingers.erase(finger);
  });
}

void RandomPlayer::Type() {
  InputScript(std::string("type ") + OneOf(_random, std::array{"7F3A", "0", "zz", "äß€", "{0}<b>%s", "../x"})).Step();
}

void RandomPlayer::PullPad() {
  std::optional<VirtualGamepad>& pad = _desk.Pad(SomePad());
  if (!pad) return;
  pad.reset();
  _endings.emplace(_frame + _random.Range(1, 200), [&pad] { pad.emplace(); });
}

void RandomPlayer::LeaveWindow() {
  Application::Current().ReportFocus(false);
  Soon([] { Application::Current().ReportFocus(true); });
}

void RandomPlayer::MinimiseWindow() {
  Application::Current().ReportPause(true);
  Soon([] { Application::Current().ReportPause(false); });
}

void RandomPlayer::ShapeWindow() {
  const auto [width, height] =
      OneOf(_random, std::array{Vector2Int(1280, 720), Vector2Int(1024, 768), Vector2Int(2400, 1080),
                                Vector2Int(720, 1280), Vector2Int(160, 90)});
  Application::Current().SetResolution(width, height, _random.Range(0, 4) == 0);
}

}  // namespace gearlock
