// Tables as packed files hold them: every distinct text once, rows as places in that list.
#pragma once

#include "base/Fields.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace IES::Serialization {

struct IESTablesPack {
  struct Table {
    struct Class {
      struct Property {
        int32_t KeyIdx{}, ValueIdx{};
        FIELDS(KeyIdx, ValueIdx)
      };
      int32_t ClassId{}, ClassName{}, Category{}, SubCategory{}, Group{};
      Seq<Property> Properties;
      FIELDS(ClassId, ClassName, Category, SubCategory, Group, Properties)
    };
    Str Idspace, FileName;
    Seq<Str> StringList;
    Seq<Class> ClassList;
    FIELDS(Idspace, FileName, StringList, ClassList)
  };
  Str Tag;  // nobody reads it
  Seq<Table> Tables;
  FIELDS(Tag, Tables)
};

namespace MessagePackModelExtensions {

// Without schemas, and without what rows inherit.
IESTablesPack::Table AsMessagePackObject(const IESTable& table);
IESTablesPack AsMessagePackObject(const Seq<Ref<IESTable>>& tables, const Str& tag = {});
// "Extend" references of rows aren't resolved yet. FormatError if a row refers to a text that isn't there.
Ref<IESTable> AsIESTable(const IESTablesPack::Table& packed);
Seq<Ref<IESTable>> AsIESTables(const IESTablesPack& pack);

}  // namespace MessagePackModelExtensions

}  // namespace IES::Serialization
