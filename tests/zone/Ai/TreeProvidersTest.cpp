/*
 * Checks that behavior trees can be looked up by name from two sources: texts held in memory,
 * which files in a folder can replace while the engine runs, and files that a server loads at its
 * start. Each test hands its provider to a GameEngine, and Init has to come before the first
 * lookup. TaskOf then tells by the tree's single task which version was found.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "base/Format.h"
#include "behavior/BehaviorTree/BTObject.h"
#include "tests/support/Tables.h"
#include "zone/Ai/BehaviorLibrary.h"
#include "zone/Ai/TreeProviders.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Engine/GameEngine.h"

using namespace ZoneServerLib;
namespace fs = std::filesystem;

namespace {

struct TreeProviders : testing::Test {
  // The process number keeps test runs that go on at the same time out of each other's folder,
  // which the destructor deletes.
  const fs::path folder = fs::temp_directory_path() / ("trees" + std::to_string(getpid()));
  Tests::EngineTables tables;

  TreeProviders() { fs::create_directories(folder); }
  ~TreeProviders() override { fs::remove_all(folder); }

  static std::string Tree(const char* name, const char* task) {
    return Format("<BTObject Name='{0}'><Task func='{1}'/></BTObject>", name, task).c_str();
  }
  // The tree's task, or "none".
  static std::string TaskOf(IBTProvider& provider, std::string_view name) {
    // The tree is written back to XML and its task name cut out of that text. The 6 is the length
    // of func=" with its quotation mark.
    const auto tree = provider.InstantiateBTObject(name);
    if (!tree) return "none";
    const std::string text(BehaviorTree::BTLoader::SaveBTObject(dynamic_cast<BehaviorTree::BTObject&>(*tree)));
    const size_t start = text.find("func=\"") + 6;
    return text.substr(start, text.find('"', start) - start);
  }
};

TEST_F(TreeProviders, TextsAndTheFilesThatChangeThem) {
  const auto trees = std::make_shared<Modular::ZelkorBTProvider>(
      [] {
        return Modular::ZelkorBTProvider::Trees{{"text_a", Tree("text_a", "SuccessNode")}, {"text_b", Tree("text_b", "FailureNode")}};
      },
      folder.string());
  GameEngine engine(0, {trees});
  engine.Init(0);
  // Neither upper case nor the ending .xml matters to a lookup.
  EXPECT_EQ(TaskOf(*trees, "Text_A"), "SuccessNode");
  EXPECT_EQ(TaskOf(*trees, "text_b.xml"), "FailureNode");
  EXPECT_EQ(TaskOf(*trees, "text_c"), "none");
  std::ofstream(folder / "text_b.xml") << Tree("text_b", "SuccessNode");
  // The new file takes effect while frames run, and it replaces the text of the same name.
  for (int i = 0; i < 3; ++i) engine.UpdateFrame(1);
  EXPECT_EQ(TaskOf(*trees, "text_b"), "SuccessNode");
}

TEST_F(TreeProviders, FilesOfAServer) {
  fs::create_directories(folder / "bt/sub");
  // The name inside the file differs on purpose: the tree is found under the file's name, in lower
  // case and without its ending.
  std::ofstream(folder / "bt/File_A.xml") << Tree("whatever", "SuccessNode");
  std::ofstream(folder / "bt/sub/file_b.xml") << Tree("whatever", "SuccessNode");
  using AI::Modules::FileSystemBTProvider;
  const BehaviorTree::BTLoader loader{&BehaviorLib::BehaviorLibrary::Library};
  const auto trees = std::make_shared<FileSystemBTProvider>(std::vector<FileSystemBTProvider::LoadToken>{{"bt", "*.xml", false, loader}});
  GameEngine engine(0, {std::make_shared<Modules::Basic::FileSystemProvider>(folder.string()), trees});
  engine.Init(0);
  EXPECT_EQ(TaskOf(*trees, "file_a"), "SuccessNode");
  EXPECT_EQ(TaskOf(*trees, "file_b"), "none") << "it is in a folder below";
}

}  // namespace
