// Reads sounds and songs as people write them.
#include "engine/audio/Synth.h"
#include "engine/data/Json.h"

namespace engine {
namespace {

// Both bounds are allowed values. A number beyond them, or a value of another kind, raises a
// JsonError, so the readers below store the result as it comes.
float Number(const Json& value, float least = -1e6f, float most = 1e6f) {
  const float number = static_cast<float>(value.AsNumber());
  if (number < least || number > most) value.Fail(fmt::format("{} lies outside {} to {}", number, least, most));
  return number;
}

/// A pitch in Hz or as the name of a note.
float Pitch(const Json& value) {
  // 22050 is half of SoundBuffer::kRate, the highest frequency that such samples can carry. The
  // same limits hold for a cutoff, which is read through here too.
  if (value.IsNumber()) return Number(value, 1, 22050);
  const float pitch = NotePitch(value.AsText());
  // NotePitch answers 0 for what it can't read. "x" ends here as well, since it means a drum only
  // within a track.
  if (pitch <= 0) value.Fail(fmt::format("\"{}\" is no note", value.AsText()));
  return pitch;
}

// A single value becomes a list of one, so 440 and [440] read alike.
std::vector<float> Pitches(const Json& value) {
  std::vector<float> pitches;
  if (value.IsArray())
    for (const Json& item : value.Items()) pitches.push_back(Pitch(item));
  else
    pitches.push_back(Pitch(value));
  if (pitches.empty()) value.Fail("an empty list");
  return pitches;
}

// Only 0 bounds these from below; from above it is the wide default of Number. Items() raises the
// error when the value is no array.
std::pair<float, float> Pair(const Json& value) {
  if (value.Items().size() != 2) value.Fail("expected two numbers");
  return {Number(value.Items()[0], 0), Number(value.Items()[1], 0)};
}

// The caller names T, as it can't be deduced from nested braces; N is counted from the list. No
// return follows the loop because Fail throws.
template <class T, size_t N>
T Choice(const Json& value, const std::pair<const char*, T> (&choices)[N]) {
  for (const auto& [name, choice] : choices)
    if (value.AsText() == name) return choice;
  value.Fail(fmt::format("unknown choice \"{}\"", value.AsText()));
}

// Members may come in any order, and absent ones keep the defaults of SynthLayer. An unknown name
// fails instead of being skipped, so a misspelled member can't quietly leave a default in place.
// Neither a length of 0 nor the filter None can be written: leaving the member out is how to get
// them.
SynthLayer ReadLayer(const Json& content) {
  using Wave = SynthLayer::Wave;
  using Filter = SynthLayer::Filter;
  // The longest that any one time of a layer may be.
  constexpr float seconds = 30;
  SynthLayer layer;
  for (const auto& [name, value] : content.Members()) {
    if (name == "wave")
      layer.wave = Choice<Wave>(value, {{"sine", Wave::Sine},
                                        {"triangle", Wave::Triangle},
                                        {"square", Wave::Square},
                                        {"saw", Wave::Saw},
                                        {"noise", Wave::Noise}});
    else if (name == "pitch")
      layer.pitch = Pitches(value);
    else if (name == "notes")
      layer.notes = Pitches(value);
    else if (name == "step")
      layer.step = Number(value, 0.001f, seconds);
    else if (name == "transpose")
      layer.transpose = Number(value, -60, 60);
    else if (name == "start")
      layer.start = Number(value, 0, seconds);
    else if (name == "attack")
      layer.attack = Number(value, 0.0005f, seconds);
    else if (name == "hold")
      layer.hold = Number(value, 0, seconds);
    else if (name == "decay")
      layer.decay = Number(value, 0.001f, seconds);
    else if (name == "sustain")
      layer.sustain = Number(value, 0, 1);
    else if (name == "release")
      layer.release = Number(value, 0.001f, seconds);
    else if (name == "length")
      layer.length = Number(value, 0.001f, seconds);
    else if (name == "level")
      layer.level = Number(value, 0, 10);
    else if (name == "pan")
      layer.pan = Number(value, -1, 1);
    else if (name == "duty")
      layer.duty = Number(value, 0.05f, 0.95f);
    else if (name == "detune")
      layer.detune = Number(value, 0, 100);
    else if (name == "fm")
      std::tie(layer.fmRatio, layer.fmDepth) = Pair(value);
    else if (name == "vibrato")
      std::tie(layer.vibratoRate, layer.vibratoDepth) = Pair(value);
    else if (name == "tremolo")
      std::tie(layer.tremoloRate, layer.tremoloDepth) = Pair(value);
    else if (name == "filter")
      layer.filter = Choice<Filter>(value, {{"low", Filter::Low}, {"high", Filter::High}, {"band", Filter::Band}});
    else if (name == "cutoff")
      layer.cutoff = Pitches(value);
    else if (name == "resonance")
      layer.resonance = Number(value, 0, 1);
    else if (name == "drive")
      layer.drive = Number(value, 0, 20);
    else
      value.Fail(fmt::format("unknown member \"{}\"", name));
  }
  // Checked after the loop because the cutoff may stand behind the filter in the text. A cutoff
  // without a filter is accepted.
  if (layer.filter != SynthLayer::Filter::None && layer.cutoff.empty()) content.Fail("a filter needs a cutoff");
  return layer;
}

/// "C4", "x" for a drum, "." for nothing, "C4+E4" together, "C4*4" four steps long, "C4!" loud, "C4?" soft.
/// "|" only helps the eye.
void ReadTrack(const Json& node, float step, std::vector<Song::Note>& notes, float& beats) {
  // `beats` is both the clock and the result: a word starts at its present value and then moves it
  // on. With a step of 0.25, "C4*4 ." adds a note at beat 0 that lasts 1 beat and leaves `beats`
  // at 1.25.
  const std::string& text = node.AsText();
  for (size_t at = 0; at < text.size();) {
    // Without a further space, find gives npos and the word reaches to the end of the text; `at`
    // then lies past it and the loop ends.
    const size_t end = std::min(text.find(' ', at), text.size());
    std::string_view word = std::string_view(text).substr(at, end - at);
    at = end + 1;
    // Several spaces in a row give empty words. They are skipped before the clock moves, so
    // aligning columns costs no time.
    if (word.empty() || word == "|") continue;

    float steps = 1, level = 0.75f;
    // The length is cut off first and the mark is sought in what stands before it: a loud note of
    // two steps is "C4!*2".
    if (const size_t star = word.find('*'); star != word.npos) {
      // atof gives 0 where it finds no number, so "C4*" fails the test below. Fractions such as
      // "C4*1.5" are fine.
      steps = std::atof(std::string(word.substr(star + 1)).c_str());
      if (steps <= 0 || steps > 4096) node.Fail(fmt::format("\"{}\" has no length", word));
      word = word.substr(0, star);
    }
    if (word.ends_with('!') || word.ends_with('?')) {
      level = word.back() == '!' ? 1 : 0.45f;
      word.remove_suffix(1);
    }
    // The names in a chord share start, length and level. A drum is stored with the pitch 0 that
    // NotePitch gives for "x", and a "." adds no note but still takes its time.
    while (!word.empty() && word != ".") {
      const size_t plus = std::min(word.find('+'), word.size());
      const std::string_view name = word.substr(0, plus);
      const float pitch = NotePitch(name);
      if (pitch <= 0 && name != "x") node.Fail(fmt::format("\"{}\" is no note", name));
      notes.push_back({beats, steps * step, pitch, level});
      // The last name has no plus behind it, so the cut is held to what is left.
      word.remove_prefix(std::min(plus + 1, word.size()));
    }
    beats += steps * step;
  }
}

/// A part is as long as its longest track; shorter ones repeat until it ends.
void AddPart(const Json& part, float step, Song& song) {
  // Tracks are kept here until all of them are read, as the length of the part is known only then.
  struct Read {
    std::string instrument;
    std::vector<Song::Note> notes;
    float beats;
  };
  std::vector<Read> tracks;
  float length = 0;
  for (const auto& [instrument, text] : part.Members()) {
    Read track{instrument, {}, 0};
    ReadTrack(text, step, track.notes, track.beats);
    // The loop over turns below advances by track.beats and would never end with 0.
    if (track.beats <= 0) continue;
    length = std::max(length, track.beats);
    tracks.push_back(std::move(track));
  }
  for (const Read& track : tracks) {
    // An instrument has one track for the whole song, to which later parts append. Inserting can
    // move the tracks, hence the new iterator.
    auto known = std::find_if(song.tracks.begin(), song.tracks.end(),
                              [&](const Song::Track& other) { return other.instrument == track.instrument; });
    if (known == song.tracks.end()) known = song.tracks.insert(known, {track.instrument, {}});
    // In a part of 4 beats, a track of 1.5 starts at 0, 1.5 and 3, and its last turn is cut at 4.
    // The 0.01 absorbs rounding in the summed beats, which could otherwise start one more turn
    // just before the end.
    for (float turn = 0; turn < length - 0.01f; turn += track.beats) {
      for (Song::Note note : track.notes) {
        note.beat += turn;
        // ReadTrack wrote the notes in order of time, so the rest of them start too late as well.
        // A note that starts in time keeps its full length.
        if (note.beat >= length - 0.01f) break;
        // Added only after the test, since `length` counts from the start of the part.
        note.beat += song.beats;
        known->notes.push_back(note);
      }
    }
  }
  // Comes last because the tracks above all use the old value as the start of this part.
  song.beats += length;
}

Song ReadSong(const Json& content) {
  Song song;
  const Json *parts = content.Find("parts"), *order = content.Find("order");
  if (!parts || !order) content.Fail("a song needs parts and an order");
  float step = 0.25f, transpose = 0, swing = 0;
  // The settings are read before any part, because AddPart needs the step wherever it stands in
  // the text.
  for (const auto& [name, value] : content.Members()) {
    if (name == "tempo")
      song.tempo = Number(value, 20, 400);
    else if (name == "step")
      step = Number(value, 0.01f, 16);  // beats
    else if (name == "transpose")
      transpose = Number(value, -24, 24);
    else if (name == "swing")
      swing = Number(value, 0, 0.5f);  // how late every second step comes, in steps
    else if (name != "parts" && name != "order" && name != "mix")
      value.Fail(fmt::format("unknown member \"{}\"", name));
  }
  // A part is read anew for each mention and joins the end of the song, so one named twice plays
  // twice.
  for (const Json& name : order->Items()) {
    const Json* part = parts->Find(name.AsText());
    if (!part) name.Fail(fmt::format("no part is named \"{}\"", name.AsText()));
    AddPart(*part, step, song);
  }
  const Json* mix = content.Find("mix");  // how loud each instrument is, 1 where it says nothing
  for (Song::Track& track : song.tracks) {
    const Json* own = mix ? mix->Find(track.instrument) : nullptr;
    const float level = own ? Number(*own, 0, 4) : 1;
    // The track itself stays, so ReadMember still looks its instrument up.
    if (level == 0) track.notes.clear();
    for (Song::Note& note : track.notes) {
      // Twelve semitones double the pitch. The 0 of a drum stays 0.
      note.pitch *= std::pow(2.0f, transpose / 12);
      note.level *= level;
      // Steps count from the start of the song. With a step of 0.25 and a swing of 0.5, a note at
      // beat 0.75 is step 3 and moves to 0.875. Rounding is needed because beats are sums of
      // floats.
      if (std::lround(note.beat / step) % 2 == 1) note.beat += swing * step;
    }
  }
  return song;
}

}  // namespace

float NotePitch(std::string_view note) {
  constexpr int steps[] = {9, 11, 0, 2, 4, 5, 7};  // from A to G, above C
  // Two characters at least, so that one is left to look at after the letter is removed.
  if (note.size() < 2 || note[0] < 'A' || note[0] > 'G') return 0;
  int semitone = steps[note[0] - 'A'];
  note.remove_prefix(1);
  if (note[0] == '#' || note[0] == 'b') {
    // This may leave the range 0 to 11, which the formula below carries over: "Cb4" has -1 and
    // sounds as "B4" an octave lower, "B3".
    semitone += note[0] == '#' ? 1 : -1;
    note.remove_prefix(1);
  }
  // Exactly one digit must be left. "C#" leaves nothing and fails here.
  if (note.size() != 1 || note[0] < '0' || note[0] > '8') return 0;
  // Counts semitones from A4: "C5" is 0 - 9 + 12 = 3 above it, about 523 Hz.
  return 440 * std::pow(2.0f, static_cast<float>(semitone - 9 + (note[0] - '4') * 12) / 12);
}

// An object is a single layer, an array is several that belong together.
SynthInstrument ReadInstrument(const Json& content) {
  SynthInstrument instrument;
  if (content.IsObject())
    instrument.push_back(ReadLayer(content));
  else
    for (const Json& layer : content.Items()) instrument.push_back(ReadLayer(layer));
  return instrument;
}

// False means that the name is not one of these and is left to the caller; a known name with a bad
// value raises an error instead.
bool SoundRecipe::ReadMember(std::string_view name, const Json& value, const SynthInstruments& library) {
  if (name == "layers") {
    layers = ReadInstrument(value);
  } else if (name == "song") {
    song = ReadSong(value);
    // Copies the instruments in use, so the recipe holds them without the library. Inserting one
    // that is already there changes nothing.
    for (const Song::Track& track : song.tracks) {
      const auto known = library.find(track.instrument);
      if (known == library.end()) value.Fail(fmt::format("no instrument is named \"{}\"", track.instrument));
      instruments.insert(*known);
    }
  } else if (name == "echo") {
    const auto& numbers = value.Items();
    if (numbers.size() != 3) value.Fail("an echo has a time, a feedback and a mix");
    echo = {Number(numbers[0], 0.001f, 2), Number(numbers[1], 0, 0.9f), Number(numbers[2], 0, 1)};
  } else if (name == "reverb") {
    reverb = Number(value, 0, 1);
  } else if (name == "loop") {
    // 0 can't be written, as it stands for a sound that plays once.
    loop = Number(value, 0.05f, 60);
  } else if (name == "loudness") {
    loudness = Number(value, -60, -6);
  } else {
    return false;
  }
  return true;
}

}  // namespace engine
