#include <gtest/gtest.h>

#include <filesystem>

#include "base/Format.h"
#include "engine/Drawing/Material.h"
#include "engine/Log.h"

namespace engine {
namespace {

TEST(PictureTest, APngKeepsItsColoursAndItsTransparentCorner) {
  const auto picture = Ref<Picture>::New(3, 2);
  const uint32_t row[] = {0xff0000ff, 0x80008000, 0};  // red, half of green, nothing
  picture->Put(0, 1, 3, 1, row);
  const auto read = Picture::Read(picture->ToPng());
  ASSERT_TRUE(read);
  EXPECT_EQ(read->Width(), 3);
  EXPECT_EQ(read->Height(), 2);
  EXPECT_EQ(read->Pixels(), picture->Pixels());
}

TEST(PictureTest, WhatCantBeReadOrWrittenIsTold) {
  EXPECT_FALSE(Picture::Read("no picture"));
  EXPECT_FALSE(Picture::Load("/nowhere/x.png"));
  std::string lines;
  Log::Sink([&](Log::Severity, std::string_view line) { lines += line; });
  EXPECT_FALSE(Ref<Picture>::New(1, 1)->Save("/nowhere/x.png"));
  Log::Sink({});
  EXPECT_NE(lines.find("/nowhere/x.png"), lines.npos);
}

TEST(PictureTest, ValuesAreReadBackAsTheyWereSet) {
  const Sym number{"_Fill"}, matrix{"final2DMat"}, image{"_MainTex"};
  const auto material = Ref<Material>::New();
  material->Values.Set(number, 3);
  material->Values.Set(matrix, Matrix4::Place({1, 2, 3}));
  material->Values.Set(image, Ref<Picture>::New(1, 1));
  material->Keyword(Looks::IsFlat, true);
  const auto copy = material->Copy();
  copy->Values.Set(number, 4);
  copy->Values.Set(matrix, Matrix4());
  copy->Keyword(Looks::IsFlat, false);
  EXPECT_EQ(material->Values.Number(number), 3);
  EXPECT_EQ(material->Values.Matrix(matrix).Point({}), (Vector3{1, 2, 3}));
  EXPECT_TRUE(material->Keyword(Looks::IsFlat));
  EXPECT_EQ(copy->Values.Picture(image), material->Values.Picture(image));
  copy->Values.Remove(number);
  EXPECT_FALSE(copy->Values.Has(number));
  EXPECT_EQ(copy->Values.Number(number, 7), 7);
}

}  // namespace
}  // namespace engine
