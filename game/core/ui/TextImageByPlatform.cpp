/*
 * Fills the places in a label with sprites or key names and picks the matching glyph sheet.
 * UpdateCheck() is the centre: it notes the followed device and keyboard layout, then has
 * ChangeTextTo() rebuild the text from the untouched original. It runs on enabling, on regained
 * focus, on a new source text, and from OnUpdate() when device or layout differ from those noted.
 * The device comes from LastDeviceOf(), which compares the times at which controllers and the
 * touch screen were last used. The static functions do the same work for texts that have no
 * component.
 */
#include "game/core/ui/TextImageByPlatform.h"

#include "engine/input/Input.h"
#include "game/core/input/InputMappingDatabase.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/text/GameTextLektReplacer.h"

namespace gearlock {

namespace {

std::string WithChosenKeys(std::string text) {
  const Ref<InputMappingDatabase> database = VariableGetter::GetInputMappingDatabase();
  return database ? database->WithChosenKeys(std::move(text)) : text;
}

/// `keyText` dresses the name or picture of a key.
template <class KeyText>
std::string WithButtons(std::string text, const List<std::string>& mappingIds, bool isController, KeyText keyText) {
  for (int i = 0; i < mappingIds.Count(); ++i) {
    const InputMappingDatabase& database = *VariableGetter::GetInputMappingDatabase();
    bool isSprite = false;
    std::string button = isController ? database.GetControllerSprite(mappingIds[i])
                                      : database.GetKeyboardKey(mappingIds[i], isSprite, true);
    if (!isController) button = keyText(button, isSprite);
    // Doubled braces stand for single ones in fmt, so index 0 gives "{0}".
    const std::string place = fmt::format("{{{}}}", i);
    // Replaces every occurrence and goes on behind the inserted text, so a place inside a button's
    // own name isn't filled again. In "Press {0}" the place is at 6; with a button of 5 characters
    // the search resumes at 11.
    for (size_t at = text.find(place); at != text.npos; at = text.find(place, at + button.size()))
      text.replace(at, place.size(), button);
  }
  // The chosen keys are applied last, to the filled text, and only for the keyboard; controller
  // sprites stay as the database gave them.
  return isController ? text : WithChosenKeys(std::move(text));
}

}  // namespace

DESCRIBE(TextImageByPlatform) {
  FIELDS(_mappingIDs, _forceToKeyboard, _forceToController, _targetTextBackground, _checkByPlayer, _checkedPlayer,
         _targetText);
  OPERATIONS(SetCheckByPlayer, UncheckByPlayer, UpdateCheck, ChangeTextTo, CheckTextBound);
}

void TextImageByPlatform::OnWake() {
  GlyphsOf(Device::Gamepad);  // read now, and not in the frame in which a player takes one up
}

void TextImageByPlatform::OnEnabled() {
  UpdateCheck();
  if (const auto focus = PauseExtension::GetIsFocusVariable()) focus->SetOnValueChange({this, &Self::OnFocusChanged});
}

void TextImageByPlatform::OnUpdate() {
  // Compares with what UpdateCheck() noted, so the text isn't rebuilt each frame.
  if (FollowedDevice() != _shownDevice || Input::Current().KeyboardLayout() != _shownLayout) UpdateCheck();
}

void TextImageByPlatform::OnDisabled() {
  UpdateBackgroundActive(false);
  if (const auto focus = PauseExtension::GetIsFocusVariable()) focus->UnsetOnValueChange({this, &Self::OnFocusChanged});
}

void TextImageByPlatform::OnFocusChanged() {
  // The variable reports both changes; only the return of focus needs a new look at the device.
  if (PauseExtension::GetIsFocusVariable()->Value()) UpdateCheck();
}

void TextImageByPlatform::OnTextUpdated(const std::string& text) {
  _originalText = text;
  UpdateCheck();
}

// Doesn't redraw by itself. While the component is enabled, OnUpdate() does so if the player's
// device differs from the one shown.
void TextImageByPlatform::SetCheckByPlayer(int targetPlayer) {
  _checkByPlayer = true;
  _checkedPlayer = targetPlayer;
}

void TextImageByPlatform::UncheckByPlayer() {
  _checkByPlayer = false;
  _checkedPlayer = 0;
}

void TextImageByPlatform::UpdateCheck() {
  _shownDevice = FollowedDevice();
  _shownLayout = Input::Current().KeyboardLayout();
  // Touch counts as a controller here: it gets controller sprites too, and only the glyph sheet
  // tells it from a gamepad.
  ChangeTextTo(_shownDevice != Device::Keyboard);
}

// Called directly, this leaves _shownDevice as it was, so the text stays this way until something
// triggers UpdateCheck().
void TextImageByPlatform::ChangeTextTo(bool isController) {
  _isUseControllerSprite = isController;
  // Has to come before _targetText is used, as the first call looks the label up.
  const std::string text = ChangeTextByController(isController);
  _targetText->SetText(text);
  _targetText->SetGlyphs(GetSpriteByPlatform(isController));
  if (!_targetTextBackground) return;
  _targetTextBackground->SetText("<mark=#333333 padding=\"10, 10, 0, 0\">" + text);
  _targetTextBackground->SetGlyphs(_targetText->GetGlyphs());
  // Must follow the steps above, which set the two flags it reads: the backing shows only behind
  // keys written as text, not behind sprites.
  UpdateBackgroundActive(true);
}

// Runs at the first need, before SetText() overwrites the places in the label. Later source texts
// arrive through the replacer's event, if there is one.
void TextImageByPlatform::TakeOriginalText() {
  if (!_targetText) _targetText = Find<Label>();
  _originalText = _targetText->GetText();
  if (const auto replacer = Find<GameTextLektReplacer>()) replacer->OnTextUpdated += {this, &Self::OnTextUpdated};
}

std::string TextImageByPlatform::ChangeTextByController(bool isController) {
  if (!_originalText) TakeOriginalText();
  // Reset here because the callback below isn't called for a controller or without mappings, and
  // the flag would keep its value from the last text.
  _isKeyboardASprite = false;
  return WithButtons(*_originalText, _mappingIDs, isController, [this](const std::string& key, bool isSprite) {
    _isKeyboardASprite = isSprite;
    // The dot keeps the backing wide and can't be seen on it; without a backing it would show.
    return "<color=#ffffff> " + key +
           (_targetTextBackground && !isSprite ? "</color><color=#333333>.</color>" : "</color>");
  });
}

std::string TextImageByPlatform::ChangeTextButtonsWithMappingIDs(std::string textChanged,
                                                                 const List<std::string>& mappingIds, bool isController,
                                                                 const std::string& colorCode,
                                                                 const std::string& customKeyboardTextLeft,
                                                                 const std::string& customKeyboardTextRight) {
  // The keyboard's glyphs show the keys as they come; the player may have chosen others.
  if (LastDevice() == Device::Keyboard) isController = false;
  return WithButtons(std::move(textChanged), mappingIds, isController, [&](const std::string& key, bool) {
    return fmt::format("{}<color=#{}>{}</color>{}", customKeyboardTextLeft, colorCode, key, customKeyboardTextRight);
  });
}

void TextImageByPlatform::UpdateBackgroundActive(bool isActivating) {
  if (_targetTextBackground)
    _targetTextBackground->SetActive(isActivating && !_isUseControllerSprite && !_isKeyboardASprite);
}

Ref<GlyphSheet> TextImageByPlatform::GetSpriteByPlatform(bool isController) const {
  // For a controller the sheet still depends on the followed device, so true gives the touch sheet
  // to a touching player.
  return GlyphsOf(isController ? FollowedDevice() : Device::Keyboard);
}

Ref<GlyphSheet> TextImageByPlatform::GetSpriteByPlatform_Static(bool isController) {
  return GlyphsOf(isController ? LastDevice() : Device::Keyboard);
}

Ref<GlyphSheet> TextImageByPlatform::GlyphsOf(Device device) {
  return AssetStore::Load<GlyphSheet>(device == Device::Keyboard  ? "Sprite Assets/Keyboard_Buttons"
                                      : device == Device::Gamepad ? "Sprite Assets/Gamepad_Buttons"
                                                                  : "Sprite Assets/Mobile_Buttons");
}

// Forcing to the keyboard wins over forcing to a controller. The latter only turns a keyboard into
// a gamepad; a touching player still gets touch.
TextImageByPlatform::Device TextImageByPlatform::FollowedDevice() const {
  if (_forceToKeyboard) return Device::Keyboard;
  const Device device = _checkByPlayer ? LastDeviceOf(_checkedPlayer) : LastDevice();
  return _forceToController && device == Device::Keyboard ? Device::Gamepad : device;
}

TextImageByPlatform::Device TextImageByPlatform::LastDevice() {
  const Input& input = Input::Current();
  const auto hasPlayed = [&](const InputPlayer& player) {
    return player.LastActiveController() || (input.LastTouch() >= 0 && player.Has(ControllerType::Custom));
  };
  // Stops at the first player who has used something. If there is none, the index ends at
  // PlayerCount(), and LastDeviceOf() allows for a missing player.
  int player = 0;
  while (player < input.PlayerCount() && !hasPlayed(*input.GetPlayer(player))) ++player;
  // With fewer than two active players, controllers that nobody holds count as well.
  return LastDeviceOf(player, VariableGetter::GetActivePlayerDataSet()->ActivePlayerCount() < 2);
}

// The latest use wins. Say the player's own controller was last used at 10, a free one at 12 and
// the screen at 11. With orFree the free one decides, as 12 is above both. Without it the free one
// is left out, and the answer is touch if the player holds a Custom controller, otherwise the type
// of their own.
TextImageByPlatform::Device TextImageByPlatform::LastDeviceOf(int player, bool orFree) {
  const Input& input = Input::Current();
  const InputPlayer* holder = input.GetPlayer(player);
  const Controller* last = holder ? holder->LastActiveController() : nullptr;
  const Controller* free = input.SystemPlayer()->LastActiveController();
  // A tap presses nothing on the on-screen gamepad.
  const double touch = !holder || orFree || holder->Has(ControllerType::Custom) ? input.LastTouch() : -1;
  // Without orFree, a free controller counts only for a player who has used neither a controller
  // nor the screen.
  const bool countsFree = orFree || (!last && touch < 0);
  if (countsFree && free && (!last || free->LastActive() > last->LastActive())) last = free;
  // A touch of -1 means none and fails even against 0, the value without a controller. A tie goes
  // to touch.
  if (touch >= (last ? last->LastActive() : 0)) return Device::Touch;
  if (!last) {
    // Nobody has pressed anything yet.
    const auto has = [&](ControllerType type) {
      // A player's own controllers are asked for, or all connected ones if free ones count or
      // there is no such player. A joystick goes before a Custom controller, and the keyboard is
      // what remains.
      return holder && !orFree ? holder->Has(type) : !input.Controllers(type).IsEmpty();
    };
    if (has(ControllerType::Joystick)) return Device::Gamepad;
    return has(ControllerType::Custom) ? Device::Touch : Device::Keyboard;
  }
  if (last->Type() == ControllerType::Custom) return Device::Touch;
  // Every type other than Custom and Joystick counts as keyboard.
  return last->Type() == ControllerType::Joystick ? Device::Gamepad : Device::Keyboard;
}

List<std::string> TextImageByPlatform::GetAllMappingID() {
  List<std::string> ids;
  for (const FieldData& field : VariableGetter::GetInputMappingDatabase()->ChangeableMapping())
    ids.Add(field._actionName);
  return ids;
}

void TextImageByPlatform::CheckTextBound() {
  const Rect bounds = _targetText->TextBounds();
  LogInfo(fmt::format("{}: {} x {} at {}, {}", Name(), bounds.width, bounds.height, bounds.x, bounds.y));
}

}  // namespace gearlock
