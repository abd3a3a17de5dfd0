// Names of device properties, and the paths that they form.
#pragma once

#include <ostream>
#include <string>
#include <vector>

#include "foundation/Optional.h"

/// One word, such as "l2CacheSize". "port%1%" stands for a family and needs an index before it can be
/// formatted.
class PropertyName {
public:
    /// Throws std::invalid_argument for a malformed name.
    explicit PropertyName(const std::string& text);
    static void validateUnformattedPropertyName(const std::string& name, const std::string& context);

    std::string getUnformattedName() const { return text; }
    Optional<unsigned int> getIndexNumber() const { return index; }
    /// Throws std::domain_error for a family without an index.
    std::string getFormattedName() const;
    operator std::string() const { return getFormattedName(); }
    /// "$" and the name: stands for the property's value in a test parameter.
    std::string getLookupName() const { return "$" + getFormattedName(); }
    bool operator==(const PropertyName& other) const { return text == other.text && index == other.index; }

private:
    friend PropertyName operator%(PropertyName name, unsigned int index);

    std::string text;
    Optional<unsigned int> index;
};

/// The name with its index set. Throws std::domain_error for a name that takes none or has one.
PropertyName operator%(PropertyName name, unsigned int index);

/// A path of names, such as "processor/cache".
class FullPropertyName {
public:
    FullPropertyName(const PropertyName& name) : parts(1, name) {}

    std::string getFormattedName() const;
    std::string getUnformattedName() const;
    std::vector<PropertyName> getListOfPropertyNames() const { return parts; }
    void append(const FullPropertyName& other);
    FullPropertyName& operator/=(const PropertyName& name);
    FullPropertyName& operator/=(const FullPropertyName& name);
    bool operator==(const FullPropertyName& other) const {
        return getFormattedName() == other.getFormattedName();
    }

private:
    std::vector<PropertyName> parts;
};

FullPropertyName operator/(FullPropertyName left, const FullPropertyName& right);
bool operator<(const FullPropertyName& left, const FullPropertyName& right);
std::ostream& operator<<(std::ostream& out, const FullPropertyName& name);
