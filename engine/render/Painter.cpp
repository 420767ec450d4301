#include "engine/render/Painter.h"

#include <epoxy/gl.h>

#include <stdexcept>

#include "engine/object/Scratch.h"
#include "engine/render/Atlas.h"
#include "engine/render/Shaders.h"
#include "engine/render/Text.h"
#include "engine/render/Window.h"

namespace engine {
namespace {

struct FlatCorner {
  Vector3 position;
  float u, v, page;
  Color color;
  Color32 added, outline;
};

struct BodyCorner {
  Vector3 position, normal;
  Vector2 coordinate;
  Color32 color;
};

struct GatheredCorner {
  Vector3 position, normal;
  Color32 color, emissionLit;
};

unsigned Compile(const char* vertex, const char* fragment, const char* definitions = "") {
  const unsigned program = glCreateProgram();
  const std::pair<GLenum, const char*> stages[] = {{GL_VERTEX_SHADER, vertex}, {GL_FRAGMENT_SHADER, fragment}};
  for (const auto& [kind, source] : stages) {
    const unsigned shader = glCreateShader(kind);
    const char* parts[] = {"#version 300 es\n", definitions, source};
    glShaderSource(shader, int(std::size(parts)), parts, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    glDeleteShader(shader);
  }
  glLinkProgram(program);
  int isLinked = 0;
  glGetProgramiv(program, GL_LINK_STATUS, &isLinked);
  if (!isLinked) {
    char log[1024] = "";
    glGetProgramInfoLog(program, sizeof log, nullptr, log);
    throw std::runtime_error(fmt::format("The graphics card refuses to draw: {}", log));
  }
  return program;
}

void Switch(GLenum ability, bool isOn) {
  if (isOn)
    glEnable(ability);
  else
    glDisable(ability);
}

/// Left, bottom, width and height of a part of the picture, in the window's whole pixels.
std::array<int, 4> InWindow(const Window& window, const Rect& pixels) {
  const Vector2 corner = window.PictureToWindow(pixels.Min()), size = pixels.Size() * window.pictureScale;
  return {int(std::lround(corner.x)), int(std::lround(corner.y)), std::max(0, int(std::lround(size.x))),
          std::max(0, int(std::lround(size.y)))};
}

}  // namespace

bool View::MaySee(const Vector3& point, float distance) const {
  const float* m = worldToClip.m;
  for (const int axis : {0, 1})
    for (const float side : {-1.0f, 1.0f}) {
      const Vector3 inwards(m[3] + side * m[axis], m[7] + side * m[4 + axis], m[11] + side * m[8 + axis]);
      if (Dot(inwards, point) + m[15] + side * m[12 + axis] < -distance * inwards.Length()) return false;
    }
  return true;
}

View View::Screen(const Vector2& size) {
  View view;
  view.worldToClip = {{2 / size.x, 0, 0, 0, 0, 2 / size.y, 0, 0, 0, 0, 0.0001f, 0, -1, -1, 0, 1}};
  view.pixels = {{0, 0}, size};
  view.clearsDepth = false;
  return view;
}

struct Painter::Inside {
  struct Body {
    unsigned array = 0, corners = 0, indices = 0;
    std::vector<std::pair<size_t, int>> parts;  // first index, count
    uint64_t version = 0, lastFrame = 0;
  };
  struct Texture {
    unsigned name = 0;
    uint64_t lastFrame = 0;
    size_t bytes = 0;
  };

  explicit Inside(Window& window) : window(window) {}

  Window& window;
  Atlas atlas{[this] { Flush(); }};
  Counts counts;
  uint64_t frame = 0;
  bool isHalfBuilt = false;  // this frame lacks letters or panels
  float missingArea = 0;     // of pictures, in pixels
  int framesHeld = 0;        // and not shown

  View view;
  Matrix4 transform;
  float fade = 1;
  std::optional<Rect> clip;
  bool isDepthTested = false;
  Color ground;                 // that the whole window was cleared to
  std::optional<Rect> painted;  // since then; nothing outside was
  int nearness = 0;             // of the picture that is painted now
  Lighting lighting;
  bool isLightSet = false;

  unsigned flatProgram = 0, outlinedProgram = 0, bodyProgram = 0;
  unsigned flatArray = 0, flatCorners = 0, flatIndices = 0;
  std::vector<FlatCorner> corners;
  std::vector<uint32_t> indices;
  bool isOutlined = false;  // what waits there

  unsigned gatheredArray = 0, gatheredCorners = 0, gatheredIndices = 0;
  std::vector<GatheredCorner> gathered;
  std::vector<uint32_t> cornersOfGathered;
  bool isInShadows = false;

  std::unordered_map<uint64_t, Body> bodies;
  std::unordered_map<uint64_t, Texture> textures;
  std::unordered_map<const char*, int> uniforms;  // by the literal itself
  unsigned white = 0;
  unsigned shadowProgram = 0, shadowMap = 0, shadowFrame = 0;
  int shadowUniform = 0, screenFrame = 0;
  Matrix4 toShadow;

