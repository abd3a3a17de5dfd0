// Which properties processors report.
#pragma once

#include <string>
#include <vector>

#include "datafiles/DevicePropertiesAndTestsFileReader.h"
#include "model/PropertyName.h"

namespace cpu {

/// The lists are in ascending order of the names. Errors of the data file pass.
class CPU_ReportedPropertyNamesFactory : boost::noncopyable {
public:
    typedef std::vector<FullPropertyName> Names;

    explicit CPU_ReportedPropertyNamesFactory(const DevicePropertiesAndTestsFileReader& fileReader)
        : fileReader(fileReader) {}
    virtual ~CPU_ReportedPropertyNamesFactory() {}
    /// The processor's vendor text is its product name.
    virtual Names createProcessorPackagePropertyNames(const std::string& productName);
    virtual Names createProcessorSubsystemPropertyNames();
    virtual Names getList(const DeviceType& type, const std::string& productName) const;

private:
    const DevicePropertiesAndTestsFileReader& fileReader;
};

}  // namespace cpu
