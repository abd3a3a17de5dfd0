#include "xml/XPath.h"

#include <boost/regex.hpp>

#include <algorithm>
#include <optional>

#include "events/Errors.h"
#include "foundation/Lasting.h"
#include "foundation/Utility.h"

namespace Utility::XML {
namespace {

typedef std::vector<XML_ElementPtr> Elements;

std::optional<std::string> getAttribute(const XML_Element& element, const std::string& name) {
    const XML_Attributes attributes = element.getAttributes();
    const auto found = attributes.find(name);
    return found == attributes.end() ? std::nullopt : std::optional(found->getValue());
}

class XPathPredicateEvaluator {
public:
    /// The expression in its brackets. One of another form is never true.
    explicit XPathPredicateEvaluator(const std::string& expression) {
        constexpr char OPERAND[] = R"(\s*([^][\s(),=!'"][^][\s(),=!]*)\s*)";
        constexpr char LITERAL[] = R"(\s*('[^']*'|"[^"]*")\s*)";
        static const auto& COMPARISON =
            *lasting(boost::regex(std::string("\\[") + OPERAND + "(!?=)" + LITERAL + "\\]"));
        static const auto& CONTAINMENT = *lasting(
            boost::regex(std::string("\\[\\s*(contains)\\s*\\(") + OPERAND + "," + LITERAL + "\\)\\s*\\]"));
        boost::smatch parts;
        if (boost::regex_match(expression, parts, COMPARISON)) {
            operand = parts[1];
            operation = parts[2];
        } else if (boost::regex_match(expression, parts, CONTAINMENT)) {
            operation = parts[1];
            operand = parts[2];
        } else {
            return;
        }
        literal = parts[3].str().substr(1, parts[3].length() - 2);
    }

    bool elementMatches(const XML_ElementPtr& element) const {
        const std::optional<std::string> value = getOperandValue(*element);
        if (!value || operation.empty()) return false;
        if (operation == "contains") return value->find(literal) != std::string::npos;
        return (*value == literal) == (operation == "=");
    }

private:
    std::optional<std::string> getOperandValue(const XML_Element& element) const {
        if (operand.starts_with('@')) return getAttribute(element, operand.substr(1));
        const XML_ElementPtr child = findChild(element, operand);
        return child ? std::optional(child->getTextContent()) : std::nullopt;
    }

    std::string operand;
    std::string operation;  // empty: the expression is invalid
    std::string literal;
};

class XPathLocationStepEvaluator {
public:
    explicit XPathLocationStepEvaluator(const std::string& expression) {
        const std::size_t firstPredicate = expression.find('[');
        name = expression.substr(0, firstPredicate);
        valid = !name.empty() && name.find_first_of(" \t\n\v\f\r") == std::string::npos;
        attributeTest = name.starts_with('@');
        if (attributeTest) {
            name.erase(0, 1);
            valid = valid && firstPredicate == std::string::npos;
        }
        // What stands between and behind the predicates is ignored.
        for (std::size_t open = firstPredicate; valid && open != std::string::npos;) {
            const std::size_t close = expression.find(']', open);
            valid = close != std::string::npos;
            if (valid) {
                predicates.emplace_back(expression.substr(open, close + 1 - open));
                open = expression.find('[', close);
            }
        }
    }

    /// For Utility::filterContainer.
    bool operator()(const XML_ElementPtr& element) const {
        return valid && !attributeTest && element->getTagName() == name &&
               std::all_of(predicates.begin(), predicates.end(),
                           [&](const auto& predicate) { return predicate.elementMatches(element); });
    }

    std::optional<std::string> getFirstValue(const XML_Element& element) const {
        if (attributeTest) return valid ? getAttribute(element, name) : std::nullopt;
        const Elements children = element.getChildElements();
        const auto child = std::find_if(children.begin(), children.end(), *this);
        return child == children.end() ? std::nullopt : std::optional((*child)->getTextContent());
    }

private:
    bool valid;
    bool attributeTest;
    std::string name;
    std::vector<XPathPredicateEvaluator> predicates;
};

[[noreturn]] void throwInvalidExpression(const char* caller, const std::string& expression) {
    throw err::SoftwareInvalidArgument(caller, "Invalid XPath expression", "xpathExpression", expression);
}

std::string popNextXPathLocationStepExpression(std::string& expression) {
    if (expression.empty() || expression.starts_with('/'))
        throwInvalidExpression(
            "std::__cxx11::string Utility::XML::{anonymous}::popNextXPathLocationStepExpression("
            "std::__cxx11::string&)",
            expression);
    const std::string step = expression.substr(0, expression.find('/'));
    expression.erase(0, step.length() + 1);
    return step;
}

std::string popLastXPathLocationStepExpression(std::string& expression) {
    if (expression.empty() || expression.ends_with('/'))
        throwInvalidExpression(
            "std::__cxx11::string Utility::XML::{anonymous}::popLastXPathLocationStepExpression("
            "std::__cxx11::string&)",
            expression);
    const std::size_t slash = expression.rfind('/');
    const std::string step = expression.substr(slash + 1);
    expression.erase(slash == std::string::npos ? 0 : slash);
    return step;
}

/// One stack of the elements that steps were taken from serves the whole path, all its branches included:
/// ".." takes the last one off.
Elements findMatchingElements(const XML_ElementPtr& element, std::string expression, Elements& ancestors) {
    if (expression.empty()) return Elements();
    const std::string step = popNextXPathLocationStepExpression(expression);
    Elements selected;
    if (step == ".." && !ancestors.empty()) {
        selected.push_back(ancestors.back());
        ancestors.pop_back();
    } else {
        ancestors.push_back(element);
        selected = filterContainer(element->getChildElements(), XPathLocationStepEvaluator(step));
    }
    if (expression.empty()) return selected;

    Elements result;
    for (const XML_ElementPtr& start : selected) {
        const Elements found = findMatchingElements(start, expression, ancestors);
        result.insert(result.end(), found.begin(), found.end());
    }
    return result;
}

}  // namespace

XML_ElementPtr findChild(const XML_Element& element, const std::string& tagName) {
    const Elements children = element.getChildElements();
    const auto child = std::find_if(children.begin(), children.end(), MatchesTagName(tagName));
    return child == children.end() ? XML_ElementPtr() : *child;
}

std::vector<XML_ElementPtr> findMatchingElements(const XML_ElementPtr& element,
                                                 const std::string& expression) {
    Elements ancestors;
    return findMatchingElements(element, expression, ancestors);
}

Optional<std::string> findMatchingNodeValue(const XML_ElementPtr& element, const std::string& expression) {
    Optional<std::string> result;
    if (expression.empty()) return result;
    std::string leadingSteps = expression;
    const std::string lastStep = popLastXPathLocationStepExpression(leadingSteps);

    Elements ancestors;
    const Elements candidates =
        leadingSteps.empty() ? Elements(1, element) : findMatchingElements(element, leadingSteps, ancestors);
    if (lastStep == "..") {
        if (!ancestors.empty()) result = ancestors.back()->getTextContent();
        return result;
    }
    const XPathLocationStepEvaluator step(lastStep);
    for (const XML_ElementPtr& candidate : candidates) {
        if (const std::optional<std::string> value = step.getFirstValue(*candidate)) {
            result = *value;
            break;
        }
    }
    return result;
}

}  // namespace Utility::XML
