#include "data/IES/Xml/XmlParser_2.h"

#include <algorithm>
#include <filesystem>
#include <vector>

#include "base/Errors.h"
#include "base/Numbers.h"
#include "data/IES/IESCallback.h"
#include "data/IES/Xml/Document.h"
#include "foundation/Util/StringParserNew.h"

namespace IES::Xml {
namespace {

constexpr char kName[] = "IES.Xml.XmlParser_2";

// Turns the elements of one document into a table.
class TableReader {
 public:
  explicit TableReader(const Str& fileName) : fileName_(fileName) {}

  void Start(pugi::xml_node element) {
    const std::string_view name = element.name();
    if (name == "idspace") {
      if (!table_) table_ = Ref<IESTable>::New(Attribute(element, "id"), fileName_, Attribute(element, "order"));
      if (const auto partial = element.attribute("partial"))
        table_->IsPartialTable = Util::StringParserNew::ToBoolOrDefault(partial.value());
    } else if (name == "category") {
      category_ = Attribute(element, "name");
    } else if (name == "subcategory") {
      subCategory_ = Attribute(element, "name");
    } else if (name == "class") {
      AddRow(element);
    }
  }
  void End(pugi::xml_node element) {
    const std::string_view name = element.name();
    if (name == "category") {
      category_ = nullptr;
    } else if (name == "subcategory") {
      subCategory_ = nullptr;
    } else if (name == "idspace" && !table_->IsPartialTable) {
      table_->ResolveClassExtend();
    }
  }
  const Ref<IESTable>& Table() const { return table_; }

 private:
  void AddRow(pugi::xml_node element) {
    ++count_;
    const auto present = [](const Str& text) { return text.empty() ? Str() : text; };
    const Str id = Attribute(element, "ClassId"), group = Attribute(element, "class_group");
    const auto row = Ref<IESClass>::New(present(category_), present(subCategory_), group == "_" ? Str() : present(group),
                                        present(Attribute(element, "ClassName")), id.empty() ? count_ : ParseInt32(id));
    row->AutoGenClassId = id.empty();
    names_.clear();
    values_.clear();
    for (const pugi::xml_attribute attribute : element.attributes()) {
      const std::string_view name = attribute.name(), value = attribute.value();
      if (value == "_" || name == "ClassId" || name == "ClassName" || name == "class_group") continue;
      names_.emplace_back(name);
      values_.emplace_back(value);
    }
    row->SetProperties(names_.data(), values_.data(), static_cast<uint32_t>(names_.size()));
    if (names_.empty() && row->ClassName().empty()) {
      IESCallback::Error(kName, "parsing error - 프로퍼티 0이고, ClassName이 존재하지 않음, data :{0}.{1}, FileName:{2}",
                         table_ ? table_->Id : Str(), row->ClassId(), fileName_);
    }
    if (table_) table_->AddClass(row);
  }

  Str fileName_;
  Ref<IESTable> table_;
  Str category_, subCategory_;
  int32_t count_ = 0;
  std::vector<Sym> names_;
  std::vector<IESProperty> values_;
};

// `open` gives the text.
template <class Open>
Ref<IESTable> Read(const Str& fileName, Open open) {
  TableReader reader(fileName);
  try {
    Document(open()).Walk([&](pugi::xml_node element) { reader.Start(element); }, [&](pugi::xml_node element) { reader.End(element); });
  } catch (const std::exception& failure) {
    IESCallback::Error(kName, "Parsing Error FileName : {0}\r\n{1}", fileName, failure.what());
  }
  return reader.Table();
}

template <class Open>
Str ReadId(Open open) {
  Str id = "", element;
  try {
    const auto start = [&](pugi::xml_node node) {
      element = node.name();
      if (element == "idspace") id = Attribute(node, "id");
    };
    Document(open()).Walk(start, [](pugi::xml_node) {});
  } catch (const std::exception& failure) {
    IESCallback::Error(kName, "element name : {0}\nattribute name : {1}\r\n{2}", element, "", failure.what());
  }
  return id;
}

// "*" stands for any text, "?" for one character.
bool Matches(std::string_view name, std::string_view pattern) {
  if (pattern.empty()) return name.empty();
  if (pattern[0] == '*') return Matches(name, pattern.substr(1)) || (!name.empty() && Matches(name.substr(1), pattern));
  return !name.empty() && (pattern[0] == '?' || pattern[0] == name[0]) && Matches(name.substr(1), pattern.substr(1));
}

}  // namespace

void XmlParser_2::ParseFromDirectory(const Str& folder, std::string_view pattern, bool recursive,
                                     const Func<bool(const Ref<IESTable>&)>& each) {
  namespace fs = std::filesystem;
  if (!fs::is_directory(folder.view())) return;
  std::vector<std::string> files;
  for (fs::recursive_directory_iterator file(folder.view()), end; file != end; ++file) {
    if (!recursive) file.disable_recursion_pending();
    if (file->is_regular_file() && Matches(file->path().filename().string(), pattern)) files.push_back(file->path().string());
  }
  std::sort(files.begin(), files.end());
  for (const std::string& file : files)
    if (!each(ParseFromFile(file))) return;
}

Ref<IESTable> XmlParser_2::ParseFromFile(const Str& fileName) {
  return Read(fileName, [&] { return ReadFile(fileName); });
}
Ref<IESTable> XmlParser_2::ParseFromString(std::string_view text) {
  return Read("", [=] { return text; });
}
Str XmlParser_2::ParseOnlyTableIdFromFile(const Str& fileName) {
  return ReadId([&] { return ReadFile(fileName); });
}
Str XmlParser_2::ParseOnlyTableIdFromString(std::string_view text) {
  return ReadId([=] { return text; });
}

}  // namespace IES::Xml
