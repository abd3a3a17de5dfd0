/*
 * Creates the empty objects that inventory data are parsed into: the common header, the three info
 * areas and the chain of records. Each call makes a new object, owned through a shared pointer.
 * The methods are virtual, so a derived factory can supply other objects.
 */
#pragma once

#include <boost/make_shared.hpp>

#include "mgmt/FRU/CommonHeader.h"
#include "mgmt/FRU/InfoAreas.h"
#include "mgmt/FRU/MultiRecord.h"

namespace Tavo::FRU {

class FRU_Factory : boost::noncopyable {
public:
    virtual ~FRU_Factory() {}
    virtual boost::shared_ptr<CommonHeader> createCommonHeader() const {
        return boost::make_shared<CommonHeader>();
    }
    virtual MultiRecordPtr createMultiRecord() const { return boost::make_shared<MultiRecord>(); }
    virtual ChassisInfoRecordPtr createChassisInfoRecord() const {
        return boost::make_shared<ChassisInfoRecord>();
    }
    virtual BoardInfoRecordPtr createBoardInfoRecord() const { return boost::make_shared<BoardInfoRecord>(); }
    virtual ProductInfoRecordPtr createProductInfoRecord() const {
        return boost::make_shared<ProductInfoRecord>();
    }
};

}  // namespace Tavo::FRU
