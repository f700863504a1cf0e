#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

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
  const fs::path folder = fs::temp_directory_path() / ("trees" + std::to_string(getpid()));
  Tests::EngineTables tables;

  TreeProviders() { fs::create_directories(folder); }
  ~TreeProviders() override { fs::remove_all(folder); }

  static std::string Tree(const char* name, const char* task) {
    return Format("<BTObject Name='{0}'><Task func='{1}'/></BTObject>", name, task).c_str();
  }
  // What the tree's only task answers.
  static BehaviorTree::ReturnCode Run(IBTProvider& provider, std::string_view name) {
    const auto tree = provider.InstantiateBTObject(name);
    return tree ? tree->Behave({}) : BehaviorTree::ReturnCode::Running;
  }
};

using enum BehaviorTree::ReturnCode;

TEST_F(TreeProviders, TextsAndTheFilesThatChangeThem) {
  const auto trees = std::make_shared<Modular::ZelkorBTProvider>(
      [] {
        return Modular::ZelkorBTProvider::Trees{{"text_a", Tree("text_a", "SuccessNode")}, {"text_b", Tree("text_b", "FailureNode")}};
      },
      folder.string());
  GameEngine engine(0, {trees});
  engine.Init(0);
  EXPECT_EQ(Run(*trees, "Text_A"), Success);
  EXPECT_EQ(Run(*trees, "text_b.xml"), Failure);
  EXPECT_EQ(Run(*trees, "text_c"), Running);
  std::ofstream(folder / "text_b.xml") << Tree("text_b", "SuccessNode");
  for (int i = 0; i < 3; ++i) engine.UpdateFrame(1);
  EXPECT_EQ(Run(*trees, "text_b"), Success);
}

TEST_F(TreeProviders, FilesOfAServer) {
  fs::create_directories(folder / "bt/sub");
  std::ofstream(folder / "bt/File_A.xml") << Tree("whatever", "SuccessNode");
  std::ofstream(folder / "bt/sub/file_b.xml") << Tree("whatever", "SuccessNode");
  using AI::Modules::FileSystemBTProvider;
  const BehaviorTree::BTLoader loader{&BehaviorLib::BehaviorLibrary::Library};
  const auto trees = std::make_shared<FileSystemBTProvider>(std::vector<FileSystemBTProvider::LoadToken>{{"bt", "*.xml", false, loader}});
  GameEngine engine(0, {std::make_shared<Modules::Basic::FileSystemProvider>(folder.string()), trees});
  engine.Init(0);
  EXPECT_EQ(Run(*trees, "file_a"), Success);
  EXPECT_EQ(Run(*trees, "file_b"), Running) << "it is in a folder below";
}

}  // namespace
