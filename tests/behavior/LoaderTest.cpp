/*
 * Reads behavior trees from XML, writes them back and compares the text, so that what the reader
 * ignores, fills in or refuses becomes visible. Given a library of task functions, the loader also
 * binds tasks to them and warns of names it can't find; without one it stays silent. Further tests
 * take trees through real files and the registry, and check the names under which nodes are shown
 * to people.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "base/Errors.h"
#include "base/Text.h"
#include "behavior/BehaviorTree/BTCosmetic.h"
#include "behavior/BehaviorTree/BTLoader.h"
#include "behavior/BehaviorTree/BTObjectManager.h"
#include "behavior/BehaviorTree/Nodes.h"
#include "behavior/BehaviorTree/Task.h"
#include "tests/behavior/Play.h"
#include "tests/support/LogLines.h"

using namespace BehaviorTree;

namespace {

// What is written of a text that was read, without the frame.
std::string ReadAndWrite(std::string_view text) {
  // The written text is cut into lines and trimmed, so the expected strings need no indentation.
  // The loader has no library here, so task names are free.
  const Str written = BTLoader::SaveBTObject(*BTLoader().ParseBTObject(text));
  std::string plain;
  for (const auto line : Split(written, '\n')) plain += Trim(line);
  const std::string head = R"(<?xml version="1.0" encoding="utf-8" standalone="yes"?>)";
  EXPECT_TRUE(plain.starts_with(head)) << plain;
  return plain.substr(head.size());
}

TEST(BTLoader, ReadsWhatItWrites) {
  // Composites leave out an empty desc, while the other kinds write it. The middle piece has its
  // own raw delimiter because the arg contains a bracket followed by a quote, which would end the
  // literal.
  const char tree[] = R"(<BTObject Name="orc"><Selector desc="first &lt; &quot;best&quot;">)"
                      R"(<Sequence /><PSelector /><PSequence /><RSelector /><RSequence />)"
                      R"-(<Inverter desc=""><Task func="Wait" arg="3,(1, $x)" desc="" TimeLimit="2.5" /></Inverter>)-"
                      R"(<Chance desc="" Ratio="0.1"><UntilFail desc="" /></Chance><Succeeder desc="" />)"
                      R"(<Link BTObject="other" desc="" /><DynamicLink BTObject="Key" desc="" />)"
                      R"(</Selector></BTObject>)";
  EXPECT_EQ(ReadAndWrite(tree), tree);
}

TEST(BTLoader, IsLenientWhereTheFormatAllows) {
  // The root's own name doesn't matter, and where one child is allowed only the first is looked
  // at. In the Chance row that first child is unknown, so the Chance stays empty and the Selector
  // behind it isn't taken instead. Numbers that can't be read become 0, and children of tasks and
  // links are dropped along with unknown attributes.
  const std::pair<const char*, const char*> cases[] = {
      {"<Other Name='a'><Sequence/><Selector/></Other>", R"(<BTObject Name="a"><Sequence /></BTObject>)"},
      {"<BTObject/>", R"(<BTObject Name="" />)"},
      {"<BTObject><Unknown/></BTObject>", R"(<BTObject Name="" />)"},
      {"<BTObject><Prefab/></BTObject>", R"(<BTObject Name="" />)"},
      {"<BTObject><Chance Ratio='x'><Unknown/><Selector/></Chance></BTObject>",
       R"(<BTObject Name=""><Chance desc="" Ratio="0" /></BTObject>)"},
      {"<BTObject><Inverter><Selector/><Sequence/></Inverter></BTObject>",
       R"(<BTObject Name=""><Inverter desc=""><Selector /></Inverter></BTObject>)"},
      {"<BTObject>text<!-- --><Task TimeLimit='soon' color='red'><Selector/></Task></BTObject>",
       R"(<BTObject Name=""><Task func="" arg="" desc="" TimeLimit="0" /></BTObject>)"},
      {"<BTObject><Link BTObject='a'><Selector/></Link></BTObject>", R"(<BTObject Name=""><Link BTObject="a" desc="" /></BTObject>)"},
  };
  for (const auto& [text, written] : cases) EXPECT_EQ(ReadAndWrite(text), written);
  // Under a composite an unknown element is an error, since it yields no node that could be added.
  EXPECT_THROW(BTLoader().ParseBTObject("<BTObject><Selector><Unknown/></Selector></BTObject>"), ArgumentNullError);
  EXPECT_THROW(BTLoader().ParseBTObject("<BTObject><Selector></BTObject>"), FormatError);
  EXPECT_THROW(BTLoader().ParseBTObject(""), FormatError);
  // A link that names no tree is refused at the latest when it is written.
  EXPECT_THROW(BTLoader::SaveBTObject(*BTLoader().ParseBTObject("<BTObject><Link/></BTObject>")), ArgumentNullError);
}

TEST(BTLoader, RefusesWhatNoStackHolds) {
  std::string tree = "<BTObject>";
  // The tags are balanced, so nothing but the depth can be the cause of the error.
  for (int i = 0; i < 100'000; ++i) tree += "<Selector>";
  for (int i = 0; i < 100'000; ++i) tree += "</Selector>";
  EXPECT_THROW(BTLoader().ParseBTObject(tree + "</BTObject>"), FormatError);
}

TEST(BTLoader, ReportsTasksThatNoLibraryHas) {
  LogLines log;
  // One tree lies inside the other. Both are returned, the outer one first, and the task is
  // reported once, for the tree it belongs to.
  const char trees[] = "<BTObject Name='a'><BTObject Name='b'><Task func='Jump'/></BTObject></BTObject>";
  const auto all = BTLoader{&Play::Library()}.ParseBTObjects(trees);
  ASSERT_EQ(all.size(), 2u);
  EXPECT_EQ(all[1]->Name, "b");
  EXPECT_EQ(log.Take(),
            "W ExecutableFileBTLoader: ParseBTObjects - Loader could not found a matching task function implementation for node Jump\n");

  // Of the three tasks only Act is in the library. The other two are reported, even the one
  // without a name, but stay in the tree, so Act is still child 1.
  const auto tree = BTLoader{&Play::Library()}.ParseBTObject("<T><Selector><Task func='Jump'/><Task func='Act'/><Task/></Selector></T>");
  EXPECT_EQ(log.Take(),
            "W ExecutableFileBTLoader: ParseBTObject - Loader could not find a matching task function implementation for node Jump\n"
            "W ExecutableFileBTLoader: ParseBTObject - Loader could not find a matching task function implementation for node \n");
  EXPECT_TRUE(static_cast<const Task&>(*tree->Root->GetChild(1)).TaskFunc);
  BTLoader().ParseBTObject("<T><Task func='Jump'/></T>");
  // Without a library there is nothing to compare with, so an unknown task is no cause for a
  // warning.
  EXPECT_EQ(log.Take(), "");
}

TEST(BTLoader, ReadsAndWritesFiles) {
  // The process id keeps test runs at the same time out of each other's folder.
  const auto folder = std::filesystem::temp_directory_path() / ("trees" + std::to_string(getpid()));
  std::filesystem::create_directory(folder);
  const std::string path = folder / "Wolf.xml";
  const BTLoader loader{&Play::Library()};
  BTLoader::SaveBTObject(path, *loader.ParseBTObject(Play::Xml("a:S")));
  EXPECT_EQ(loader.LoadBTObject(path)->FileName(), path);
  EXPECT_EQ(loader.LoadBTObjects(path).size(), 1u);

  BTObjectManager::Parse(path, Play::Library());
  // Parsing registers the tree under the name of its file, and the lookup ignores case and ending.
  EXPECT_EQ(BTObjectManager::Instantiate("wolf")->FileName(), path);
  EXPECT_THROW(BTObjectManager::Parse((folder / "none.xml").string(), Play::Library()), Error);
  // Saving doesn't create a missing folder but fails.
  EXPECT_THROW(BTLoader::SaveBTObject((folder / "none" / "a.xml").string(), *loader.LoadBTObject(path)), Error);
  std::filesystem::remove_all(folder);
}

TEST(BTCosmetic, NamesNodes) {
  const auto tree = BTLoader().ParseBTObject(
      "<T><Selector><Task func='Wait' arg='3' TimeLimit='2.5'/><Task func='Wait'/><Chance Ratio='0.125'/><Link "
      "BTObject='a'/></Selector></T>");
  std::string names;
  for (const BTNode& node : tree->Root->DepthFirstTraversal()) names += std::string(BTCosmetic::GetDisplayNameOf(node)) + "/";
  // A task shows its argument in brackets and its limit if it has one, a link the tree it names.
  // The ratio 0.125 is 12.5 percent and is shown as 12.
  EXPECT_EQ(names, "셀렉터/Wait(3) by 2.5/Wait()/12%/a/");
  // A kind alone has no function to show, so it gets the general word.
  EXPECT_EQ(BTCosmetic::GetDisplayNameOf(NodeKind::Task), "테스크");
}

}  // namespace
