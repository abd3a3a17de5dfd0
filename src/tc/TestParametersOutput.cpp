#include "tc/TestParametersOutput.h"

namespace {

class DebugStreamingTestParametersVisitor : public TestParametersVisitor {
public:
    explicit DebugStreamingTestParametersVisitor(std::ostream& out) : out(out) {}

    void visitTestParameters(const TestParameters&) override { out << "Visiting test parameters\n"; }
    void visitTestParameterValue(const std::string& nameSpace, const std::string& name,
                                 const TestParameterValue& content) override {
        out << "value " << nameSpace << "::" << name << "\n  " << content.getValue() << "\n";
    }
    void visitBoolParameterSpecifier(const std::string& nameSpace, const std::string& name,
                                     const BoolParameterSpecifier& content) override {
        write("boolean", nameSpace, name, content);
    }
    void visitEnumParameterSpecifier(const std::string& nameSpace, const std::string& name,
                                     const EnumParameterSpecifier& content) override {
        write("enumeration", nameSpace, name, content);
        for (const std::string& value : content.getPossibleValues())
            out << "  possible value: " << value << "\n";
    }
    void visitNumericParameterSpecifier(const std::string& nameSpace, const std::string& name,
                                        const NumericParameterSpecifier& content) override {
        write("number", nameSpace, name, content);
        out << "  minimum: " << content.getMinValue() << "\n  maximum: " << content.getMaxValue() << "\n";
    }
    void visitStringParameterSpecifier(const std::string& nameSpace, const std::string& name,
                                       const StringParameterSpecifier& content) override {
        write("text", nameSpace, name, content);
    }

private:
    void write(const std::string& kind, const std::string& nameSpace, const std::string& name,
               const TestParameterSpecifier& content) {
        out << kind << " " << nameSpace << "::" << name << "\n  default: " << content.getDefaultValue()
            << "\n";
    }

    std::ostream& out;
};

}  // namespace

std::ostream& operator<<(std::ostream& out, const TestParameters& parameters) {
    DebugStreamingTestParametersVisitor visitor(out);
    parameters.acceptVisitor(visitor);
    return out;
}
