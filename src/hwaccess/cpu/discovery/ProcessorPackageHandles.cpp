/*
 * Looks up packages by logical processor and converts handles, sets and lists to and from text.
 * Writing nests: the list puts braces around each handle, and the handle ends with its set.
 * Reading a list cuts the text at the braces and converts each piece through the reader for a
 * single handle, so the writers and readers must change together.
 */
#include "hwaccess/cpu/discovery/ProcessorPackageHandles.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "foundation/Utility.h"

namespace cpu {

namespace {

/// Streams take "-1" for the largest unsigned number; here it is none.
template <typename T>
bool readNumber(std::istream& in, T& number) {
    // The failbit makes the extraction below fail without touching the number, so a minus sign
    // ends a list like any other text that isn't a number.
    if ((in >> std::ws).peek() == '-') in.setstate(std::ios_base::failbit);
    return static_cast<bool>(in >> number);
}

}  // namespace

bool ProcessorPackageHandles::findProcessorPackageContainingLogicalProcessor(
    UINT64 logicalProcessor, ProcessorPackageHandle& result) const {
    // The first match in list order wins if a processor is in several packages.
    const auto found = std::find_if(begin(), end(), [&](const ProcessorPackageHandle& package) {
        return package.getLogicalProcessors().count(logicalProcessor) != 0;
    });
    // Assigned in both cases, so a handle left from an earlier search can't be taken for a result.
    result = found != end() ? *found : ProcessorPackageHandle();
    return found != end();
}

std::ostream& operator<<(std::ostream& out, const LogicalProcessorSet& processors) {
    const char* separator = "";
    for (const UINT64 processor : processors) {
        out << separator << processor;
        separator = " ";
    }
    return out;
}

std::ostream& operator<<(std::ostream& out, const ProcessorPackageHandle& package) {
    return out << package.getPackageID() << " " << package.getSMBIOS_StructureHandle().getValue() << " "
               << package.getLogicalProcessors();
}

std::ostream& operator<<(std::ostream& out, const ProcessorPackageHandles& packages) {
    for (const ProcessorPackageHandle& package : packages) out << "{" << package << "}";
    return out;
}

std::istream& operator>>(std::istream& in, LogicalProcessorSet& processors) {
    for (UINT64 processor; readNumber(in, processor);) processors.insert(processor);
    return in;
}

std::istream& operator>>(std::istream& in, ProcessorPackageHandle& package) {
    std::vector<UINT32> numbers;
    // The last number reaches the end of the text without failing: our_lexical_cast() tells a clean text by
    // it.
    for (UINT32 number; in.good() && readNumber(in, number);) numbers.push_back(number);
    // "1 197 1 3 5 7" gives package 1, handle 197 and processors 1, 3, 5 and 7. With no processor
    // after the handle there are only two numbers, and nothing is assigned.
    if (numbers.size() >= 3)
        package = ProcessorPackageHandle(numbers[0], static_cast<UINT16>(numbers[1]),
                                         LogicalProcessorSet(numbers.begin() + 2, numbers.end()));
    return in;
}

std::istream& operator>>(std::istream& in, ProcessorPackageHandles& packages) {
    packages.clear();
    const std::string text{std::istreambuf_iterator<char>(in), std::istreambuf_iterator<char>()};
    for (const std::string& piece : Utility::tokenize(text, "{}"))
        packages.push_back(Utility::our_lexical_cast<ProcessorPackageHandle>(piece));
    return in;
}

}  // namespace cpu
