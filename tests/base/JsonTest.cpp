#include <gtest/gtest.h>

#include <cmath>

#include "base/DateTime.h"
#include "base/Errors.h"
#include "base/Json.h"

namespace {

struct Item {
  uint64_t Guid{};
  int32_t Level = 1;
  Dict<Str, int32_t> Props{empty};
  int32_t StackCount() const { return Props.Find("StackCount") ? Props["StackCount"] : 1; }
  void StackCount(int32_t count) { Props.Set("StackCount", count); }
  bool IsOne() const { return StackCount() == 1; }
  FIELDS(Guid, Level, Props)
  COMPUTED(StackCount, IsOne)
};
struct Record {
  ENUM(Mode, int32_t, Off, On);
  bool Flag{};
  int8_t Tiny{};
  int32_t Number{};
  int64_t Long{};
  uint64_t Guid{};
  float Single{};
  double Real{};
  Mode State{};
  Str Text;
  DateTime Time;
  std::optional<int32_t> Maybe;
  Seq<int32_t> List;
  Dict<Mode, Str> ByMode;
  Item Own;
  Ref<Item> Other;
  FIELDS(Flag, Tiny, Number, Long, Guid, Single, Real, State, Text, Time, Maybe, List, ByMode, Own, Other)
};

// Reads `json` and gives the members that were named in it, written again.
std::string Again(const std::string& json) {
  Record record;
  Json::Decode(json, record);
  return Json::Encode(record);
}

TEST(Json, ValuesAreWrittenInTheirForms) {
  Record record;
  record.Guid = UINT64_MAX;
  record.Single = 0.1f;
  record.Real = 1;
  record.State = Record::Mode::On;
  record.Time = DateTime(2024, 5, 1, 12, 0, 0, DateTimeKind::Utc) + TimeSpan(1'200'000);
  record.ByMode = {{Record::Mode::On, "\"a\\\n\u30C6\x01"}};
  record.Other = Ref<Item>::New();
  record.Other->StackCount(5);
  EXPECT_EQ(Json::Encode(record),
            R"({"Flag":false,"Tiny":0,"Number":0,"Long":0,"Guid":18446744073709551615,"Single":0.1,"Real":1.0,"State":1,"Text":null,)"
            R"("Time":"2024-05-01T12:00:00.12Z","Maybe":null,"List":null,"ByMode":{"On":"\"a\\\n)"
            "\u30C6"
            R"(\u0001"},)"
            R"("Own":{"Guid":0,"Level":1,"Props":{},"StackCount":1,"IsOne":true},)"
            R"("Other":{"Guid":0,"Level":1,"Props":{"StackCount":5},"StackCount":5,"IsOne":false}})");
  for (auto [value, text] :
       {std::pair(1e20, "1e+20"), {100000.0, "100000.0"}, {1.0 / 3, "0.3333333333333333"}, {-0.5, "-0.5"}, {NAN, "\"NaN\""}})
    EXPECT_EQ(Json::Encode(value), text);
}

