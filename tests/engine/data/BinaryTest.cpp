#include <gtest/gtest.h>

#include "engine/data/Binary.h"

namespace engine {
namespace {

TEST(Binary, ReadsWhatItWrote) {
  BinaryWriter writer;
  writer.WriteInt8(-2);
  writer.WriteInt16(-300);
  writer.WriteInt32(-70000);
  writer.WriteFloat(1.5f);
  writer.WriteBool(true);
  writer.WriteText("é");
  writer.WriteUtf16CountedText("a😀\xE2");
  writer.WriteUInt16(0xABCD);
  const std::vector<uint8_t> bytes = writer.Take();
  BinaryReader reader(bytes);
  EXPECT_EQ(reader.ReadInt8(), -2);
  EXPECT_EQ(reader.ReadInt16(), -300);
  EXPECT_EQ(reader.ReadInt32(), -70000);
  EXPECT_EQ(reader.ReadFloat(), 1.5f);
  EXPECT_TRUE(reader.ReadBool());
  EXPECT_EQ(reader.ReadText(), "é");
  EXPECT_EQ(reader.ReadUtf16CountedText(), "a😀\xEF\xBF\xBD");
  EXPECT_EQ(reader.ReadUInt16(), 0xABCD);
  EXPECT_EQ(reader.Left(), 0u);
}

TEST(Binary, KeepsTheMapListLayout) {
  BinaryWriter writer;
  writer.WriteInt32(1);
  for (const char* text : {"1#0#2", "1#1#1", "coin"}) writer.WriteUtf16CountedText(text);
  EXPECT_EQ(writer.Bytes(),
            (std::vector<uint8_t>{1, 0, 0,    0,    5,    0,    0,    0, 0x31, 0x23, 0x30, 0x23, 0x32, 5,    0,
                                  0, 0, 0x31, 0x23, 0x31, 0x23, 0x31, 4, 0,    0,    0,    0x63, 0x6F, 0x69, 0x6E}));
}

TEST(Binary, RefusesWhatCannotBe) {
  const auto fails = [](std::vector<uint8_t> bytes, auto read) {
    BinaryReader reader(bytes);
    EXPECT_THROW(read(reader), BinaryError);
  };
  fails({1, 2, 3}, [](BinaryReader& reader) { reader.ReadInt32(); });
  fails({2}, [](BinaryReader& reader) { reader.ReadBool(); });
  fails({0xFF, 0xFF, 0xFF, 0x7F, 'a'}, [](BinaryReader& reader) { reader.ReadText(); });
  fails({0xFF, 0xFF, 0xFF, 0xFF, 'a'}, [](BinaryReader& reader) { reader.ReadBytes(); });
  fails({0xFF, 0xFF, 0xFF, 0xFF, 'a'}, [](BinaryReader& reader) { reader.ReadUtf16CountedText(); });
  fails({1, 0, 0, 0, 0x80}, [](BinaryReader& reader) { reader.ReadText(); });
  fails({2, 0, 0, 0, 1, 2, 3, 4, 5, 6, 7}, [](BinaryReader& reader) { reader.ReadCount(4); });
  fails({1, 0, 0, 0, 0xF0, 0x9F, 0x98, 0x80}, [](BinaryReader& reader) { reader.ReadUtf16CountedText(); });

  const std::vector<uint8_t> cut = {9, 0, 0, 0, 'a', 'b'};
  EXPECT_EQ(BinaryReader(cut).ReadUtf16CountedText(), "ab");
}

}  // namespace
}  // namespace engine
