// One severity of the debug log: a stream for each thread, and the destinations that its messages go to.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/scoped_ptr.hpp>
#include <boost/shared_ptr.hpp>
#include <boost/thread/mutex.hpp>

#include <map>
#include <ostream>
#include <string>

#include "foundation/CallStackTracer.h"

/// One mutex for each object, by address: a stream attached to several streamers has one lock for all.
class InstanceMutexRegistrar : boost::noncopyable {
public:
    boost::shared_ptr<boost::mutex> getInstanceMutex(const void* object);

private:
    std::map<const void*, boost::shared_ptr<boost::mutex>> mutexes;
    boost::mutex mapMutex;
};

namespace dbg {

class DebugStreamer : boost::noncopyable {
public:
    explicit DebugStreamer(InstanceMutexRegistrar& registrar);
    ~DebugStreamer();

    /// Not while another thread writes to the log.
    void addDestination(const boost::shared_ptr<std::ostream>& stream);
    /// The calling thread's stream, valid as long as the streamer.
    std::ostream& getStream(unsigned int indentation, const boost::shared_ptr<CallStackTracer>& tracer);

private:
    class PrivateImplementation;

    InstanceMutexRegistrar& registrar;
    boost::scoped_ptr<PrivateImplementation> implementation;
};

}  // namespace dbg
