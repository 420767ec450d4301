#pragma once
#include <string>
#include <string_view>

#include "engine/object/Enum.h"

namespace engine {

/// A place on the keyboard, named after what a US layout prints there. The numbers are those of USB keyboards:
/// saved key bindings hold them.
ENGINE_ENUM(KeyCode, None = 0, A = 4, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
            Alpha1 = 30, Alpha2, Alpha3, Alpha4, Alpha5, Alpha6, Alpha7, Alpha8, Alpha9, Alpha0, Return = 40, Escape,
            Backspace, Tab, Space, Minus, Equals, LeftBracket, RightBracket, Backslash, Semicolon = 51, Quote,
            BackQuote, Comma, Period, Slash, CapsLock, F1 = 58, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
            PrintScreen = 70, ScrollLock, Pause, Insert, Home, PageUp, Delete, End, PageDown, RightArrow = 79,
            LeftArrow, DownArrow, UpArrow, KeypadDivide = 84, KeypadMultiply, KeypadMinus, KeypadPlus, KeypadEnter,
            Keypad1 = 89, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9, Keypad0, KeypadPeriod,
            LeftControl = 224, LeftShift, LeftAlt, LeftCommand, RightControl, RightShift, AltGr, RightCommand,
            Limit = 512);

/// What the player's own layout prints on the key; empty for no key.
std::string KeyName(KeyCode key);
/// By the name that a US layout prints ("W", "Left Shift", "Return"); none when there is no such key.
KeyCode KeyByName(std::string_view name);

}  // namespace engine
