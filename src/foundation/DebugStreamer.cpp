/*
 * Collects each thread's message in a stream of its own and passes it to the shared destinations
 * when it is flushed. getStream finds or makes the calling thread's stream and sets its
 * indentation; std::endl then reaches sync, which hands the text to each destination in turn. A
 * destination locks a mutex that the registrar keeps for the address of the output stream, so
 * streamers that share an output also share its lock. The destination list itself has no lock, so
 * it must be complete before other threads log.
 */
#include "foundation/DebugStreamer.h"

#include <boost/make_shared.hpp>
#include <boost/ref.hpp>
#include <boost/thread/lock_guard.hpp>

#include <pthread.h>

#include <locale>
#include <sstream>
#include <vector>

// The map is locked only for the lookup; the caller locks the returned mutex itself, so a slow
// write to one stream doesn't hold up the others.
boost::shared_ptr<boost::mutex> InstanceMutexRegistrar::getInstanceMutex(const void* object) {
    const boost::lock_guard<boost::mutex> lock(mapMutex);
    // For a new address operator[] inserts a null pointer, which the next line fills through this
    // reference.
    boost::shared_ptr<boost::mutex>& mutex = mutexes[object];
    if (!mutex) mutex = boost::make_shared<boost::mutex>();
    return mutex;
}

namespace dbg {

namespace {

/// A destination whose position has reached this many bytes takes no more.
const long long MAXIMUM_SIZE = 80000000;

// One output of one streamer. Several of these may wrap the same stream, which is why the lock
// comes from the registrar and isn't a member.
class DebugDestination {
public:
    DebugDestination(const boost::shared_ptr<std::ostream>& stream, InstanceMutexRegistrar& registrar)
        : stream(stream), registrar(registrar) {}

    void writeToDestination(const std::string& text) {
        const boost::shared_ptr<boost::mutex> mutex = registrar.getInstanceMutex(stream.get());
        const boost::lock_guard<boost::mutex> lock(*mutex);
        // The position is tested before the write, so a text that starts below the limit is
        // written whole: at 79999990 a text of 100 bytes still goes out, and the next one is
        // dropped. A stream that can't tell its position gives -1 and so has no limit.
        if (static_cast<long long>(stream->tellp()) < MAXIMUM_SIZE) *stream << text;
        stream->flush();
    }

private:
    boost::shared_ptr<std::ostream> stream;
    InstanceMutexRegistrar& registrar;
};

typedef std::vector<boost::shared_ptr<DebugDestination>> DestinationList;

class DebugOutputStream : public std::ostream {
public:
    // The base starts with a null buffer because the member isn't constructed yet. Installing it
    // with rdbuf also clears the error state that the null buffer caused.
    explicit DebugOutputStream(const DestinationList& destinations)
        : std::ostream(nullptr), buffer(destinations) {
        rdbuf(&buffer);
        // Keeps numbers free of digit grouping, whatever the global locale is.
        imbue(std::locale::classic());
    }
    void setIndentationLevel(unsigned int level) { buffer.indentationLevel = level; }

private:
    class DebugStringBuffer : public std::stringbuf {
    public:
        explicit DebugStringBuffer(const DestinationList& destinations)
            : std::stringbuf(std::ios_base::in | std::ios_base::out), destinations(destinations) {}

        // Runs at each flush. Only the start of the text is indented: with level 2, "a\nb\n" comes
        // out as two spaces, "a", and then "b" at the margin.
        int sync() override {
            const std::string text = str();
            // Empties the buffer, or the next flush would send this text again.
            str("");
            const std::string indentation(indentationLevel, ' ');
            for (const boost::shared_ptr<DebugDestination>& destination : destinations) {
                destination->writeToDestination(indentation);
                destination->writeToDestination(text);
            }
            return 0;
        }

        unsigned int indentationLevel = 0;

    private:
        // Refers to the streamer's own list, so a destination added later also reaches streams
        // that already exist.
        const DestinationList& destinations;
    };

    DebugStringBuffer buffer;
};

}  // namespace

class DebugStreamer::PrivateImplementation {
public:
    DebugOutputStream& getOutputStream() {
        // Guards the map only. The stream is then used without a lock, as it belongs to the
        // calling thread.
        const boost::lock_guard<boost::mutex> lock(mutex);
        boost::shared_ptr<DebugOutputStream>& stream = streams[pthread_self()];
        if (!stream) stream = boost::make_shared<DebugOutputStream>(boost::cref(destinations));
        return *stream;
    }

    // Declared before the streams, and so destroyed after them, because their buffers refer to it.
    DestinationList destinations;

private:
    std::map<pthread_t, boost::shared_ptr<DebugOutputStream>> streams;
    boost::mutex mutex;
};

DebugStreamer::DebugStreamer(InstanceMutexRegistrar& registrar)
    : registrar(registrar), implementation(new PrivateImplementation) {}

// Defined here, where PrivateImplementation is complete, as scoped_ptr needs in order to delete
// it.
DebugStreamer::~DebugStreamer() = default;

// May move the list's storage, which would break a loop in sync on another thread.
void DebugStreamer::addDestination(const boost::shared_ptr<std::ostream>& stream) {
    implementation->destinations.push_back(
        boost::make_shared<DebugDestination>(stream, boost::ref(registrar)));
}

std::ostream& DebugStreamer::getStream(unsigned int indentation, const boost::shared_ptr<CallStackTracer>&) {
    DebugOutputStream& stream = implementation->getOutputStream();
    stream.clear();  // memory may have run out in an earlier message
    stream.setIndentationLevel(indentation);
    return stream;
}

}  // namespace dbg
