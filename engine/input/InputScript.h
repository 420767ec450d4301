#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/VirtualGamepad.h"

namespace engine {

/// Plays the game from a text, by the same way that real devices take. One step a line, # begins a remark:
///
///   wait 30               frames
///   press Return          a key, for 2 frames
///   hold W / release W
///   click 640 360         screen pixels from the top left, as on a saved picture
///   move 640 360          the mouse
///   touch 640 360 / drag 700 360 / lift
///   touch 640 360 1 / drag 700 360 1 / lift 700 360 1    a further finger, by its number
///   pad 1 plug / pad 1 pull
///   pad 1 press a / pad 1 hold a / pad 1 release a
///   pad 1 axis leftx -1
///   type 7F3A1204         letters, into the text field that is being edited
///   await text Room code  until a label on the screen contains this; an error after a minute's frames
///   await gone Room code  until none does
///   await scene MainMenuScene
///   await count 3 Door    until so many active components are of this class
///   whether scene Credits "yes" or "no" to the standard output, for anything that can be awaited
///   print Room/Code       the text of the label with this name or path, to the standard output
///   say done              these words, to the standard output
class InputScript {
 public:
  using Words = std::vector<std::string>;

  /// Raises an error that names file and line for a step that nobody knows; commands come first.
  explicit InputScript(std::string_view text, std::string file = "script",
                       std::map<std::string, std::function<void(const Words&)>> commands = {});

  /// Further whole lines, also after the end.
  void Append(std::string_view text);

  /// Before each frame; false when the script has ended.
  bool Step();

 private:
  struct Line {
    int number;
    Words words;
  };
  void Run(const Words& words);
  void RunPad(const Words& words);
  void Await(const Words& words);
  void Later(Words words) { _next.push_back(std::move(words)); }

  std::string _file;
  std::map<std::string, std::function<void(const Words&)>> _commands;
  std::vector<Line> _lines;
  int _linesRead = 0;
  size_t _at = 0;
  int _wait = 0;
  int _awaited = 0;          // frames
  std::vector<Words> _next;  // ends of presses
  std::map<int, VirtualGamepad> _pads;
  float _x = 0, _y = 0;
};

}  // namespace engine
