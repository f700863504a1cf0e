#include "behavior/BehaviorTree/BTLoader.h"

#include <pugixml.hpp>
#include <sstream>

#include "base/Format.h"
#include "base/Numbers.h"
#include "behavior/BehaviorTree/BTObject.h"
#include "behavior/BehaviorTree/Nodes.h"
#include "behavior/BehaviorTree/Task.h"
#include "behavior/BehaviorTree/TaskLibrary.h"
#include "data/IES/Xml/Document.h"
#include "foundation/Logger/Log.h"

namespace BehaviorTree {
namespace {

// "BTObject" has two uses: it is the element of a tree and also the attribute in which a link
// names its target.
constexpr char kTree[] = "BTObject", kName[] = "Name", kDesc[] = "desc", kFunc[] = "func", kArgs[] = "arg", kTimeLimit[] = "TimeLimit",
               kRatio[] = "Ratio";

// The null name if there is no such attribute.
Sym Name(pugi::xml_node element, const char* attribute) {
  const auto found = element.attribute(attribute);
  return found ? Sym(found.value()) : Sym();
}

template <class T>
T Number(pugi::xml_node element, const char* attribute) {
  T value;
  TryParse(element.attribute(attribute).value(), value);
  return value;
}

// Starts with the given node itself, so a caller moving on must pass the next sibling. Text and
// comments are stepped over, and a null node marks the end.
pugi::xml_node NextElement(pugi::xml_node node) {
  while (node && node.type() != pugi::node_element) node = node.next_sibling();
  return node;
}

// Trees run by recursion.
constexpr int32_t kMaxDepth = 1000;

// Null for an unknown element.
Ref<BTNode> ToBTNode(pugi::xml_node element, int32_t depth = 0) {
  // The root has depth 0, so a chain of 1001 nodes still loads and the next level throws.
  if (depth > kMaxDepth) throw FormatError(Format("The nodes are nested more than {0} deep.", kMaxDepth));
  NodeKind kind;
  // Prefab is a valid NodeKind but is refused like an unknown name. Returning here also drops
  // everything below the element.
  if (!TryParseEnum(element.name(), kind) || kind == NodeKind::Prefab) return nullptr;
  Ref<BTNode> node = BTNode::New(kind);
  // An empty desc counts as none and leaves the label null, which Write relies on when it decides
  // whether to add the attribute.
  if (const Sym label = Name(element, kDesc); !label.view().empty()) node->Label = label;

  switch (kind) {
    case NodeKind::Task: {
      auto& task = static_cast<Task&>(*node);
      task.FunctionName = Name(element, kFunc);
      task.StrArgs(element.attribute(kArgs).value());
      task.TimeLimit = Number<float>(element, kTimeLimit);
      // Leaves return at once, so elements inside them are ignored instead of reaching
      // Leaf::AddChild, which throws.
      return node;
    }
    case NodeKind::Link:
      static_cast<Link&>(*node).LinkedName = Name(element, kTree);
      return node;
    case NodeKind::DynamicLink:
      static_cast<DynamicLink&>(*node).LinkedNameKey = Name(element, kTree);
      return node;
    case NodeKind::Chance:
      static_cast<Chance&>(*node).Ratio = Number<double>(element, kRatio);
      break;
    default:
      break;
  }
  const bool isDecorator = dynamic_cast<const Decorator*>(node.get());
  for (auto child = NextElement(element.first_child()); child; child = NextElement(child.next_sibling())) {
    Ref<BTNode> below = ToBTNode(child, depth + 1);
    // The two families treat an unknown element differently. Under a decorator it is dropped;
    // under a composite the null goes on to AddChild, which throws ArgumentNullError and ends the
    // load.
    if (below || !isDecorator) node->AddChild(below);
    // Only the first element below a decorator counts, even if it was unknown. Going on would make
    // AddChild throw at a second child.
    if (isDecorator) break;
  }
  return node;
}

Ref<BTObject> ToBTObject(pugi::xml_node element) {
  auto tree = Ref<BTObject>::New();
  // Nodes take their memory through NodeArena in BTNode's operator new, so this stands before the
  // first node is made. BTObject::DeepClone does the same.
  const NodeArena arena;
  // Only the first element becomes the root. If it is missing or unknown, the tree is still
  // returned, with a null Root that callers have to check.
  if (const auto root = NextElement(element.first_child())) tree->Root = ToBTNode(root);
  if (const auto name = element.attribute(kName)) tree->Name = name.value();
  return tree;
}

void Write(pugi::xml_node parent, const BTNode& node) {
  pugi::xml_node element = parent.append_child(EnumName(node.Kind).data());
  const auto add = [&element](const char* name, std::string_view value) {
    element.append_attribute(name).set_value(std::string(value).c_str());
  };
  const auto addTree = [&](Sym name) {
    // A link without a target can't be saved. The error ends the whole conversion, before any
    // output is written.
    if (!name) throw ArgumentNullError("value");
    add(kTree, name);
  };
  switch (node.Kind) {
    case NodeKind::DynamicLink:
      addTree(static_cast<const DynamicLink&>(node).LinkedNameKey);
      add(kDesc, node.Label);
      return;  // what it has linked belongs to the run
    case NodeKind::Link:
      addTree(static_cast<const Link&>(node).LinkedName);
      add(kDesc, node.Label);
      return;
    case NodeKind::Task: {
      const auto& task = static_cast<const Task&>(node);
      add(kFunc, task.FunctionName);
      add(kArgs, task.StrArgs());
      add(kDesc, node.Label);
      add(kTimeLimit, G7(task.TimeLimit));
      return;
    }
    case NodeKind::Chance:
      add(kDesc, node.Label);
      add(kRatio, R(static_cast<const Chance&>(node).Ratio));
      break;
    default:
      // Decorators get a desc even when they have no label, composites only when they have one.
      // Chance has its own case because its Ratio follows.
      if (node.Label || dynamic_cast<const Decorator*>(&node)) add(kDesc, node.Label);
  }
  for (const auto& child : node.Children()) Write(element, *child);
}

pugi::xml_document ToDocument(const BTObject& tree) {
  pugi::xml_document document;
  // pugixml adds a plain declaration on saving if the document has none; this one is made by hand
  // to carry encoding and standalone as well.
  auto declaration = document.append_child(pugi::node_declaration);
  declaration.append_attribute("version") = "1.0";
  declaration.append_attribute("encoding") = "utf-8";
  declaration.append_attribute("standalone") = "yes";
  auto element = document.append_child(kTree);
  element.append_attribute(kName) = tree.Name.c_str();
  if (tree.Root) Write(element, *tree.Root);
  return document;
}

// The tree must have a root. Missing functions are only logged, so a tree with unbound tasks still
// reaches the caller.
void Bind(BTObject& tree, const std::vector<const TaskLibrary*>& libraries, std::string_view operation) {
  for (BTNode& node : tree.Root->DepthFirstTraversal()) {
    if (node.Kind != NodeKind::Task) continue;
    auto& task = static_cast<Task&>(node);
    // The order of the libraries decides: if two know the same name, the earlier one wins, as the
    // loop stops once TaskFunc is set.
    for (size_t i = 0; !task.TaskFunc && i < libraries.size(); ++i) task.TaskFunc = libraries[i]->Get(task.FunctionName);
    if (task.TaskFunc) continue;
    Logger::Log::Warn("ExecutableFileBTLoader",
                      operation == "ParseBTObject" ? "{0} - Loader could not find a matching task function implementation for node {1}"
                                                   : "{0} - Loader could not found a matching task function implementation for node {1}",
                      operation, task.FunctionName);
  }
}

}  // namespace

std::vector<Ref<BTObject>> BTLoader::Read(std::string_view text, const char* operation, bool isAll) const {
  pugi::xml_document document;
  const auto parsed = document.load_buffer(text.data(), text.size());
  if (!parsed) throw FormatError(Format("{0} (at {1})", parsed.description(), parsed.offset));

  std::vector<Ref<BTObject>> trees;
  if (isAll) {
    // Searches the document at any depth, so the trees may stand under a wrapping element of any
    // name.
    for (const auto& found : document.select_nodes("//BTObject")) trees.push_back(ToBTObject(found.node()));
  } else {
    // The root element's name is not checked. This branch yields exactly one tree, which is why
    // the callers can take [0].
    trees.push_back(ToBTObject(document.document_element()));
  }
  // Without libraries Bind is skipped altogether, so unbound tasks cause no warnings.
  if (libraries_.empty()) return trees;
  for (const auto& tree : trees) {
    if (tree->Root) Bind(*tree, libraries_, operation);
  }
  return trees;
}

Ref<BTObject> BTLoader::LoadBTObject(const Str& url) const {
  const Ref<BTObject> tree = Read(IES::Xml::ReadFile(url), "LoadBTObject", false)[0];
  // Keeps what follows the last backslash: "ai\npc.xml" becomes "npc.xml". Without a backslash,
  // rfind gives npos, which wraps to 0 when 1 is added, and the whole url is kept.
  if (tree->Root) tree->FileName(url.view().substr(url.view().rfind('\\') + 1));
  return tree;
}

Ref<BTObject> BTLoader::ParseBTObject(std::string_view text) const { return Read(text, "ParseBTObject", false)[0]; }
std::vector<Ref<BTObject>> BTLoader::LoadBTObjects(const Str& url) const { return Read(IES::Xml::ReadFile(url), "LoadBTObjects", true); }
std::vector<Ref<BTObject>> BTLoader::ParseBTObjects(std::string_view text) const { return Read(text, "ParseBTObjects", true); }

void BTLoader::SaveBTObject(const Str& url, const BTObject& tree) {
  // The document is complete before the file is opened, so a link without a target throws while an
  // existing file is still untouched.
  if (!ToDocument(tree).save_file(url.c_str())) throw Error(Format("Could not write file '{0}'", url));
}

Str BTLoader::SaveBTObject(const BTObject& tree) {
  std::ostringstream text;
  ToDocument(tree).save(text);
  // Moving the stream lets str() hand over its buffer instead of copying the text.
  return std::move(text).str();
}

}  // namespace BehaviorTree
