#pragma once
#include <memory>
#include <string_view>

namespace engine {

/// A gamepad without hardware, for scripts and tests. The game can't tell it from a real one.
/// Of several games in one process it is plugged into the current one alone.
class VirtualGamepad {
 public:
  /// Plugs it in; all of one name are one model. Raises an error when the system has no room for it.
  explicit VirtualGamepad(const char* model = "Virtual Gamepad");
  ~VirtualGamepad();
  VirtualGamepad(VirtualGamepad&&) noexcept;
  VirtualGamepad& operator=(VirtualGamepad&&) noexcept;

  /// By the names of content: "a", "dpup", "start"…
  void SetButton(std::string_view name, bool down);
  /// "leftx", "righttrigger"…, upwards and to the right positive.
  void SetAxis(std::string_view name, float value);

  /// What its motors were told last, 0..1.
  float HeavyMotor() const;
  float LightMotor() const;

  /// By its number in the system.
  static bool IsInAnotherGame(int instance);

 private:
  struct Device;
  std::unique_ptr<Device> _device;
};

}  // namespace engine
