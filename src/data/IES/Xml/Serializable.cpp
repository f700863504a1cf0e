#include "data/IES/Xml/Serializable.h"

#include "data/IES/Xml/Document.h"

namespace IES::Xml {

void SerializableIESProperty::WriteXml(pugi::xml_node element) const { element.text().set(Value.GetString().c_str()); }
void SerializableIESProperty::ReadXml(pugi::xml_node element) { Value = element.text().get(); }

void SerializableKeyPropertyPair::WriteXml(pugi::xml_node element) const {
  element.append_attribute("key").set_value(Key.c_str());
  SerializableIESProperty{Value}.WriteXml(element);
}
void SerializableKeyPropertyPair::ReadXml(pugi::xml_node element) {
  Key = Attribute(element, "key");
  Value = element.text().get();
}

void SerializableIESObject::WriteXml(pugi::xml_node element) const {
  for (const auto& [name, value] : Object->InstanceProperties())
    SerializableKeyPropertyPair{name.Text(), value}.WriteXml(element.append_child("p"));
}
void SerializableIESObject::ReadXml(pugi::xml_node element) {
  if (!Object) Object = Ref<IESObject>::New();
  for (const pugi::xml_node each : element.children("p")) {
    SerializableKeyPropertyPair pair;
    pair.ReadXml(each);
    Object->Set(pair.Key, pair.Value);
  }
}

}  // namespace IES::Xml