  int Uniform(const char* name) {
    const auto found = uniforms.find(name);
    return found != uniforms.end() ? found->second : uniforms[name] = glGetUniformLocation(bodyProgram, name);
  }

  /// Lets only through what lies within the view and the clip.
  Rect Cut() const {
    Rect shown = view.pixels;
    if (clip) shown = Rect::MinMax(Max(shown.Min(), clip->Min()), Min(shown.Max(), clip->Max()));
    const auto [x, y, width, height] = InWindow(window, shown);
    glScissor(x, y, width, height);
    return shown;
  }

  /// To clear the whole window costs nothing, but a part of it as much as a picture that covers it. So a part keeps the
  /// window's colour where nothing is painted yet, and its bodies come nearer than earlier ones instead of clearing
  /// them.
  void Clear(bool isWhole) {
    constexpr int nearest = 3;  // beyond that, depths get too coarse
    unsigned cleared = 0;
    if (view.clearsDepth) {
      if (isWhole || nearness == nearest) cleared |= GL_DEPTH_BUFFER_BIT;
      nearness = isWhole ? 0 : std::min(nearness + 1, nearest);
    }
    if (const auto& color = view.background;
        color && (isWhole || *color != ground || (painted && painted->Overlaps(view.pixels)))) {
      cleared |= GL_COLOR_BUFFER_BIT;
      glClearColor(color->r, color->g, color->b, 1);
      if (isWhole) {
        ground = *color;
        painted.reset();
      }
    }
    glDepthMask(true);
    if (cleared) glClear(cleared);
    glDepthRangef(std::pow(0.125f, float(nearness + 1)), std::pow(0.125f, float(nearness)));
  }

  void Flush() {
    if (indices.empty()) return;
    const unsigned program = isOutlined ? outlinedProgram : flatProgram;
    glUseProgram(program);
    glUniformMatrix4fv(glGetUniformLocation(program, "worldToClip"), 1, false, view.worldToClip.m);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, atlas.Texture());
    glBindVertexArray(flatArray);
    glBindBuffer(GL_ARRAY_BUFFER, flatCorners);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(corners.size() * sizeof(FlatCorner)), corners.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STREAM_DRAW);
    glEnable(GL_BLEND);
    glDisable(GL_CULL_FACE);
    glDepthMask(false);
    Switch(GL_DEPTH_TEST, isDepthTested);
    glDrawElements(GL_TRIANGLES, GLsizei(indices.size()), GL_UNSIGNED_INT, nullptr);
    ++counts.draws;
    counts.triangles += int(indices.size() / 3);
    corners.clear();
    indices.clear();
  }

  /// Before corners are added. The few pieces with an outline go by themselves: each of their dots costs nine.
  void SetOutlined(bool isWanted) {
    if (isWanted == isOutlined) return;
    Flush();
    isOutlined = isWanted;
  }

  /// A rectangle of the current transform. `part` in shares of a page, y down.
  void AddRectangle(const Rect& at, const Rect& part, float page, const Tint& tint, const Color& color) {
    const Vector3 origin = transform.TransformPoint({at.x, at.y});
    const Vector3 x = transform.TransformVector({at.width, 0}), y = transform.TransformVector({0, at.height});
    AddQuad(origin, x, y, part, page, tint, color);
  }

  void AddQuad(const Vector3& origin, const Vector3& x, const Vector3& y, const Rect& part, float page,
               const Tint& tint, const Color& color) {
    const Color faded = color.WithAlpha(color.a * fade);
    if (faded.a <= 0) return;
    SetOutlined(tint.outline.a > 0);
    const Color32 added = tint.added.WithAlpha(tint.glow), outline = tint.outline;
    const uint32_t first = uint32_t(corners.size());
    const float left = part.x, right = part.x + part.width, top = part.y, bottom = part.y + part.height;
    corners.push_back({origin, left, bottom, page, faded, added, outline});
    corners.push_back({origin + y, left, top, page, faded, added, outline});
    corners.push_back({origin + x + y, right, top, page, faded, added, outline});
    corners.push_back({origin + x, right, bottom, page, faded, added, outline});
    indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
  }

  unsigned FindTexture(const Drawing* drawing) {
    if (!drawing || drawing->IsEmpty()) return white;
    Texture& texture = textures[drawing->id];
    texture.lastFrame = frame;
    if (texture.name) return texture.name;
    const float longest = std::max(drawing->size.x, drawing->size.y);
    const float scale = std::exp2(std::ceil(std::log2(Clamp(longest, 64.0f, 1024.0f)))) / longest;
    const Picture picture = drawing->Paint(std::max(1, int(std::lround(drawing->size.x * scale))),
                                           std::max(1, int(std::lround(drawing->size.y * scale))));
    if (picture.IsEmpty()) return white;
    texture.bytes = picture.bytes.size() * 4 / 3;  // with its smaller levels
    return texture.name = MakeTexture(picture);
  }

