#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "base/MsgPack.h"
#include "engine/Assets/Scenes.h"
#include "engine/Assets/StandIns.h"
#include "engine/Device/Files.h"
#include "engine/Log.h"

namespace engine {

struct AssetsTest : testing::Test {
  const Str folder = testing::TempDir() + "assets" + std::to_string(getpid());
  const bool standIns = std::exchange(StandIns::AreOn, false);
  const Str scenes = std::exchange(Scenes::Folder, folder);

  ~AssetsTest() override {
    Scene::Clear();
    Scenes::Folder = scenes;
    StandIns::AreOn = standIns;
    Files::Delete(folder);
  }
  Str In(std::string_view name) const { return std::string(folder) + "/" + std::string(name); }
};

TEST_F(AssetsTest, FilesAreReplacedWhole) {
  const Str file = In("a/b/c");
  EXPECT_TRUE(Files::Read(file).IsNull());
  EXPECT_TRUE(Files::Write(file, "old"));
  EXPECT_TRUE(Files::Write(file, "new"));
  EXPECT_EQ(Files::Read(file), "new");
  EXPECT_TRUE(Files::Write(In("a/d"), ""));
  EXPECT_EQ(Files::Walk(folder), (std::vector<Str>{"a/b/c", "a/d"}));
  EXPECT_EQ(Files::Crc32("123456789"), 0xCBF43926);

  // Where nothing can be written, the old one stays.
  std::string log;
  Log::Sink([&](Log::Severity, std::string_view text) { log += text; });
  EXPECT_FALSE(Files::Write(In("a/b"), "x"));
  Log::Sink(nullptr);
  EXPECT_NE(log, "");
  EXPECT_EQ(Files::Walk(folder).size(), 2u);
  EXPECT_TRUE(Files::Delete(In("a")));
  EXPECT_TRUE(Files::Walk(folder).empty());
}

// A folder and a file that holds the same are read alike.
TEST_F(AssetsTest, BundlesGiveTheirThingsByNameAndKind) {
  Files::Write(In("sea/fish.txt"), "a text");
  Files::Write(In("sea/fish.png"), "a picture");
  Files::Write(In("sea/fisherman.txt"), "another");
  MsgPack::Writer packed;
  packed.Map(3);
  for (const char* name : {"fish.txt", "fish.png", "fisherman.txt"}) {
    packed.Text(name);
    packed.Bytes(Files::Read(In(std::string("sea/") + name)));
  }
  Files::Write(In("packed"), packed.view());

  for (const char* name : {"sea", "packed"}) {
    Ref<Bundle> bundle = Bundle::Open(In(name), name);
    ASSERT_TRUE(bundle) << name;
    const Ref<Asset> text = bundle->Get("fish", AssetKind::Text);
    EXPECT_EQ(bundle->Get("fish", AssetKind::Picture)->Bytes, "a picture");
    EXPECT_EQ(bundle->All(AssetKind::Text).size(), 2u);
    EXPECT_FALSE(bundle->Get("fis", AssetKind::Text));
    EXPECT_FALSE(bundle->Get("fish", AssetKind::Object));
    bundle = nullptr;
    EXPECT_EQ(text->Bytes, "a text");  // it outlives its bundle
  }

  std::string log;
  Log::Sink([&](Log::Severity, std::string_view text) { log += text; });
  Files::Write(In("broken"), packed.view().substr(0, 20));
  EXPECT_FALSE(Bundle::Open(In("broken"), "broken"));
  Log::Sink(nullptr);
  EXPECT_NE(log, "");
  EXPECT_FALSE(Bundle::Open(In("none"), "none"));
}

struct Sign : Component {
  Str Text;
};
const StandIns::Maker kSigns{AssetKind::Object, "signs",
                             [](GameObject& object, std::string_view, std::string_view name) { object.AddComponent<Sign>().Text = name; }};

TEST_F(AssetsTest, StandInsTakeThePlaceOfMissingArt) {
  const auto bundle = Bundle::OfStandIns("signs/wood");
  EXPECT_FALSE(bundle->Get("east", AssetKind::Object));
  StandIns::AreOn = true;
  const Ref<Asset> asset = bundle->Get("east", AssetKind::Object);
  GameObject& parent = GameObject::Create("parent");
  GameObject &one = asset->MakeIn(parent), &two = asset->MakeIn(parent);
  EXPECT_NE(&one, &two);
  EXPECT_EQ(two.GetComponent<Sign>()->Text, "east");
  EXPECT_FALSE(Bundle::OfStandIns("signsX")->Get("east", AssetKind::Object)->MakeIn(parent).GetComponent<Sign>());
  EXPECT_FALSE(bundle->Get("east", AssetKind::Text));  // texts are never made up
}

TEST_F(AssetsTest, ScenesComeAndGo) {
  Files::Write(In("Inn.xml"), R"(<Inn><Group name="Bar"/></Inn>)");
  const Promise<> inn = Scenes::Load("Inn"), road = Scenes::Load("Road");
  EXPECT_FALSE(Scenes::IsLoaded("Inn"));
  Scene::RunFrame(0.1f);
  EXPECT_TRUE(inn.IsResolved());
  EXPECT_TRUE(Scenes::Find("Inn")->At("Bar"));
  EXPECT_EQ(Scenes::Loaded(), (std::vector<Str>{"Inn", "Road"}));  // a scene that nobody made is empty

  const Promise<> gone = Scenes::Unload("Road");
  Scenes::Load("Main");
  Scene::RunFrame(0.1f);
  EXPECT_TRUE(gone.IsResolved());
  EXPECT_TRUE(Scenes::Unload("Road").IsNull());
  Scenes::Load("Road", false);  // in place of all but "Main"
  Scene::RunFrame(0.1f);
  EXPECT_EQ(Scenes::Loaded(), (std::vector<Str>{"Main", "Road"}));
  Scenes::Find("Main")->Destroy();
}

}  // namespace engine