TEST(Json, ValuesAreReadFromEveryFormThatStandsForThem) {
  const std::string plain = Again("{}");
  const struct {
    const char *json, *member;
  } cases[] = {
      {R"({"fLAG":true})", R"("Flag":true)"},
      {R"({"Flag":"True"})", R"("Flag":true)"},
      {R"({"Tiny":-128})", R"("Tiny":-128)"},
      {R"({"Number":5.0})", R"("Number":5)"},
      {R"({"Number":"12"})", R"("Number":12)"},
      {R"({"Long":-9223372036854775808})", R"("Long":-9223372036854775808)"},
      {R"({"Guid":18446744073709551615})", R"("Guid":18446744073709551615)"},
      {R"({"Single":16777217})", R"("Single":16777216.0)"},
      {R"({"Single":"NaN","Real":2})", R"("Single":"NaN","Real":2.0)"},
      {R"({"State":"on"})", R"("State":1)"},
      {R"({"State":77})", R"("State":77)"},
      {R"({"Text":12.50})", R"("Text":"12.50")"},
      {R"({"Text":{"a":[1,{"b":null}],"c":"d"}})", R"("Text":"{\"a\":[1,{\"b\":null}],\"c\":\"d\"}")"},
      {R"({"Text":"\ud83d\ude00\u30c6"})", "\"Text\":\"\U0001F600\u30C6\""},
      {R"({"Maybe":3})", R"("Maybe":3)"},
      {R"({"List":[]})", R"("List":[])"},
      {R"({"List":[1,2],"list":[3]})", R"("List":[3])"},
      {R"({"ByMode":{"off":"x","1":"y"}})", R"("ByMode":{"Off":"x","On":"y"})"},
      {R"({"Own":{"StackCount":7,"IsOne":true,"Guid":0}})", R"("Props":{"StackCount":7},"StackCount":7,"IsOne":false)"},
      {R"({"Unknown":{"Number":3,"x":[{"Flag":true}]},"Number":4})", R"("Number":4)"},
      {R"({"Other":{"Level":2}})", R"("Other":{"Guid":0,"Level":2)"},
  };
  for (auto& [json, member] : cases) {
    const std::string again = Again(json);
    EXPECT_NE(again.find(member), std::string::npos) << json << "\n" << again;
    EXPECT_EQ(plain.find(member), std::string::npos) << member;
  }
}

TEST(Json, NullStandsOnlyForWhatCanBeAbsent) {
  for (const char* member : {"Text", "Maybe", "List", "ByMode", "Other"}) EXPECT_NO_THROW(Again("{\"" + std::string(member) + "\":null}"));
  for (const char* member : {"Flag", "Number", "Real", "State", "Time", "Own"})
    EXPECT_THROW(Again("{\"" + std::string(member) + "\":null}"), FormatError) << member;
}

TEST(Json, MalformedAndHostileTextFails) {
  for (const char* json : {"", "{", "[]", "5", "{\"Number\":1}}", R"({"Number":5000000000})", R"({"Number":1.5})", R"({"Guid":-1})",
                           R"({"Number":{}})", R"({"Number":"x"})", R"({"State":"Nowhere"})", R"({"List":{}})", R"({"List":[null]})",
                           R"({"List":5})", R"({"Own":5})", R"({"ByMode":{"x":"y"}})", R"({"Time":"yesterday"})", "{\"Text\":\"\xFF\"}"})
    EXPECT_THROW(Again(json), FormatError) << json;
  for (const char* start : {R"({"Unknown":)", R"({"Text":)"}) {
    EXPECT_THROW(Again(start + std::string(1'000'000, '[')), FormatError);
    EXPECT_NO_THROW(Again(start + std::string(90, '[') + std::string(90, ']') + "}"));
  }
  Record record;
  record.Text = "\xFFok";
  EXPECT_EQ(Json::Encode(record.Text), "\"\uFFFDok\"");
}

TEST(Json, BareValuesAndDocumentsWithoutAFixedForm) {
  Seq<Str> answers;
  Json::Decode(R"([{"Success":true},{"Success":false,"Error":"a,b"}])", answers);
  EXPECT_EQ(answers, (Seq<Str>{R"({"Success":true})", R"({"Success":false,"Error":"a,b"})"}));
  Dict<Str, Str> servers;
  Json::Decode(R"({"B":"y","A_Name":"x","RandomOrder":true})", servers);
  EXPECT_EQ(servers.begin()->first, "B");
  EXPECT_EQ(servers["RandomOrder"], "true");
  uint64_t id;
  Json::Decode(" 18446744073709551615 ", id);
  EXPECT_EQ(id, UINT64_MAX);
}

TEST(Json, BsonHoldsTheSameDocument) {
  const std::string json = R"({"Flag":true,"Number":5,"Real":2.5,"Text":"x","List":[1,2],"Own":{"Guid":8}})";
  const std::string bson = Json::ToBson(json);
  EXPECT_EQ(static_cast<size_t>(bson[0]), bson.size());
  Record record;
  Json::DecodeBson(bson, record);
  EXPECT_EQ(Json::Encode(record), Again(json));
  for (size_t size = 0; size < bson.size(); ++size) EXPECT_THROW(Json::DecodeBson(std::string(bson, 0, size), record), FormatError) << size;
  for (size_t at = 0; at < bson.size(); ++at) {
    for (int value = 0; value < 256; ++value) {
      std::string changed = bson;
      changed[at] = static_cast<char>(value);
      try {
        Json::DecodeBson(changed, record);
      } catch (const Error&) {
      }
    }
  }
}

TEST(Json, OfDamagedFilesTheRestIsTaken) {
  Record record;
  const auto faults = Json::Salvage(
      R"({"Number":"x","Own":{"Guid":[1,[2]],"Level":2},"List":[1,{"a":[]},null,3],"Time":5,"ByMode":{"Of":"?","On":"!"},"Tiny":300,"Long":7)",
      record);
  EXPECT_EQ(faults.size(), 8u) << testing::PrintToString(faults);
  EXPECT_EQ(record.Number, 0);
  EXPECT_EQ(record.Own.Level, 2);
  EXPECT_EQ(record.List, (Seq<int32_t>{1, 3}));
  EXPECT_EQ(record.ByMode.size(), 1u);
  EXPECT_EQ(record.Long, 7);
  EXPECT_TRUE(Json::Salvage(R"({"Number":3})", record).empty());
  EXPECT_EQ(record.Number, 3);
}

struct Query {
  int32_t ZoneId = -3;
  bool All = true;
  Record::Mode Type = Record::Mode::On;
  Str Name = "a b&\u30C6", None, Nothing = "";
  std::optional<int32_t> Maybe;
  FIELDS(ZoneId, All, Type, Name, None, Nothing, Maybe)
};
TEST(Json, QueryStringsHoldPlainValuesByName) {
  const std::string query = Json::EncodeQuery(Query());
  EXPECT_EQ(query, "ZoneId=-3&All=True&Type=On&Name=a%20b%26%E3%83%86&Nothing=");
  Query read;
  Json::DecodeQuery("all=False&Other=1&Name=+%41%&Maybe=7", read);
  for (const std::string part : {"%41", "Other=%41", "%4", "%"}) Json::DecodeQuery(std::string_view(std::string(part)), read);
  EXPECT_TRUE(!read.All && read.Maybe == 7);
  EXPECT_EQ(read.Name, " A%");
}

}  // namespace
