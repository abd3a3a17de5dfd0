// What the kernel tells of each logical processor: /proc/cpuinfo and a few sysfs attributes.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <map>
#include <string>

#include "events/EventStatus.h"
#include "os/sysfs/Linux_sysfsBrowser.h"

namespace cpu {

/// Attributes by name, such as "model name", by logical processor.
typedef std::map<UINT64, std::map<std::string, std::string>> LogicalProcessorAttributeMap;

class CpuinfoParser : boost::noncopyable {
public:
    /// The file system must outlive the parser.
    CpuinfoParser(FileSystemOperations& fileSystem, boost::shared_ptr<Linux_sysfsBrowser> sysfsBrowser)
        : fileSystem(fileSystem), sysfsBrowser(sysfsBrowser) {}
    virtual ~CpuinfoParser() {}

    /// Always succeeds. All processors get the attributes of the last one in /proc/cpuinfo.
    virtual EventStatus parseCPU_info(LogicalProcessorAttributeMap& result);

private:
    FileSystemOperations& fileSystem;
    boost::shared_ptr<Linux_sysfsBrowser> sysfsBrowser;
};

}  // namespace cpu