  static unsigned MakeTexture(const Picture& picture) {
    std::vector<uint8_t> bytes(picture.bytes.size());
    const size_t row = size_t(picture.width) * 4;
    for (int y = 0; y < picture.height; ++y)  // the first row is the lowest, as texture coordinates count
      for (size_t x = 0; x < row; x += 4) {
        const uint8_t* from = &picture.bytes[size_t(picture.height - 1 - y) * row + x];
        uint8_t* to = &bytes[y * row + x];
        for (int i = 0; i < 3; ++i) to[i] = uint8_t(from[i] * from[3] / 255);
        to[3] = from[3];
      }
    unsigned name = 0;
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D, name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, picture.width, picture.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, bytes.data());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glGenerateMipmap(GL_TEXTURE_2D);
    return name;
  }

  Body& FindBody(const MeshData& mesh, uint64_t id, uint64_t version) {
    Body& body = bodies[id];
    body.lastFrame = frame;
    if (body.array && body.version == version) return body;
    body.version = version;
    if (!body.array) {
      glGenVertexArrays(1, &body.array);
      glGenBuffers(1, &body.corners);
      glGenBuffers(1, &body.indices);
    }
    std::vector<BodyCorner> data(mesh.vertices.size());
    for (size_t i = 0; i < data.size(); ++i) {
      data[i].position = mesh.vertices[i];
      data[i].normal = i < mesh.normals.size() ? mesh.normals[i] : Vector3::Up();
      if (i < mesh.coordinates.size()) data[i].coordinate = mesh.coordinates[i];
      data[i].color = i < mesh.colors.size() ? mesh.colors[i] : Color::White();
    }
    std::vector<int> all;
    body.parts.clear();
    const bool isSound = mesh.IsSound();
    for (const auto& part : mesh.parts) {
      body.parts.emplace_back(all.size(), isSound ? int(part.size()) : 0);
      all.insert(all.end(), part.begin(), part.end());
    }
    glBindVertexArray(body.array);
    glBindBuffer(GL_ARRAY_BUFFER, body.corners);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(data.size() * sizeof(BodyCorner)), data.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, body.indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(all.size() * 4), all.data(), GL_STATIC_DRAW);
    const auto attribute = [](int index, int count, GLenum type, bool isShare, size_t offset) {
      glEnableVertexAttribArray(index);
      glVertexAttribPointer(index, count, type, isShare, sizeof(BodyCorner), reinterpret_cast<void*>(offset));
    };
    attribute(0, 3, GL_FLOAT, false, offsetof(BodyCorner, position));
    attribute(1, 3, GL_FLOAT, false, offsetof(BodyCorner, normal));
    attribute(2, 2, GL_FLOAT, false, offsetof(BodyCorner, coordinate));
    attribute(3, 4, GL_UNSIGNED_BYTE, true, offsetof(BodyCorner, color));
    return body;
  }

  void UseBodyProgram() {
    glUseProgram(bodyProgram);
    if (isLightSet) return;
    isLightSet = true;
    const auto set = [&](const char* name, const Color& c) { glUniform3f(Uniform(name), c.r, c.g, c.b); };
    set("sky", lighting.sky);
    set("ground", lighting.ground);
    set("sun", lighting.sun);
    const Vector3 direction = lighting.sunDirection.Normalized();
    glUniform3f(Uniform("sunDirection"), direction.x, direction.y, direction.z);
    float places[8][4] = {}, colors[8][3] = {};
    const int count = int(std::min<size_t>(8, lighting.points.size()));
    for (int i = 0; i < count; ++i) {
      const PointLight& light = lighting.points[i];
      const float place[] = {light.position.x, light.position.y, light.position.z, std::max(0.01f, light.range)};
      const float color[] = {light.color.r, light.color.g, light.color.b};
      std::copy_n(place, 4, places[i]);
      std::copy_n(color, 3, colors[i]);
    }
    glUniform1i(Uniform("pointCount"), count);
    glUniform4fv(Uniform("pointPlaces"), 8, places[0]);
    glUniform3fv(Uniform("pointColors"), 8, colors[0]);
    glUniformMatrix4fv(Uniform("worldToClip"), 1, false, view.worldToClip.m);
    glUniformMatrix4fv(Uniform("toShadow"), 1, false, toShadow.m);
    glUniform1i(Uniform("hasShadows"), lighting.hasShadows);
  }

  void UseSurface(const Matrix4& toWorld, const Surface& surface) {
    UseBodyProgram();
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, FindTexture(surface.texture));
    glUniformMatrix4fv(Uniform("toWorld"), 1, false, toWorld.m);
    const Matrix4 normals = toWorld.Inverse().Transposed();
    glUniformMatrix4fv(Uniform("normalToWorld"), 1, false, normals.m);
    const Color c = surface.color.WithAlpha(surface.color.a * fade), e = surface.emission;
    glUniform4f(Uniform("color"), c.r, c.g, c.b, c.a);
    glUniform4f(Uniform("emission"), e.r, e.g, e.b, e.a);
    glUniform4f(Uniform("offsetScale"), surface.textureOffset.x, surface.textureOffset.y, surface.textureScale.x,
                surface.textureScale.y);
    glUniform1f(Uniform("lit"), surface.isLit);
    glUniform1f(Uniform("glow"), surface.glow);
    const bool isSolid = !surface.isSeeThrough && c.a >= 1 && surface.glow == 0;
    Switch(GL_BLEND, !isSolid);
    glDepthMask(isSolid);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glEnable(GL_CULL_FACE);
  }

  void DrawPart(const Body& body, size_t part, const Matrix4& toWorld) {
    if (part >= body.parts.size() || body.parts[part].second == 0) return;
    glBindVertexArray(body.array);
    // A mirrored body turns its triangles round.
    const Vector3 x(toWorld.m[0], toWorld.m[1], toWorld.m[2]), y(toWorld.m[4], toWorld.m[5], toWorld.m[6]);
    const Vector3 z(toWorld.m[8], toWorld.m[9], toWorld.m[10]);
    glFrontFace(Dot(Cross(x, y), z) < 0 ? GL_CCW : GL_CW);
    glDrawElements(GL_TRIANGLES, body.parts[part].second, GL_UNSIGNED_INT,
                   reinterpret_cast<void*>(body.parts[part].first * 4));
    ++counts.draws;
    counts.triangles += body.parts[part].second / 3;
  }

  void Forget(uint64_t age) {
    std::erase_if(bodies, [&](auto& entry) {
      const Body& body = entry.second;
      if (frame - body.lastFrame < age) return false;
      glDeleteVertexArrays(1, &body.array);
      glDeleteBuffers(1, &body.corners);
      glDeleteBuffers(1, &body.indices);
      return true;
    });
    std::erase_if(textures, [&](auto& entry) {
      if (frame - entry.second.lastFrame < age) return false;
      glDeleteTextures(1, &entry.second.name);
      return true;
    });
  }
};

