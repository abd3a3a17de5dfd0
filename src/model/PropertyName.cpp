/*
 * Checks property names, fills in the index of a family and joins names into paths. A PropertyName
 * keeps its raw text, checked at construction, and an index that operator% may add later; the two
 * meet only when the name is formatted. A FullPropertyName is a list of such names. Its comparison
 * and stream output work on the formatted path, so they throw std::domain_error when a family in
 * the path has no index.
 */
#include "model/PropertyName.h"

#include <stdexcept>

#include "foundation/Utility.h"

namespace {

const char LETTERS[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
// The percent sign is allowed so that the placeholder in "port%1%" passes the check.
const char OTHER_CHARACTERS[] = "0123456789_/%";

// The separator goes in only once the path holds text, so "processor" and "cache" give
// "processor/cache" without a leading slash.
template <typename Conversion>
std::string join(const std::vector<PropertyName>& parts, const Conversion& convert) {
    std::string path;
    for (const PropertyName& part : parts) path += (path.empty() ? "" : "/") + convert(part);
    return path;
}

}  // namespace

PropertyName::PropertyName(const std::string& text) : text(text) {
    validateUnformattedPropertyName(text, "PropertyName ctor");
}

void PropertyName::validateUnformattedPropertyName(const std::string& name, const std::string& context) {
    if (name.empty()) throw std::invalid_argument(context + ": empty property name");
    if (name.find_first_not_of(std::string(LETTERS) + OTHER_CHARACTERS) != std::string::npos)
        throw std::invalid_argument(context + ": property name contains one or more invalid characters for " +
                                    name);
    // The search returns the position of the first letter, so "2port" gives 1 and is refused, as
    // is a name without letters.
    if (name.find_first_of(LETTERS) != 0)
        throw std::invalid_argument(context + ": property name must begin with an alpha character for " +
                                    name);
}

std::string PropertyName::getFormattedName() const {
    // A copy, since asking writes to the object and all threads share the constants.
    const Optional<unsigned int> number = index;
    // The handler for too_few_args must come before the one for format_error, its base class,
    // which would otherwise catch both.
    try {
        return number.valid() ? Utility::formatText(text, number.get()) : Utility::formatText(text);
    } catch (const boost::io::too_few_args&) {
        throw std::domain_error(
            "PropertyName::getFormattedName() called with format specifier in name, but no index number: " +
            text);
    } catch (const boost::io::format_error&) {
        throw std::domain_error("PropertyName::getFormattedName() called when format string is malformed: " +
                                text);
    }
}

// The name comes by value, so the caller's own object keeps its state and can be given other
// indexes.
PropertyName operator%(PropertyName name, unsigned int index) {
    try {
        // A trial run: the text is dropped and only the exceptions matter. It proves that the name
        // takes exactly one argument before the index is stored.
        Utility::formatText(name.text, index);
    } catch (const boost::io::too_many_args&) {
        throw std::domain_error("PropertyName operator % used without format specifier in name: " +
                                name.text);
    } catch (const boost::io::too_few_args&) {
        throw std::domain_error("PropertyName operator % used with more than one format specifier in name: " +
                                name.text);
    } catch (const boost::io::format_error&) {
        throw std::domain_error("PropertyName operator % used when format string is malformed: " + name.text);
    }
    if (name.index.assigned())
        throw std::domain_error("PropertyName operator % used more than once with name: " + name.text);
    name.index = index;
    return name;
}

std::string FullPropertyName::getFormattedName() const {
    return join(parts, [](const PropertyName& part) { return part.getFormattedName(); });
}

std::string FullPropertyName::getUnformattedName() const {
    return join(parts, [](const PropertyName& part) { return part.getUnformattedName(); });
}

void FullPropertyName::append(const FullPropertyName& other) {
    // The copy lets a path be appended to itself, since a vector may not insert a range of its own
    // elements.
    const std::vector<PropertyName> added = other.parts;
    parts.insert(parts.end(), added.begin(), added.end());
}

FullPropertyName& FullPropertyName::operator/=(const PropertyName& name) {
    parts.push_back(name);
    return *this;
}

FullPropertyName& FullPropertyName::operator/=(const FullPropertyName& name) {
    append(name);
    return *this;
}

FullPropertyName operator/(FullPropertyName left, const FullPropertyName& right) {
    return left /= right;
}

// Compares text and not numbers, so "port10" comes before "port2".
bool operator<(const FullPropertyName& left, const FullPropertyName& right) {
    return left.getFormattedName() < right.getFormattedName();
}

std::ostream& operator<<(std::ostream& out, const FullPropertyName& name) {
    return out << name.getFormattedName();
}
