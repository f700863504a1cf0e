// The names of the data tables' types, for headers that only pass them on.
#pragma once

#include "base/Ptr.h"

namespace base {
template <class T>
class Seq;
template <class T>
class Ref;
}  // namespace base

namespace IES {

class Key;
class IESProperty;
class IIESEntity;
class IPropertyView;
class IPropertyWrite;
class IPropertyTable;
class IIESWatchTarget;
class IESClass;
class IESTable;
class IESObject;
class IDependencyGraph;
class IMessageHandler;
class MessageBase;
class MessageTarget;
using IMessageTarget = MessageTarget;
using IESAccessHelper = MessageTarget;
struct IESParseOptions;

// Rows in order. A copy costs nothing and stays as it is when the table changes.
using RowList = Seq<Ptr<IESClass>>;

}  // namespace IES