Painter::Painter(Window& window) {
  window.MakeCurrent();
  _in = std::make_unique<Inside>(window);
  _in->flatProgram = Compile(FlatVertex, FlatFragment);
  _in->outlinedProgram = Compile(FlatVertex, FlatFragment, "#define OUTLINED\n");
  _in->bodyProgram = Compile(BodyVertex, BodyFragment);
  glGenVertexArrays(1, &_in->flatArray);
  glGenBuffers(1, &_in->flatCorners);
  glGenBuffers(1, &_in->flatIndices);
  glBindVertexArray(_in->flatArray);
  glBindBuffer(GL_ARRAY_BUFFER, _in->flatCorners);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _in->flatIndices);
  const auto attribute = [](int index, int count, GLenum type, bool isShare, size_t offset) {
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, count, type, isShare, sizeof(FlatCorner), reinterpret_cast<void*>(offset));
  };
  attribute(0, 3, GL_FLOAT, false, offsetof(FlatCorner, position));
  attribute(1, 3, GL_FLOAT, false, offsetof(FlatCorner, u));
  attribute(2, 4, GL_FLOAT, false, offsetof(FlatCorner, color));
  attribute(3, 4, GL_UNSIGNED_BYTE, true, offsetof(FlatCorner, added));
  attribute(4, 4, GL_UNSIGNED_BYTE, true, offsetof(FlatCorner, outline));
  glUseProgram(_in->bodyProgram);
  glUniform1i(_in->Uniform("shadows"), 1);
  _in->shadowProgram = Compile(ShadowVertex, ShadowFragment);
  _in->shadowUniform = glGetUniformLocation(_in->shadowProgram, "toClip");
  glGenTextures(1, &_in->shadowMap);
  glActiveTexture(GL_TEXTURE1);
  glBindTexture(GL_TEXTURE_2D, _in->shadowMap);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, ShadowSize, ShadowSize);
  for (const auto filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
    glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  glActiveTexture(GL_TEXTURE0);
  glGenFramebuffers(1, &_in->shadowFrame);
  glGenVertexArrays(1, &_in->gatheredArray);
  glGenBuffers(1, &_in->gatheredCorners);
  glGenBuffers(1, &_in->gatheredIndices);
  glBindVertexArray(_in->gatheredArray);
  glBindBuffer(GL_ARRAY_BUFFER, _in->gatheredCorners);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _in->gatheredIndices);
  const auto gathered = [](int index, int count, GLenum type, bool isShare, size_t offset) {
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, count, type, isShare, sizeof(GatheredCorner), reinterpret_cast<void*>(offset));
  };
  gathered(0, 3, GL_FLOAT, false, offsetof(GatheredCorner, position));
  gathered(1, 3, GL_FLOAT, false, offsetof(GatheredCorner, normal));
  gathered(3, 4, GL_UNSIGNED_BYTE, true, offsetof(GatheredCorner, color));
  gathered(4, 4, GL_UNSIGNED_BYTE, true, offsetof(GatheredCorner, emissionLit));
  Picture white(1, 1);
  std::fill(white.bytes.begin(), white.bytes.end(), 255);
  _in->white = Inside::MakeTexture(white);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

