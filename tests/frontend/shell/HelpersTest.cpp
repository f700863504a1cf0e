#include <gtest/gtest.h>

#include <pugixml.hpp>
#include <thread>

#include "frontend/shell/CoroutineManager.h"
#include "frontend/shell/HttpDownload.h"
#include "frontend/shell/PathFinder.h"
#include "frontend/shell/Shared.h"
#include "frontend/shell/TimeScaleSetter.h"
#include "frontend/shell/ZelkorUtil.h"
#include "services/LocalServices/HttpServer.h"

namespace {

using engine::GameObject;
using engine::Vector3;
using engine::Wait;
using namespace OVK;
using TimeScaleSetter::TimeFactors;

struct HelpersTest : testing::Test {
  std::string log;
  HelpersTest() {
    engine::Log::Sink([this](engine::Log::Severity, std::string_view text) { log += std::string(text) + '\n'; });
  }
  ~HelpersTest() override {
    engine::Log::Sink(nullptr);
    TimeScaleSetter::SetTimeScale(TimeFactors::Global, 1);
    CoroutineManager::instance().Object().Destroy();
    engine::Scene::Clear();
  }
};

Routine<Wait> Note(std::string* order, char first, char second) {
  *order += first;
  Wait frame;
  co_yield frame;
  *order += second;
}

TEST_F(HelpersTest, CallbacksComeAfterTheirWaits) {
  std::string order;
  const auto frames = [&](int count) {
    for (int i = 0; i < count; ++i) engine::Scene::RunFrame(0.25f);
    return std::exchange(order, "");
  };
  const auto note = [&](char name) { return [&order, name] { order += name; }; };
  auto& runner = CoroutineManager::instance();
  TimeScaleSetter::SetTimeScale(TimeFactors::Global, 0.5f);
  runner.WaitThenCallback(0, note('0'));
  runner.WaitThenCallback(1, note('g'));
  runner.WaitRealTimeThenCallback(1, note('r'));
  runner.NextThenCallback(note('n'));
  int asked = 0;
  runner.UpdateThenCallback([&] { return ++asked <= 3; }, note('u'));
  runner.UpdateThenCallback([] { return false; }, note('!'));
  runner.YieldThenCallback(Note(&order, 'a', 'b'), note('y'));
  EXPECT_EQ(std::exchange(order, ""), "!a");
  engine::Scene::Clear();  // the screen that asked is gone
  const std::string first = frames(2);
  for (const char name : {'0', 'n', 'b', 'y'}) EXPECT_NE(first.find(name), first.npos) << name << " in " << first;
  EXPECT_EQ(first.find_first_of("gru"), first.npos) << first;
  const std::string second = frames(3);
  EXPECT_NE(second.find('r'), second.npos);
  EXPECT_NE(second.find('u'), second.npos);
  EXPECT_EQ(second.find('g'), second.npos);
  EXPECT_EQ(frames(4), "g");

  runner.NextThenCallback(note('x'));
  runner.Object().Destroy();
  CoroutineManager::instance().NextThenCallback(note('z'));
  EXPECT_EQ(frames(2), "z");
  GameObject::Create("second").AddComponent<CoroutineManager>();
  EXPECT_EQ(log, "'CoroutineManager' is singleton\n");
}

TEST_F(HelpersTest, TheGamesSpeedIsTheProductOfItsFactors) {
  TimeScaleSetter::SetTimeScale(TimeFactors::Global, 2);
  TimeScaleSetter::SetTimeScale(TimeFactors::ActorStudio, 7);
  EXPECT_EQ(engine::Time::timeScale, 2);
  TimeScaleSetter::SetTimeScale(TimeFactors::MovieTool, 0.5f);
  EXPECT_EQ(engine::Time::timeScale, 1);
  TimeScaleSetter::SetTimeScale(TimeFactors::MovieTool, 1);
}

TEST(PathFinderTest, WaysOverTiles) {
  struct Case {
    const char* name;
    std::vector<std::string> columns;  // '#' blocks
    AStar::Coordinate from, to;
    bool diagonally;
    std::optional<size_t> steps;
  };
  const Case cases[] = {
      {"diagonal", {"...", "...", "..."}, {0, 0}, {2, 2}, true, 2},
      {"straight", {"...", "...", "..."}, {0, 0}, {2, 2}, false, 4},
      {"there already", {"..", ".."}, {1, 1}, {1, 1}, true, 0},
      {"out of a blocked tile", {"#..", "...", "..."}, {0, 0}, {2, 0}, false, 2},
      {"onto a blocked tile", {"...", "..#"}, {0, 0}, {1, 2}, true, {}},
      {"no cut corner", {".#", ".."}, {0, 0}, {1, 1}, true, 2},
      {"between two blocked tiles", {".#", "#."}, {0, 0}, {1, 1}, true, {}},
      {"walled off", {"..#..", "..#..", "..#.."}, {0, 0}, {2, 4}, true, {}},
      {"round a wall", {"..#..", "..#..", "....."}, {0, 0}, {0, 4}, false, 8},
      {"outside", {"..", ".."}, {0, 0}, {2, 0}, true, {}},
      {"negative", {"..", ".."}, {-1, 0}, {1, 0}, true, {}},
      {"no grid", {}, {0, 0}, {0, 0}, true, {}},
  };
  for (const auto& [name, columns, from, to, diagonally, steps] : cases) {
    AStar::Grid grid{static_cast<int32_t>(columns.size()), columns.empty() ? 0 : static_cast<int32_t>(columns[0].size()), {}};
    for (const auto& column : columns)
      for (const char tile : column) grid.tilesState.push_back(tile == '#');
    const auto path = AStar::PathFinder::FindPath(grid, from, to, diagonally);
    ASSERT_EQ(path.has_value(), steps.has_value()) << name;
    if (!path) continue;
    EXPECT_EQ(path->size(), *steps) << name;
    AStar::Coordinate at = from;
    for (const auto next : *path) {
      EXPECT_TRUE(grid.IsFree(next)) << name;
      EXPECT_LE(std::abs(next.X - at.X) + std::abs(next.Y - at.Y), diagonally ? 2 : 1) << name;
      at = next;
    }
    EXPECT_EQ(at, to) << name;
  }
}

TEST_F(HelpersTest, DownloadsEndWithBytesOrAnError) {
  LocalServices::HttpServer server{[](const LocalServices::HttpServer::Request& request) {
    return request.Path == "/files/a.txt" ? LocalServices::HttpServer::Answer{200, "text"} : LocalServices::HttpServer::Answer{404, "no"};
  }};
  const Str address = Format("http://127.0.0.1:{0}/files", server.Port());
  HttpDownloadMethod method;
  auto& runner = CoroutineManager::instance();
  const auto fetch = [&](const Str& base, const Str& name) {
    const auto request = Ref<DownloadTextRequest>::New(base, name);
    runner.StartRoutine(method.Download(request));
    EXPECT_FALSE(request->isDone);
    for (int i = 0; i < 60'000 && !request->isDone; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      engine::Scene::RunFrame(0.001f);
    }
    EXPECT_TRUE(request->isDone);
    return request;
  };
  const auto found = fetch(address, "/a.txt");
  EXPECT_EQ(found->bytes, "text");
  EXPECT_TRUE(found->error.IsNull());
  EXPECT_FALSE(fetch(address, "a.txt")->error.IsNull());  // nothing is put between them
  EXPECT_FALSE(fetch("http://127.0.0.1:1", "/a.txt")->error.IsNull());
}

TEST_F(HelpersTest, VectorsAndColoursAsTexts) {
  using namespace ZelkorUtil;
  EXPECT_EQ(ToVector3(Util::Vec2{3, 4}, 1.5f), (Vector3{3, 1.5f, 4}));
  EXPECT_EQ(ToVec2(Vector3{3, 1.5f, 4}), (Util::Vec2{3, 4}));
  EXPECT_EQ(Vector3ToString({1, 2.5f, 3}, "0.0"), "(1.0,2.5,3.0)");
  EXPECT_EQ(ToVector3("Vec3(1;2,3,9)"), (Vector3{1, 2, 3}));
  EXPECT_EQ(ToVector2("(1)"), (engine::Vector2{1, 0}));
  EXPECT_EQ(ToColor("(1,0,0)"), (engine::Color{1, 0, 0, 1}));
  EXPECT_EQ(ToColor("(1,0,0,0.5)"), (engine::Color{1, 0, 0, 0.5f}));
  EXPECT_EQ(ToVector4("1 2"), (engine::Vector4{1, 2, 0, 0}));
  EXPECT_EQ(ToColor32("255 0"), (engine::Color{1, 0, 0, 1}));
  EXPECT_EQ(log, "");
  EXPECT_EQ(ToVector3("1,2,3"), Vector3());
  EXPECT_EQ(ToColor("(1,0,0"), (engine::Color{0, 0, 0, 1}));
  EXPECT_EQ(log, "( expected in Vec3\n) expected in Color\n");
  EXPECT_THROW(ToVector3("(1,,3)"), FormatError);
  EXPECT_THROW(ToVector3(")1,2("), FormatError);
  EXPECT_THROW(ToVector4("1  2"), FormatError);

  // In layout files a part that doesn't read is its default.
  EXPECT_EQ(Shared::SplitVector3("1,2,3"), (Vector3{1, 2, 3}));
  EXPECT_EQ(Shared::SplitVector3("1, 2, 3"), (Vector3{1, 0, 2}));
  EXPECT_EQ(Shared::SplitVector3("1|x|3", "|"), (Vector3{1, 0, 3}));
  EXPECT_EQ(Shared::SplitColor("255, 0, 0"), (engine::Color{1, 1, 0, 1}));
  EXPECT_EQ(Shared::SplitColor("300,0,0"), (engine::Color{1, 0, 0, 1}));
  EXPECT_EQ(Shared::SplitColor(""), (engine::Color{1, 1, 1, 1}));
  EXPECT_EQ(Shared::ToString(engine::Color{1, 0.5f, -1, 2}, "/"), "255/127/0/255");
  EXPECT_EQ(Shared::ToSimpleString(Shared::SplitVector3List("1,2,3;4,5.25,6.128")), "1,2,3;4,5.25,6.13");
  EXPECT_TRUE(Shared::SplitVector3List("").empty());
}

TEST_F(HelpersTest, ObjectsByNameAndCopiesOfThem) {
  auto& root = GameObject::Create("root");
  auto& body = GameObject::Create("Body", &root);
  auto& hand = GameObject::Create("Hand", &body);
  GameObject::Create("Hand", &root);
  hand.AddComponent<DontDestroy>();
  EXPECT_EQ(ZelkorUtil::FindTransform(root, "Hand").get(), &hand);
  EXPECT_FALSE(ZelkorUtil::FindTransform(root, "root"));
  EXPECT_FALSE(ZelkorUtil::FindTransform(root, ""));
  EXPECT_TRUE(ZelkorUtil::SelectComponent<DontDestroy>(root, "Body/Hand"));
  EXPECT_FALSE(ZelkorUtil::SelectTransform(root, "Body/Foot/Toe"));

  Shared::SetLayer(body, 5);
  EXPECT_EQ(hand.Layer, 5);
  auto& parent = GameObject::Create("parent");
  body.LocalPosition = {1, 2, 3};
  const auto copy = Shared::Instantiate(&body, parent);
  ASSERT_TRUE(copy);
  EXPECT_EQ(copy->Name, "Body");
  EXPECT_EQ(copy->Parent().get(), &parent);
  EXPECT_EQ(copy->Children().at(0)->Name, "Hand");
  EXPECT_EQ(copy->Children()[0]->Layer, 5);
  EXPECT_FALSE(Shared::Instantiate(nullptr, parent));
  EXPECT_EQ(parent.Children().size(), 1u);
  Shared::RemoveAllChild(&parent);
  EXPECT_EQ(parent.Children().size(), 1u);
  engine::Scene::RunFrame(0.1f);
  EXPECT_TRUE(parent.Children().empty());
}

TEST(SharedTest, FlagsChancesAndDirections) {
  using namespace Shared;
  const std::vector<Str> names{"a", "b", "c"};
  EXPECT_EQ(SetFlag(0, names, "c", true), 4);
  EXPECT_EQ(SetFlag(3, names, "d", true), 3);
  EXPECT_EQ(SetFlag(7, names, "b", false), 5);
  EXPECT_EQ(SetFlag(0, 32, true), 1);
  EXPECT_TRUE(IsAllContainFromFlag(6, 2));
  EXPECT_FALSE(IsAllContainFromFlag(6, 3));
  EXPECT_TRUE(IsContainFromFlag(6, 3));

  EXPECT_FALSE(IsLucky(0));
  EXPECT_TRUE(IsLucky(100));
  int lucky = 0;
  for (int i = 0; i < 4000; ++i) {
    lucky += IsLucky(25);
    const Vector3 at = MakeRandomPosition({10, 5, 0}, 2, 3);
    EXPECT_EQ(at.y, 5);
    const float distance = std::hypot(at.x - 10, at.z);
    EXPECT_TRUE(distance > 1.999f && distance < 3.001f) << distance;
  }
  EXPECT_NEAR(lucky, 1000, 150);

  EXPECT_NEAR(MakeAngle(1, 0), 90, 1e-4);
  EXPECT_NEAR(MakeAngle(0, -1), 180, 1e-4);
  EXPECT_NEAR(MakeAngle(-1, 0), -90, 1e-4);
  const std::pair<float, float> sixteenths[] = {{11.24f, 0}, {11.25f, 22.5f}, {-11.25f, 0}, {-11.26f, -22.5f}};
  for (const auto& [angle, snapped] : sixteenths) EXPECT_EQ(MakeAngle16(angle), snapped) << angle;
  EXPECT_EQ(MakeAngle8(179), 180);
  EXPECT_EQ(MakeAngle8(-179), -180);
}

TEST(SharedTest, TextsAndLists) {
  using namespace Shared;
  Str first, second;
  EXPECT_TRUE(SplitBundlePath("ui//atlas/common", first, second));
  EXPECT_EQ(std::pair(first, second), std::pair(Str("ui/atlas"), Str("common")));
  EXPECT_TRUE(SplitBundleRoot("ui//atlas/common", first, second));
  EXPECT_EQ(std::pair(first, second), std::pair(Str("ui"), Str("atlas/common")));
  EXPECT_FALSE(SplitBundlePath("/ui/", first, second));
  EXPECT_EQ(std::pair(first, second), std::pair(Str(""), Str("")));
  EXPECT_TRUE(IsNone("NONE"));
  EXPECT_FALSE(IsNone(" "));
  EXPECT_TRUE(Contains("Sword, Shield", "shield", true));
  EXPECT_FALSE(Contains("Sword, Shield", "shield", false));
  EXPECT_EQ(ToBitString(-2147483643, "1", "0"), "1" + std::string(28, '0') + "101");
  EXPECT_FALSE(Compare(std::vector{1, 2}, {1, 2, 3}, false));
  EXPECT_TRUE(Compare(std::vector{1, 2}, {1, 2, 3}, true));
  std::vector list{1, 2, 3};
  Swap(list, 0, 2);
  Swap(list, 0, 3);
  EXPECT_EQ(list, (std::vector{3, 2, 1}));
}

TEST(SharedTest, ValuesInXml) {
  using namespace Shared;
  pugi::xml_document document;
  ASSERT_TRUE(document.load_string(R"(<a size="12" bad="x" factor="movietool" list="1,x,3" Item1="p" Item2="q" Item4="s">true</a>)"));
  const auto node = document.child("a");
  EXPECT_EQ(GetXmlAttribute(node, "size", 1), 12);
  EXPECT_EQ(GetXmlAttribute(node, "bad", 1), 1);
  EXPECT_EQ(GetXmlAttribute(node, "none", Str("d")), "d");
  EXPECT_EQ(GetXmlAttribute(node, "factor", TimeFactors::Global), TimeFactors::MovieTool);
  EXPECT_EQ(GetXmlAttribute(document.child("b"), "size", 1), 1);
  int32_t value = 5;
  EXPECT_FALSE(GetXmlAttribute(node, "bad", &value));
  EXPECT_EQ(GetXmlAttributes(node, "list", 7, false), (std::vector{1, 7, 3}));
  EXPECT_EQ(GetXmlAttributes(node, "none", 7, true), std::vector{7});
  EXPECT_TRUE(GetXmlAttributes(node, "none", 7, false).empty());
  EXPECT_EQ(GetXmlAttributes(node, "Item{0}", 1, Str(), false), (std::vector<Str>{"p", "q"}));
  EXPECT_TRUE(GetXmlInnerText(node, false));
  EXPECT_EQ(GetXmlInnerText(node, 3), 3);
}

}  // namespace
