/*
 * Encodes records as XML, compares the text to the letter, decodes it into another object and
 * encodes that again, which must give the same text. A type with FIELDS alone has its members
 * written as elements, with a wrapper around a list. XML_NAMES turns simple members into
 * attributes and puts the items of a list directly into the parent. Broken or unfitting documents
 * must end in a FormatError.
 */
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/Xml.h"

namespace {

struct Config {
  struct Map {
    Str Name;
    int32_t Count{};
    FIELDS(Name, Count)
  };
  ENUM(Mode, int32_t, Off, On);
  Str Path = "../data", None;
  bool Active{};
  double Delay = 10;
  Mode State = Mode::On;
  Seq<Str> Urls;
  Seq<Map> Maps{empty};
  // Left null, unlike Maps, so it is missing from the output, as is None.
  Seq<Config> Inner;
  FIELDS(Path, None, Active, Delay, State, Urls, Maps, Inner)
};

TEST(Xml, MembersAreElements) {
  Config config;
  config.Path = "a<b>&\u30C6";
  config.Urls = {"x", "y"};
  config.Maps = {{"Town", 2}};
  const std::string xml = Xml::Encode(config);
  EXPECT_EQ(xml, R"(<?xml version="1.0"?>
<Config>
  <Path>a&lt;b&gt;&amp;)"
                 "\u30C6"
                 R"(</Path>
  <Active>false</Active>
  <Delay>10</Delay>
  <State>On</State>
  <Urls>
    <string>x</string>
    <string>y</string>
  </Urls>
  <Maps>
    <Map>
      <Name>Town</Name>
      <Count>2</Count>
    </Map>
  </Maps>
</Config>
)");
  Config read;
  // Decoding must replace these two entries, not add to them.
  read.Maps = {{"Old", 1}, {"Older", 1}};
  Xml::Decode(xml, read);
  EXPECT_EQ(Xml::Encode(read), xml);

  // Unknown elements are passed over, and members that the document doesn't mention keep their
  // values, as the one entry of Maps does.
  Xml::Decode("<!-- c --><Config xmlns:i='x'><Later/><Active>true</Active><Path/></Config>", read);
  EXPECT_TRUE(read.Active && read.Path.empty() && read.Maps.size() == 1);
}

// The names in the file aren't those of the members.
struct Piece {
  Str preset;
  int32_t x{}, turnMode{};
  FIELDS(preset, x, turnMode)
  XML_NAMES(Preset, X, Turn)
};
struct Room {
  Str background;
  Seq<Piece> pieces;
  FIELDS(background, pieces)
  XML_NAMES(Background, Item)
};

TEST(Xml, NamedMembersAreAttributesAndRepeatedElements) {
  Room room;
  room.pieces = {{"Chair", 2, 1}, {nullptr, -3, 0}};
  const std::string xml = Xml::Encode(room);
  EXPECT_EQ(xml, R"(<?xml version="1.0"?>
<Room>
  <Item Preset="Chair" X="2" Turn="1" />
  <Item X="-3" Turn="0" />
</Room>
)");
  Room read;
  Xml::Decode(xml, read);
  EXPECT_EQ(Xml::Encode(read), xml);
  EXPECT_TRUE(read.background.IsNull());
}

TEST(Xml, BadDocumentsFail) {
  Config config;
  std::string deep = "<Config>", entity = R"(<!DOCTYPE d [<!ENTITY e SYSTEM "file:///etc/passwd">]><Config><Path>&e;</Path></Config>)";
  // As many elements are closed as opened, so the depth alone is the reason for refusal.
  for (int i = 0; i < 100'000; ++i) deep += "<Inner><Config>";
  for (int i = 0; i < 100'000; ++i) deep += "</Config></Inner>";
  for (const std::string& xml : {std::string(), std::string("<Config>"), std::string("<Other/>"), deep + "</Config>",
                                 std::string("<Config><Delay>x</Delay></Config>"), std::string("<Config><Active>2</Active></Config>")})
    EXPECT_THROW(Xml::Decode(xml, config), FormatError) << xml.substr(0, 50);
  // The entity is not replaced by the contents of the file it names; its reference stays in Path
  // as text.
  Xml::Decode(entity, config);
  EXPECT_EQ(config.Path, "&e;");
}

}  // namespace