Painter::~Painter() {
  _in->window.MakeCurrent();
  _in->Forget(0);
  glDeleteTextures(1, &_in->white);
  glDeleteTextures(1, &_in->shadowMap);
  glDeleteVertexArrays(1, &_in->gatheredArray);
  glDeleteBuffers(1, &_in->gatheredCorners);
  glDeleteBuffers(1, &_in->gatheredIndices);
  glDeleteFramebuffers(1, &_in->shadowFrame);
  glDeleteProgram(_in->shadowProgram);
  glDeleteVertexArrays(1, &_in->flatArray);
  glDeleteBuffers(1, &_in->flatCorners);
  glDeleteBuffers(1, &_in->flatIndices);
  glDeleteProgram(_in->flatProgram);
  glDeleteProgram(_in->outlinedProgram);
  glDeleteProgram(_in->bodyProgram);
}

Vector2 Painter::ScreenSize() const { return _in->window.Size(); }

void Painter::Forget() {
  _in->window.MakeCurrent();
  _in->atlas.BeginScene();
  _in->Forget(0);
}

void Painter::SkipFrame() { _in->atlas.SkipFrame(); }

void Painter::SetHurried(bool isHurried) { _in->atlas.SetHurried(isHurried); }

size_t Painter::TextureBytes() const {
  size_t bytes = _in->atlas.Bytes() + size_t(ShadowSize) * ShadowSize * 4;
  for (const auto& [id, texture] : _in->textures) bytes += texture.bytes;
  return bytes;
}

void Painter::Begin() {
  _in->window.MakeCurrent();
  _in->counts = {};
  ++_in->frame;
  _in->atlas.BeginFrame();
  _in->isHalfBuilt = false;
  _in->missingArea = 0;
  if (_in->frame % 600 == 0) _in->Forget(600);
  _in->clip.reset();
  _in->painted.reset();
  _in->ground = Color::Black();
  _in->nearness = 0;
  _in->transform = {};
  _in->fade = 1;
  glDisable(GL_SCISSOR_TEST);
  const Vector2Int size = _in->window.Size();
  glViewport(0, 0, size.x, size.y);
  glClearColor(0, 0, 0, 1);
  glDepthMask(true);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void Painter::End() {
  _in->Flush();
  _in->atlas.EndFrame();
  // A new screen comes whole: while its texts and panels are still being painted, the last picture stays. Play does not
  // stop for a small thing that nobody has seen yet, but a portrait or a tree would pop up.
  constexpr int longestWait = 6;        // frames
  constexpr float smallShare = 0.008f;  // of the screen: less than a face in a dialogue
  const Vector2 screen = _in->window.Size();
  const float mayBeMissing = _in->framesHeld == 0 ? smallShare * screen.x * screen.y : 0;
  const bool isWhole = !_in->isHalfBuilt && _in->missingArea <= mayBeMissing;
  _in->framesHeld = isWhole ? 0 : _in->framesHeld + 1;
  _in->window.keepsPicture = !isWhole && _in->framesHeld <= longestWait;
}

void Painter::Look(const View& view) {
  _in->Flush();
  _in->view = view;
  _in->isLightSet = false;
  const auto [x, y, width, height] = InWindow(_in->window, view.pixels);
  const Vector2Int size = _in->window.Size();
  glViewport(x, y, width, height);
  glEnable(GL_SCISSOR_TEST);
  glScissor(x, y, width, height);
  _in->Clear(x <= 0 && y <= 0 && x + width >= size.x && y + height >= size.y);
  const Rect shown = _in->Cut();
  std::optional<Rect>& painted = _in->painted;
  painted = painted ? Rect::MinMax(Min(painted->Min(), shown.Min()), Max(painted->Max(), shown.Max())) : shown;
}

void Painter::Light(const Lighting& lighting) {
  _in->lighting = lighting;
  _in->isLightSet = false;
}

void Painter::Clip(const std::optional<Rect>& pixels) {
  if (pixels == _in->clip) return;
  _in->Flush();
  _in->clip = pixels;
  _in->Cut();
}

void Painter::Transform(const Matrix4& toWorld) { _in->transform = toWorld; }
const Matrix4& Painter::Transform() const { return _in->transform; }
void Painter::Fade(float alpha) { _in->fade = alpha; }

void Painter::TestDepth(bool isTested) {
  if (isTested == _in->isDepthTested) return;
  _in->Flush();
  _in->isDepthTested = isTested;
}

float Painter::PixelsPerUnit(const Vector3& p) const {
  const float* m = _in->view.worldToClip.m;
  const float w = m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15];
  return Vector3(m[1], m[5], m[9]).Length() / std::max(0.001f, std::abs(w)) * _in->view.pixels.height / 2;
}

