#include <gtest/gtest.h>

#include <limits>

#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/math/Gradient.h"
#include "engine/math/Matrix.h"
#include "engine/math/Noise.h"
#include "engine/math/Random.h"
#include "engine/math/Rect.h"

namespace engine {
namespace {

#define EXPECT_NEAR_VECTOR(a, b) EXPECT_LT(Distance(a, b), 1e-4f) << (a).x << " " << (a).y << " " << (a).z

constexpr float NotANumber = std::numeric_limits<float>::quiet_NaN();

TEST(Scalar, BecomesInt) {
  const struct {
    float value;
    int cut, floor, ceiling, round;
  } cases[] = {{2.5f, 2, 2, 3, 2},
               {3.5f, 3, 3, 4, 4},
               {-2.5f, -2, -3, -2, -2},
               {-0.5f, 0, -1, 0, 0},
               {NotANumber, 0, 0, 0, 0},
               {1e20f, INT32_MAX, INT32_MAX, INT32_MAX, INT32_MAX},
               {-1e20f, INT32_MIN, INT32_MIN, INT32_MIN, INT32_MIN}};
  for (const auto& row : cases) {
    EXPECT_EQ(ToInt(row.value), row.cut) << row.value;
    EXPECT_EQ(FloorToInt(row.value), row.floor) << row.value;
    EXPECT_EQ(CeilToInt(row.value), row.ceiling) << row.value;
    EXPECT_EQ(RoundToInt(row.value), row.round) << row.value;
  }
}

TEST(Scalar, StaysInItsLimits) {
  EXPECT_EQ(Clamp(5, 3, 1), 3);
  EXPECT_EQ(Clamp(0.5f, 3, 1), 1);
  EXPECT_EQ(Lerp(2, 4, 7), 4);
  EXPECT_EQ(MoveTowards(0, -10, 3), -3);
  EXPECT_EQ(MoveTowards(9, 10, 3), 10);
  EXPECT_FLOAT_EQ(DeltaAngle(350, 10), 20);
  EXPECT_FLOAT_EQ(DeltaAngle(10, 350), -20);
  EXPECT_FLOAT_EQ(Repeat(-1, 5), 4);
  EXPECT_FLOAT_EQ(PingPong(6, 5), 4);
}

TEST(Vector, ComparesAndNormalises) {
  EXPECT_EQ(Vector3(1, 2, 3), Vector3(1, 2, 3.000005f));
  EXPECT_NE(Vector3(1, 2, 3), Vector3(1, 2, 3.00002f));
  EXPECT_NE(Vector3(NotANumber, 0, 0), Vector3(NotANumber, 0, 0));
  EXPECT_EQ(Vector3(0.9e-5f, 0, 0).Normalized().x, 0);
  EXPECT_EQ(Vector3(2e-5f, 0, 0).Normalized().x, 1);
  EXPECT_EQ(Cross(Vector3::Right(), Vector3::Up()), Vector3::Forward());
  EXPECT_FLOAT_EQ(Angle(Vector3::Up(), Vector3(0, -2, 0)), 180);
}

TEST(Quaternion, TurnsTheRightWay) {
  EXPECT_NEAR_VECTOR(Quaternion::Euler(0, 90, 0) * Vector3::Forward(), Vector3::Right());
  EXPECT_NEAR_VECTOR(Quaternion::Euler(90, 0, 0) * Vector3::Forward(), Vector3::Down());
  // z first, then x, then y
  EXPECT_NEAR_VECTOR(Quaternion::Euler(90, 90, 90) * Vector3::Right(), Vector3::Right());
  EXPECT_NEAR_VECTOR(Quaternion::Euler(0, 90, 90) * Vector3::Right(), Vector3::Up());
}

TEST(Quaternion, GivesItsAnglesBack) {
  for (float x : {-90.0f, -60.0f, 0.0f, 30.0f, 89.0f, 90.0f, 170.0f})
    for (float y : {-170.0f, 0.0f, 45.0f, 180.0f})
      for (float z : {-100.0f, 0.0f, 10.0f}) {
        const Quaternion turn = Quaternion::Euler(x, y, z);
        const Vector3 angles = turn.EulerAngles();
        EXPECT_GT(std::abs(Dot(Quaternion::Euler(angles), turn)), 0.99999f) << x << " " << y << " " << z;
        for (int axis = 0; axis < 3; ++axis) EXPECT_TRUE(angles[axis] >= 0 && angles[axis] < 360) << angles[axis];
      }
  EXPECT_NEAR_VECTOR(Quaternion::Euler(10, 350, 20).EulerAngles(), Vector3(10, 350, 20));
}

TEST(Quaternion, LooksAndBlends) {
  const Vector3 directions[] = {{1, 2, 3}, {0, 1, 0}, {0, -1, 0}, {0, 0, -1}, {-1, 0, 0}, {0, 0, 1}};
  for (const Vector3& from : directions) {
    EXPECT_NEAR_VECTOR(Quaternion::LookRotation(from) * Vector3::Forward(), from.Normalized());
    for (const Vector3& to : directions)
      EXPECT_NEAR_VECTOR(Quaternion::FromToRotation(from, to) * from.Normalized(), to.Normalized());
  }
  EXPECT_NEAR_VECTOR(Quaternion::LookRotation({1, 0, 1}) * Vector3::Up(), Vector3::Up());
  const Quaternion half = Slerp(Quaternion::Euler(0, 350, 0), Quaternion::Euler(0, 30, 0), 0.5f);
  EXPECT_NEAR_VECTOR(half.EulerAngles(), Vector3(0, 10, 0));
  EXPECT_EQ(half * half.Inverse(), Quaternion());
  EXPECT_NEAR(Angle(RotateTowards(Quaternion(), Quaternion::Euler(0, 0, 90), 30), Quaternion()), 30, 0.01);
}

TEST(Matrix, MovesTurnsAndScales) {
  const Matrix4 matrix = Matrix4::TRS({1, 2, 3}, Quaternion::Euler(0, 90, 0), {2, 3, 4});
  EXPECT_NEAR_VECTOR(matrix.TransformPoint({0, 0, 1}), Vector3(5, 2, 3));
  EXPECT_NEAR_VECTOR(matrix.TransformVector({0, 1, 0}), Vector3(0, 3, 0));
  EXPECT_NEAR_VECTOR(matrix.Inverse().TransformPoint({5, 2, 3}), Vector3(0, 0, 1));
  const Matrix4 child = Matrix4::TRS({3, 0, -1}, Quaternion::Euler(20, 30, 40), {1, 2, -1});
  const Vector3 point(7, 8, 9);
  EXPECT_NEAR_VECTOR((matrix * child).TransformPoint(point), matrix.TransformPoint(child.TransformPoint(point)));
  EXPECT_NEAR_VECTOR((matrix * child).Inverse().TransformPoint((matrix * child).TransformPoint(point)), point);
  EXPECT_EQ(Matrix4::Scale({1, 0, 1}).Inverse().At(3, 3), 0);
}

TEST(Color, IsReadAndWritten) {
  EXPECT_EQ(ParseColor("#FF8000").value(), Color(Color32(255, 128, 0)));
  EXPECT_EQ(ParseColor("0f08").value(), Color(Color32(0, 255, 0, 136)));
  for (const char* wrong : {"", "#", "#12345", "#GG0000", "#123456789"}) EXPECT_FALSE(ParseColor(wrong)) << wrong;
  EXPECT_EQ(ColorToHex({2, 0.5f, -1, 1}), "FF8000FF");
  EXPECT_EQ(ColorToHex({0, 1, 0}, false), "00FF00");
}

TEST(Bounds, Grow) {
  Bounds bounds({0, 0, 0}, {2, 2, 2});
  bounds.Encapsulate(Vector3(3, 0, 0));
  EXPECT_EQ(bounds.Min(), Vector3(-1, -1, -1));
  EXPECT_EQ(bounds.Max(), Vector3(3, 1, 1));
  EXPECT_TRUE(bounds.Contains({3, 1, 1}));
  EXPECT_FALSE(Rect(0, 0, 1, 1).Contains({1, 0}));
}

TEST(Curve, JoinsItsKeys) {
  Curve curve;
  EXPECT_EQ(curve.Evaluate(1), 0);
  curve.AddKey(2, 20);
  curve.AddKey(0, 10);
  curve.AddKey(1, 0);
  curve.AddKey(1, 30);
  const struct {
    float time, value;
  } cases[] = {{-1, 10}, {0, 10}, {0.25f, 15}, {1, 30}, {1.5f, 25}, {9, 20}};
  for (const auto& [time, value] : cases) EXPECT_FLOAT_EQ(curve.Evaluate(time), value) << time;

  const Curve coins = Curve::Linear(0, 15, 5, 40);
  for (int section = 0; section <= 5; ++section) EXPECT_EQ(coins.Evaluate(section), 15 + 5 * section);

  const Curve eased({{0, 0, 0, 0}, {1, 1, 0, 0}});
  EXPECT_FLOAT_EQ(eased.Evaluate(0.25f), 0.15625f);
  const Curve step({{0, 0, 0, std::numeric_limits<float>::infinity()}, {1, 1}});
  EXPECT_EQ(step.Evaluate(0.99f), 0);
}

TEST(Gradient, BlendsColourAndAlphaApart) {
  const Gradient shine{{{0.2f, {0, 0, 0}}, {0.3f, {0, 0.7f, 1}}}, {{0.2f, 0}, {0.4f, 0.6f}}};
  EXPECT_EQ(shine.Evaluate(0), Color(0, 0, 0, 0));
  EXPECT_EQ(shine.Evaluate(0.25f), Color(0, 0.35f, 0.5f, 0.15f));
  EXPECT_EQ(shine.Evaluate(1), Color(0, 0.7f, 1, 0.6f));
  EXPECT_EQ(Gradient().Evaluate(0.5f), Color::White());
}

TEST(Random, RepeatsItselfOnEveryDevice) {
  Random random(42);
  EXPECT_EQ(random.Range(0, 1000), 741);
  EXPECT_EQ(random.Range(0.0f, 1.0f), 0.159910396f);
  EXPECT_EQ(PerlinNoise(1.3f, -7.9f), 0.743531585f);
  const std::string id = random.NewId();
  EXPECT_EQ(id.size(), 36u);
  EXPECT_NE(id, random.NewId());
  Random other(42);
  other.Range(0, 1000);
  other.Range(0.0f, 1.0f);
  EXPECT_EQ(other.Range(0, 1000), random.Range(0, 1000));  // new identifiers don't count as draws
}

TEST(Random, StaysInItsLimits) {
  Random random(1);
  int counts[3] = {};
  float most = 0;
  for (int i = 0; i < 30000; ++i) {
    ++counts[random.Range(-1, 2) + 1];
    most = std::max(most, random.InUnitDisc().Length());
    EXPECT_LE(random.InUnitSphere().Length(), 1);
  }
  for (const int count : counts) EXPECT_NEAR(count, 10000, 400);
  EXPECT_GT(most, 0.98f);
  EXPECT_EQ(random.Range(5, 5), 5);
  EXPECT_EQ(random.Range(INT32_MAX, INT32_MAX), INT32_MAX);
  for (int i = 0; i < 100; ++i) EXPECT_LT(random.Range(INT32_MIN, INT32_MAX), INT32_MAX);
}

TEST(Noise, IsSmoothAndFillsItsRange) {
  float least = 1, most = 0, last = PerlinNoise(-50, 0.3f);
  for (float x = -50; x < 50; x += 0.01f) {
    const float value = PerlinNoise(x, 0.3f + x * 0.7f);
    if (x > -50) EXPECT_LT(std::abs(value - last), 0.05f);
    last = value;
    least = std::min(least, value);
    most = std::max(most, value);
  }
  EXPECT_TRUE(least >= 0 && least < 0.2f) << least;
  EXPECT_TRUE(most <= 1 && most > 0.8f) << most;
}

}  // namespace
}  // namespace engine
