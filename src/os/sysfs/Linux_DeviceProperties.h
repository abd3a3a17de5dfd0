// What kind of node a path is and which device it stands for. Links aren't followed.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <string>

#include "foundation/Types.h"

/// A path whose status can't be read throws a plain std::exception.
class Linux_DeviceProperties : boost::noncopyable {
public:
    virtual ~Linux_DeviceProperties() {}
    virtual bool isBlockDevice(const std::string& path);
    virtual bool isCharacterDevice(const std::string& path);
    // 0 for what isn't a device node.
    virtual UINT32 getDeviceMajorNumber(const std::string& path);
    virtual UINT32 getDeviceMinorNumber(const std::string& path);
};

typedef boost::shared_ptr<Linux_DeviceProperties> Linux_DevicePropertiesPtr;