void Painter::DrawPicture(const Drawing& drawing, const Rect& at, const Tint& tint, const Rect& part) {
  if (at.width == 0 || at.height == 0 || part.width == 0 || part.height == 0) return;
  const Vector3 x = _in->transform.TransformVector({at.width, 0}), y = _in->transform.TransformVector({0, at.height});
  const Vector3 middle = _in->transform.TransformPoint(at.Center());
  if (tint.color.a * _in->fade <= 0 || !_in->view.MaySee(middle, (x.Length() + y.Length()) / 2)) return;
  const float perUnit = PixelsPerUnit(middle);
  const float pixels = std::max(x.Length() / std::abs(part.width),
                                y.Length() / std::abs(part.height) * drawing.size.x / std::max(1.0f, drawing.size.y)) *
                       perUnit;
  const AtlasPlace place = _in->atlas.Find(drawing, pixels, tint.recolor);
  if (place.IsEmpty()) {
    _in->missingArea += x.Length() * y.Length() * perUnit * perUnit;
    return;
  }
  Rect from(place.part.x + part.x * place.part.width, place.part.y + (1 - part.y - part.height) * place.part.height,
            part.width * place.part.width, part.height * place.part.height);
  Rect to = at;
  const bool isWhole = part == Rect(0, 0, 1, 1);
  if (isWhole) {
    const Rect& inked = place.inked;
    if (inked.width <= 0) return;
    from = {from.x + inked.x * from.width, from.y + inked.y * from.height, inked.width * from.width,
            inked.height * from.height};
    to = {at.x + inked.x * at.width, at.y + (1 - inked.y - inked.height) * at.height, inked.width * at.width,
          inked.height * at.height};
  }
  if (tint.outline.a > 0 || isWhole) {  // the rim holds the outline and the last half dot of the edge
    const float rim = tint.outline.a > 0 ? Atlas::OutlineRoom : 0.5f;
    const Vector2 more(rim * place.dot / from.width * to.width, rim * place.dot / from.height * to.height);
    to = Rect::MinMax(to.Min() - more, to.Max() + more);
    const Vector2 dots(rim * place.dot, rim * place.dot);
    from = Rect::MinMax(from.Min() - dots, from.Max() + dots);
  }
  _in->AddRectangle(to, from, place.page, tint, tint.color);
}

void Painter::DrawPanel(const Drawing& drawing, const Rect& at, const Tint& tint, float unit) {
  const Vector4& border = drawing.border;  // left, bottom, right, top
  if (border == Vector4()) return DrawPicture(drawing, at, tint);
  // Borders shrink together where there is no room for them.
  const float room = std::min({1.0f, at.width / std::max(0.001f, (border.x + border.z) * unit),
                               at.height / std::max(0.001f, (border.y + border.w) * unit)});
  const float size = unit * room;
  const AtlasPlace place = _in->atlas.Find(drawing,
                                           drawing.size.x * size * _in->transform.TransformVector({1, 0}).Length() *
                                               PixelsPerUnit(_in->transform.TransformPoint(at.Center())),
                                           tint.recolor);
  if (place.IsEmpty()) {
    _in->isHalfBuilt = true;
    return;
  }
  const float xs[] = {at.x, at.x + border.x * size, at.x + at.width - border.z * size, at.x + at.width};
  const float ys[] = {at.y, at.y + border.y * size, at.y + at.height - border.w * size, at.y + at.height};
  const float us[] = {0, border.x / drawing.size.x, 1 - border.z / drawing.size.x, 1};
  const float vs[] = {0, border.y / drawing.size.y, 1 - border.w / drawing.size.y, 1};
  const Rect& hole = place.hole;
  const bool isHollow = tint.outline.a <= 0 && hole.x <= us[1] && hole.Max().x >= us[2] && hole.y <= 1 - vs[2] &&
                        hole.Max().y >= 1 - vs[1];
  for (int column = 0; column < 3; ++column)
    for (int row = 0; row < 3; ++row) {
      Rect to(xs[column], ys[row], xs[column + 1] - xs[column], ys[row + 1] - ys[row]);
      Rect part(us[column], 1 - vs[row + 1], us[column + 1] - us[column], vs[row + 1] - vs[row]);
      if (to.width <= 0 || to.height <= 0 || (isHollow && column == 1 && row == 1)) continue;
      if (isHollow && (column == 1 || row == 1)) {  // a frame's sides are no wider than their ink
        const Rect whole = part;
        if (column == 0) part.width = hole.x - part.x;
        if (column == 2) part = Rect::MinMax({hole.Max().x, part.y}, part.Max());
        if (row == 0) part = Rect::MinMax({part.x, hole.Max().y}, part.Max());
        if (row == 2) part.height = hole.y - part.y;
        const Vector2 scale(to.width / whole.width, to.height / whole.height);
        to = {to.x + (part.x - whole.x) * scale.x, to.y + (whole.Max().y - part.Max().y) * scale.y,
              part.width * scale.x, part.height * scale.y};
      }
      const Rect from(place.part.x + part.x * place.part.width, place.part.y + part.y * place.part.height,
                      part.width * place.part.width, part.height * place.part.height);
      _in->AddRectangle(to, from, place.page, tint, tint.color);
    }
}

void Painter::DrawBox(const Rect& at, const Color& color) {
  const AtlasPlace white = _in->atlas.White();
  _in->AddRectangle(at, white.part, white.page, {}, color);
}

/// `edge`: the share of the radius over which it fades.
static Picture PaintDisc(float edge) {
  constexpr int size = 64;
  Picture picture(size, size);
  for (int y = 0; y < size; ++y)
    for (int x = 0; x < size; ++x) {
      const float away = Vector2(x - (size - 1) / 2.0f, y - (size - 1) / 2.0f).Length() / (size / 2.0f);
      const float light = Clamp01((1 - away) / edge);
      uint8_t* dot = &picture.bytes[size_t(y * size + x) * 4];
      dot[0] = dot[1] = dot[2] = 255;
      dot[3] = uint8_t(light * light * (3 - 2 * light) * 255);
    }
  return picture;
}

