// The attributes of an element, in the order in which their names were first set.
#pragma once

#include <map>
#include <ostream>
#include <string>
#include <utility>
#include <vector>

class XML_Attribute {
public:
    XML_Attribute(const std::string& name, const std::string& value) : name(name), value(value) {}

    const std::string& getName() const { return name; }
    const std::string& getValue() const { return value; }

private:
    std::string name;
    std::string value;  // without references: "&", not "&amp;"
};

/// name="value", with what can't stand in a value replaced by references.
std::ostream& operator<<(std::ostream& out, const XML_Attribute& attribute);

class XML_Attributes {
public:
    typedef std::vector<XML_Attribute>::const_iterator const_iterator;
    typedef const_iterator iterator;  // names can't change behind the back of the index

    /// An attribute of the same name is overwritten in its place; `second` tells whether the name is new.
    std::pair<iterator, bool> insert(XML_Attribute attribute);
    /// The value, empty also when there is no such attribute: ask `find` to tell these apart.
    std::string operator[](const std::string& name) const;
    const_iterator find(const std::string& name) const;
    iterator erase(iterator position);

    const_iterator begin() const { return attributes.begin(); }
    const_iterator end() const { return attributes.end(); }

private:
    std::vector<XML_Attribute> attributes;
    std::map<std::string, std::size_t> positions;  // by name: of all attributes when there are many, or empty
};
