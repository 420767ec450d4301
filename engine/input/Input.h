#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/input/InputPlayer.h"
#include "engine/input/InputSetup.h"
#include "engine/math/Vector.h"
#include "engine/scene/Activity.h"
#include "engine/scene/System.h"

namespace engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

struct Touch {
  int fingerId = 0;
  TouchPhase phase = TouchPhase::Began;
  Vector2 position;       // screen pixels from the bottom left
  Vector2 deltaPosition;  // since the last frame
};

/// Players, controllers and raw devices of one running game. Everything read here holds for the whole frame.
class Input : public System, public Tracked {
  ENGINE_SYSTEM(Input)

 public:
  Input();
  ~Input() override;

  static Input& Current();

  /// The game's own actions and bindings come from content/input/Controls.json. Others start with fresh players.
  void Configure(InputSetup setup);
  const InputSetup& Setup() const { return _setup; }
  int PlayerCount() const { return static_cast<int>(_players.size()); }
  /// None for a number that no player has.
  InputPlayer* GetPlayer(int id) const;
  /// Steers menus along with the players, but not by a gamepad that lies beside several who play.
  InputPlayer* SystemPlayer() const { return _system.get(); }
  /// The player who holds the controller, be it the system player.
  InputPlayer* HolderOf(const Controller* controller) const;
  /// All players, and the system player.
  List<InputPlayer*> Everybody() const;
  /// While somebody is asked to press a button on any gamepad, also one that lies beside several who play counts.
  Contested<bool> hearsFreeGamepads;
  bool IgnoresFreeGamepads() const;

  Controller* Keyboard() const { return _keyboard; }
  Controller* Mouse() const { return _mouse; }
  /// Those plugged in.
  List<Controller*> Controllers() const;
  List<Controller*> Controllers(ControllerType type) const;

  Chain<void(const ControllerNotice&)> OnControllerConnected;
  /// The player still holds the controller while this runs.
  Chain<void(const ControllerNotice&)> OnControllerDisconnected;

  // Raw devices.
  bool GetKey(KeyCode key) const { return _keyboard->Value(static_cast<int>(key)) != 0; }
  bool GetKeyDown(KeyCode key) const { return _keyboard->WasPressed(static_cast<int>(key)); }
  /// Keys that went down this frame.
  List<KeyCode> KeysDown() const;
  /// Another number once the player has changed the layout: keys print other letters then.
  int KeyboardLayout() const { return _keyboardLayout; }
  /// Any key, mouse button or gamepad button.
  bool IsAnyHeld() const;
  bool IsAnyDown() const;
  /// 0 left, 1 right, 2 middle.
  bool GetMouseButton(int button) const { return _mouse->Value(button) != 0; }
  bool GetMouseButtonDown(int button) const { return _mouse->WasPressed(button); }
  /// The first finger on the screen stands in for the mouse and its left button, until the real one is used again.
  bool IsMouseAFinger() const { return _isMouseAFinger; }
  /// Screen pixels from the bottom left.
  const Vector2& MousePosition() const { return _mousePosition; }
  /// In the last frame.
  bool HasMouseMoved() const { return _hasMouseMoved; }
  /// Notches turned since the last frame, upwards positive.
  float MouseWheel() const { return _wheel; }
  const List<Touch>& Touches() const { return _touches; }
  /// When a finger was on the screen last, as in Controller::LastActive.
  double LastTouch() const { return _lastTouch; }

  /// Runs once, at the next press on any device. The number cancels it.
  int OnNextPress(Callback<void(Controller*)> callback);
  void CancelNextPress(int handle);

 private:
  friend class InputPlayer;
  struct Devices;

  void OnGameStarted() override;
  /// Takes what the devices did since the last frame, then gives out notices.
  void SampleInput() override;

  struct Finger {
    int64_t device, finger;
    Touch touch;
    Vector2 live;
    bool isNew = true, isOver = false;
    bool isMouse = false;
  };

  Controller* Add(ControllerType type, std::string name, std::string hardwareTypeId,
                  const std::vector<Controller::Element>& elements);
  void Hand(InputPlayer& player, Controller* controller, bool takeFromOthers);
  void AddCustomControllers(bool hasTouch);
  bool IsForgotten(const Controller& controller) const;
  void FindGamepads();
  Controller* FindKnown(const std::string& model, const std::string& unit);
  void PlugIn(int deviceIndex, int instance);
  void PullOut(int instance);
  void SampleTouches();
  void Vibrate(Controller& gamepad);

  InputSetup _setup;
  std::unique_ptr<Devices> _devices;
  std::vector<std::unique_ptr<Controller>> _controllers;
  std::vector<std::unique_ptr<InputPlayer>> _players;
  std::unique_ptr<InputPlayer> _system;
  Controller* _keyboard = nullptr;
  Controller* _mouse = nullptr;
  int _keyboardLayout = 0;

  bool _hasTouch = false, _isMouseAFinger = false, _hasMouseMoved = false;
  double _now = 0;
  Vector2 _mousePosition, _liveMousePosition;
  float _wheel = 0, _liveWheel = 0;
  std::vector<Finger> _fingers;
  List<Touch> _touches;
  double _lastTouch = -1;

  struct Waiting {
    int handle;
    Callback<void(Controller*)> callback;
  };
  std::vector<Waiting> _waiting;
  int _lastWaiting = 0;
};

}  // namespace engine