void Painter::DrawDisc(const Rect& at, const Tint& tint) {
  const AtlasPlace disc = _in->atlas.Find(0, 1, [] { return PaintDisc(0.625f); });
  _in->AddRectangle(at, disc.part, disc.page, tint, tint.color);
}

void Painter::DrawBlob(const Rect& at, const Color& color) {
  const AtlasPlace disc = _in->atlas.Find(0, 2, [] { return PaintDisc(0.28f); });
  _in->AddRectangle(at, disc.part, disc.page, {}, color);
}

void Painter::DrawTriangles(std::span<const Vector3> points, std::span<const Color> colors, const Tint& tint,
                            const Drawing* drawing, std::span<const Vector2> coordinates) {
  AtlasPlace place = _in->atlas.White();
  if (drawing) place = _in->atlas.Find(*drawing, drawing->size.x);
  if (drawing && place.IsEmpty()) return;
  _in->SetOutlined(tint.outline.a > 0);
  const Color32 added = tint.added.WithAlpha(tint.glow), outline = tint.outline;
  for (size_t i = 0; i + 2 < points.size(); i += 3)
    for (size_t corner = i; corner < i + 3; ++corner) {
      Color color = corner < colors.size() ? colors[corner] * tint.color : tint.color;
      color.a *= _in->fade;
      Vector2 at;
      if (drawing && corner < coordinates.size()) at = coordinates[corner];
      _in->indices.push_back(uint32_t(_in->corners.size()));
      _in->corners.push_back({_in->transform.TransformPoint(points[corner]), place.part.x + at.x * place.part.width,
                              place.part.y + (drawing ? 1 - at.y : 0) * place.part.height, place.page, color, added,
                              outline});
    }
}

void Painter::DrawBand(std::span<const Vector3> points, std::span<const float> widths, std::span<const Color> colors,
                       const Tint& tint) {
  if (points.size() < 2 || widths.size() < points.size() || colors.size() < points.size()) return;
  const AtlasPlace white = _in->atlas.White();
  const Color32 added = tint.added.WithAlpha(tint.glow);
  const uint32_t first = uint32_t(_in->corners.size());
  Scratch<Vector3> world;
  world.resize(points.size());
  for (size_t i = 0; i < points.size(); ++i) world[i] = _in->transform.TransformPoint(points[i]);
  Vector3 side;
  for (size_t i = 0; i < points.size(); ++i) {
    const Vector3 way = world[std::min(i + 1, world.size() - 1)] - world[i > 0 ? i - 1 : 0];
    const Vector3 toViewer = _in->view.isOrthographic ? _in->view.forward : world[i] - _in->view.position;
    if (const Vector3 now = Cross(way, toViewer).Normalized(); now.LengthSquared() > 0) side = now;
    Color color = colors[i] * tint.color;
    color.a *= _in->fade;
    for (const float half : {-widths[i] / 2, widths[i] / 2})
      _in->corners.push_back({world[i] + side * half, white.part.x, white.part.y, white.page, color, added, {}});
    if (i == 0) continue;
    const uint32_t at = first + uint32_t(i) * 2;
    _in->indices.insert(_in->indices.end(), {at - 2, at - 1, at, at - 1, at + 1, at});
  }
}

/// Small letters are painted at just their size. Large ones come in steps, or a text that grows would be painted anew
/// in each frame.
static int LetterPixels(float seen) {
  const int pixels = Clamp(int(std::lround(seen)), 6, 200);
  const int step = pixels <= 40 ? 1 : pixels <= 64 ? 4 : pixels <= 128 ? 8 : 25;
  return (pixels + step - 1) / step * step;
}

void Painter::DrawText(const TextLayout& text, const Vector2& at, const Tint& tint) {
  const Vector3 origin = _in->transform.TransformPoint(at);
  const float perUnit = PixelsPerUnit(origin) * _in->transform.TransformVector({0, 1}).Length();
  for (const TextBox& box : text.boxes) {
    const AtlasPlace white = _in->atlas.White();
    _in->AddRectangle({at + box.area.Min(), box.area.Size()}, white.part, white.page, {}, box.color * tint.color);
  }
  for (const bool isOutline : {true, false}) {
    if (isOutline && tint.outline.a <= 0) continue;
    for (const TextGlyph& glyph : text.glyphs) {
      const Color color = isOutline ? tint.outline : glyph.color * tint.color;
      if (glyph.drawing) {
        if (isOutline) continue;
        const Color own = tint.color.WithAlpha(tint.color.a * glyph.color.a);
        DrawPicture(*glyph.drawing, {at + glyph.position, glyph.size}, Tint{Color::White().WithAlpha(own.a)});
        continue;
      }
      const int pixels = LetterPixels(glyph.fontSize * perUnit);
      const int outline = isOutline ? std::max(1, int(std::lround(pixels * 0.09f))) : 0;
      const auto [place, corner, painted] = _in->atlas.FindLetter({glyph.face, glyph.code, pixels, outline});
      if (painted == 0) _in->isHalfBuilt = true;
      if (place.IsEmpty()) continue;
      const float size = glyph.fontSize / painted;  // units a dot
      const float width = place.part.width / place.dot * size, height = place.part.height / place.dot * size;
      const Vector2 baseline = at + glyph.position;
      _in->AddRectangle({baseline.x + corner.x * size, baseline.y + corner.y * size - height, width, height},
                        place.part, place.page, {}, color);
    }
  }
}

