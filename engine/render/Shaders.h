// What the graphics card runs for Painter. Without one the processor does, and takes both ways of every "if": what only
// some pictures need stands in an "#ifdef", and gets a program of its own.
#pragma once

namespace engine {

inline constexpr const char* FlatVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 place;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 added;
layout(location = 4) in vec4 outline;
uniform mat4 worldToClip;
out vec3 atPlace;
out vec4 atColor;
out vec4 atAdded;
out vec4 atOutline;
void main() {
  gl_Position = worldToClip * vec4(position, 1.0);
  atPlace = place;
  atColor = color;
  atAdded = added;
  atOutline = outline;
})";

inline constexpr const char* FlatFragment = R"(
precision highp float;
precision highp sampler2DArray;
in vec3 atPlace;
in vec4 atColor;
in vec4 atAdded;
in vec4 atOutline;
uniform sampler2DArray pages;
out vec4 result;
void main() {
  vec4 dot = texture(pages, atPlace);
  vec4 light = vec4(dot.rgb * atColor.rgb + atAdded.rgb * dot.a, dot.a);
#ifdef OUTLINED
  float near = 0.0;
  const float reach = 2.6 / 2048.0;
  for (int i = 0; i < 8; ++i) {
    float angle = float(i) * 0.7853982;
    near = max(near, texture(pages, atPlace + vec3(cos(angle), sin(angle), 0.0) * reach).a);
  }
  light += vec4(atOutline.rgb, 1.0) * atOutline.a * near * (1.0 - dot.a);
#endif
  result = vec4(light.rgb, light.a * (1.0 - atAdded.a)) * atColor.a;
})";

inline constexpr const char* BodyVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 coordinate;
layout(location = 3) in vec4 color;
layout(location = 4) in vec4 emissionLit;  // of gathered bodies; (0, 0, 0, 1) for others
uniform mat4 toWorld;
uniform mat4 worldToClip;
uniform vec4 offsetScale;
uniform mat4 normalToWorld;
out vec3 atWorld;
out vec3 atNormal;
out vec2 atCoordinate;
out vec4 atColor;
out vec4 atEmissionLit;
void main() {
  atEmissionLit = emissionLit;
  vec4 world = toWorld * vec4(position, 1.0);
  atWorld = world.xyz;
  atNormal = (normalToWorld * vec4(normal, 0.0)).xyz;
  atCoordinate = coordinate * offsetScale.zw + offsetScale.xy;
  atColor = color;
  gl_Position = worldToClip * world;
})";

inline constexpr const char* BodyFragment = R"(
precision highp float;
precision highp sampler2DShadow;
in vec3 atWorld;
in vec3 atNormal;
in vec2 atCoordinate;
in vec4 atColor;
in vec4 atEmissionLit;
uniform vec4 color;
uniform vec4 emission;
uniform sampler2D picture;
uniform vec3 sky;
uniform vec3 ground;
uniform vec3 sun;
uniform vec3 sunDirection;
uniform int pointCount;
uniform vec4 pointPlaces[8];
uniform vec3 pointColors[8];
uniform float lit;
uniform float glow;
uniform mat4 toShadow;
uniform bool hasShadows;
uniform sampler2DShadow shadows;
out vec4 result;

// How much of the sun reaches the place: the middle of four soft samples.
float sunShare(vec3 normal) {
  if (!hasShadows) return 1.0;
  vec3 at = (toShadow * vec4(atWorld + normal * 0.04, 1.0)).xyz * 0.5 + 0.5;
  if (any(lessThan(at, vec3(0.0))) || any(greaterThan(at, vec3(1.0)))) return 1.0;
  float reach = 0.9 / float(textureSize(shadows, 0).x);
  float share = 0.0;
  for (int i = 0; i < 4; ++i)
    share += texture(shadows, at + vec3(i < 2 ? -reach : reach, (i & 1) == 0 ? -reach : reach, -0.0012));
  return share * 0.25;
}

void main() {
  vec3 normal = normalize(atNormal);
  vec4 own = texture(picture, atCoordinate) * vec4(atColor.rgb * atColor.a, atColor.a) * vec4(color.rgb * color.a, color.a);
  vec3 light = mix(ground, sky, normal.y * 0.5 + 0.5) + sun * max(0.0, -dot(normal, sunDirection)) * sunShare(normal);
  for (int i = 0; i < pointCount; ++i) {
    vec3 way = pointPlaces[i].xyz - atWorld;
    float far = min(1.0, length(way) / pointPlaces[i].w);
    light += pointColors[i] * (max(0.0, dot(normal, normalize(way))) * 0.8 + 0.2) * (1.0 - far) * (1.0 - far);
  }
  result = vec4(own.rgb * mix(vec3(1.0), light, lit * atEmissionLit.a) + (emission.rgb + atEmissionLit.rgb) * own.a, own.a * (1.0 - glow));
})";

inline constexpr const char* ShadowVertex = R"(
layout(location = 0) in vec3 position;
uniform mat4 toClip;
void main() { gl_Position = toClip * vec4(position, 1.0); })";

inline constexpr const char* ShadowFragment = R"(
void main() {})";

}  // namespace engine
