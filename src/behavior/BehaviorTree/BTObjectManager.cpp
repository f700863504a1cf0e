#include "behavior/BehaviorTree/BTObjectManager.h"

#include <map>
#include <mutex>
#include <shared_mutex>
#include <string>

#include "base/Errors.h"
#include "base/Text.h"
#include "behavior/BehaviorTree/BTLoader.h"
#include "behavior/BehaviorTree/BTObject.h"
#include "behavior/BehaviorTree/Nodes.h"

namespace BehaviorTree::BTObjectManager {
namespace {

std::shared_mutex lock;
std::map<std::string, Ref<BTObject>, std::less<>> prototypes;

std::string_view FilePart(std::string_view path) { return path.substr(path.find_last_of("/\\") + 1); }
std::string_view WithoutExtension(std::string_view name) { return name.substr(0, name.rfind('.')); }

}  // namespace

void Parse(std::string_view fullPathfilename, const TaskLibrary& btLibraryClass) {
  auto tree = BTLoader{&btLibraryClass}.LoadBTObject(fullPathfilename);
  tree->FileName(fullPathfilename);
  if (const auto name = FilePart(fullPathfilename); !name.empty()) RegisterPrototype(ToLower(name), std::move(tree));
}

void ParseFromString(std::string_view text, std::string_view filename, const TaskLibrary& btLibraryClass) {
  ParseFromString(text, filename, {&btLibraryClass});
}

void ParseFromString(std::string_view text, std::string_view filename, std::initializer_list<const TaskLibrary*> btLibraryClasses) {
  RegisterPrototype(ToLower(filename), BTLoader(btLibraryClasses).ParseBTObject(text));
}

void RegisterPrototype(std::string_view name, Ref<BTObject> btObject) {
  std::lock_guard guard(lock);
  std::swap(prototypes[std::string(name)], btObject);
}

Ref<BTObject> DeregisterPrototype(std::string_view name) {
  std::lock_guard guard(lock);
  const auto found = prototypes.find(name);
  if (found == prototypes.end()) return nullptr;
  Ref<BTObject> tree = std::move(found->second);
  prototypes.erase(found);
  return tree;
}

bool HasPrototype(std::string_view name) {
  std::shared_lock guard(lock);
  return prototypes.contains(ToLower(name));
}

Ref<BTObject> Instantiate(const Str& name) {
  if (name.IsNull()) throw ArgumentNullError("name");
  const std::string asked = ToLower(name);
  const std::string_view bare = WithoutExtension(FilePart(asked));
  std::shared_lock guard(lock);
  auto found = prototypes.find(asked);
  if (found == prototypes.end()) found = prototypes.find(bare);
  if (found == prototypes.end()) found = prototypes.find(std::string(WithoutExtension(bare)) + ".xml");
  return found == prototypes.end() ? nullptr : found->second->DeepClone();
}

Ref<BTObject> MergeAsPSequence(const Str& name, const Seq<Str>& fileNames) {
  auto tree = Ref<BTObject>::New();
  tree->Name = name;
  tree->Root = Ref<PSequence>::New();
  for (const Str& fileName : fileNames) tree->Root->AddChild(Ref<Link>::New(Sym(fileName)));
  return tree;
}

void MirrorTreeState(Ptr<BTNode> from, Ptr<BTNode> to) {
  auto source = from->DepthFirstTraversal();
  for (BTNode& node : to->DepthFirstTraversal()) {
    if (source == source.end()) break;
    node.LastResult = (*source).LastResult;
    ++source;
  }
}

}  // namespace BehaviorTree::BTObjectManager