void Painter::BeginShadows(const View& view) {
  _in->Flush();
  _in->toShadow = view.worldToClip;
  _in->isInShadows = true;
  glDepthRangef(0, 1);
  glGetIntegerv(GL_FRAMEBUFFER_BINDING, &_in->screenFrame);
  glBindFramebuffer(GL_FRAMEBUFFER, _in->shadowFrame);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _in->shadowMap, 0);
  glDisable(GL_SCISSOR_TEST);
  glViewport(0, 0, ShadowSize, ShadowSize);
  glDepthMask(true);
  glClear(GL_DEPTH_BUFFER_BIT);
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_LEQUAL);
  glDisable(GL_CULL_FACE);
  glDisable(GL_BLEND);
}

void Painter::DrawShadow(const MeshData& mesh, uint64_t id, uint64_t version, int part, const Matrix4& toWorld) {
  const Inside::Body& body = _in->FindBody(mesh, id, version);
  glUseProgram(_in->shadowProgram);
  glUniformMatrix4fv(_in->shadowUniform, 1, false, (_in->toShadow * toWorld).m);
  _in->DrawPart(body, size_t(part), toWorld);
}

void Painter::EndShadows() {
  glBindFramebuffer(GL_FRAMEBUFFER, unsigned(_in->screenFrame));
  _in->isInShadows = false;
}

bool Painter::Gather(const MeshData& mesh, int part, const Matrix4& toWorld, const Surface& surface) {
  constexpr size_t most = 1500;  // corners; sending larger ones each frame costs more than a call of their own
  const Color &c = surface.color, &e = surface.emission;
  if (surface.texture || surface.isSeeThrough || surface.glow > 0 || c.a < 1 || part < 0 ||
      part >= int(mesh.parts.size()) || mesh.parts[size_t(part)].size() > most || mesh.vertices.size() > most ||
      mesh.normals.size() != mesh.vertices.size() || std::max({c.r, c.g, c.b, e.r, e.g, e.b}) > 1 || !mesh.IsSound())
    return false;
  const Matrix4 normals = toWorld.Inverse().Transposed();
  const Vector3 x = toWorld.TransformVector(Vector3::Right()), y = toWorld.TransformVector(Vector3::Up());
  const bool isMirrored = Dot(Cross(x, y), toWorld.TransformVector(Vector3::Forward())) < 0;
  const Color32 emission = e.WithAlpha(surface.isLit), plain = c;
  const uint32_t first = uint32_t(_in->gathered.size());
  for (size_t i = 0; i < mesh.vertices.size(); ++i)
    _in->gathered.push_back({toWorld.TransformPoint(mesh.vertices[i]), normals.TransformVector(mesh.normals[i]),
                             i < mesh.colors.size() ? Color32(mesh.colors[i] * c) : plain, emission});
  const std::vector<int>& corners = mesh.parts[size_t(part)];
  for (size_t i = 0; i + 2 < corners.size(); i += 3)
    for (const int corner : {0, isMirrored ? 2 : 1, isMirrored ? 1 : 2})
      _in->cornersOfGathered.push_back(first + uint32_t(corners[i + size_t(corner)]));
  return true;
}

void Painter::DrawGathered() {
  _in->Flush();
  std::vector<uint32_t>& corners = _in->cornersOfGathered;
  if (corners.empty()) return;
  glBindVertexArray(_in->gatheredArray);
  glBindBuffer(GL_ARRAY_BUFFER, _in->gatheredCorners);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(_in->gathered.size() * sizeof(GatheredCorner)), _in->gathered.data(),
               GL_STREAM_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(corners.size() * 4), corners.data(), GL_STREAM_DRAW);
  if (_in->isInShadows) {
    glUseProgram(_in->shadowProgram);
    glUniformMatrix4fv(_in->shadowUniform, 1, false, _in->toShadow.m);
  } else {
    _in->UseSurface({}, {});
  }
  glFrontFace(GL_CW);
  glDrawElements(GL_TRIANGLES, GLsizei(corners.size()), GL_UNSIGNED_INT, nullptr);
  ++_in->counts.draws;
  _in->counts.triangles += int(corners.size() / 3);
  _in->gathered.clear();
  corners.clear();
}

void Painter::DrawMesh(const MeshData& mesh, uint64_t id, uint64_t version, int part, const Matrix4& toWorld,
                       const Surface& surface) {
  _in->Flush();
  Inside::Body& body = _in->FindBody(mesh, id, version);
  _in->UseSurface(toWorld, surface);
  _in->DrawPart(body, size_t(part), toWorld);
}

const Painter::Counts& Painter::GetCounts() const { return _in->counts; }

}  // namespace engine
