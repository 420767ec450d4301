#pragma once
#include "engine/render/Sprite.h"
#include "engine/ui/Label.h"
#include "game/core/Core.h"

namespace gearlock {

/// Puts the buttons of actions in the places "{0}", "{1}" … of the label beside it, as they look on the device that the
/// player used last.
class TextImageByPlatform : public Component {
  ENGINE_CLASS(TextImageByPlatform, Component)

 public:
  /// From 0.
  void SetCheckByPlayer(int targetPlayer);
  void UncheckByPlayer();
  void SetMappingID(const List<std::string>& mappingIDs) { _mappingIDs = mappingIDs; }

  /// Shows the text anew for the present device.
  void UpdateCheck();
  void ChangeTextTo(bool isController);
  std::string ChangeTextByController(bool isController);
  Ref<GlyphSheet> GetSpriteByPlatform(bool isController) const;

  /// The same for any text. Keys stand between the two custom texts, in a colour such as "000000"; a first
  /// player at the keyboard always gets keys.
  static std::string ChangeTextButtonsWithMappingIDs(std::string textChanged, const List<std::string>& mappingIds,
                                                     bool isController, const std::string& colorCode,
                                                     const std::string& customKeyboardTextLeft,
                                                     const std::string& customKeyboardTextRight);
  /// For the first player's device.
  static Ref<GlyphSheet> GetSpriteByPlatform_Static(bool isController);
  static List<std::string> GetAllMappingID();
  /// Whether the first player plays without buttons.
  static bool IsTouching() { return LastDevice() == Device::Touch; }
  /// The same of whoever this text is for.
  bool IsForTouch() const { return FollowedDevice() == Device::Touch; }
  void CheckTextBound();

 private:
  enum class Device { Touch, Gamepad, Keyboard };

  static Device LastDeviceOf(int player, bool orFree = false);
  /// That of the first player who still has one. Between two games a gamepad may be theirs while the keyboard is
  /// nobody's, and both work in menus. In a crew only what somebody holds works.
  static Device LastDevice();
  static Ref<GlyphSheet> GlyphsOf(Device device);

  void OnWake() override;
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override;
  void OnFocusChanged();
  void OnTextUpdated(const std::string& text);
  void TakeOriginalText();
  Device FollowedDevice() const;
  void UpdateBackgroundActive(bool isActivating);

  List<std::string> _mappingIDs;  // names of entries in the database of bindings
  bool _forceToKeyboard = false, _forceToController = false;
  Ref<Label> _targetTextBackground;  // a dark backing behind keys that are shown as text
  bool _checkByPlayer = false;       // else it follows the first player
  int _checkedPlayer = 0;
  Ref<Label> _targetText;  // the one beside it unless set

  std::optional<std::string> _originalText;  // with its places still empty
  Device _shownDevice = Device::Touch;
  int _shownLayout = 0;
  bool _isUseControllerSprite = true;
  bool _isKeyboardASprite = false;
};

}  // namespace gearlock
