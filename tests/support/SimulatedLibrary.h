// The management library of the simulated management processor, with a state of its own.
#pragma once

#include <boost/python.hpp>

#include "mgmt/RIS/Interpreter.h"
#include "mgmt/RIS/RISManager.h"
#include "mgmt/Tavo_Operations.h"
#include "simulator/management_processor/State.h"
#include "support/FakeInterprocessOperations.h"
#include "support/RunDirectory.h"

/// Python finds it as long as the object lives. Sessions must end before.
class SimulatedLibrary {
public:
    SimulatedLibrary() {
        startInterpreter();
        const InterpreterLock lock;
        boost::python::import("sys").attr("path").attr("insert")(
            0, (getBuildDirectory() / "management_processor").string());
        // The interpreter has read the process's environment when it started.
        getEnvironment()[simulator::State::VARIABLE] = folder.getPath();
    }
    SimulatedLibrary(const SimulatedLibrary&) = delete;
    ~SimulatedLibrary() {
        if (!interpreterRuns()) return;
        const InterpreterLock lock;
        getEnvironment().attr("pop")(simulator::State::VARIABLE);
        boost::python::import("sys").attr("path").attr("pop")(0);
        // With its parts, which a test may have changed.
        boost::python::exec(
            "import sys\n"
            "for name in [name for name in sys.modules if name.startswith('lumra')]: del sys.modules[name]");
    }

    boost::shared_ptr<RISManager> openSession() const {
        return boost::make_shared<RISManager>(false, true, boost::make_shared<FakeInterprocessOperations>());
    }

    const TemporaryDirectory folder;
    const simulator::State state{folder.getPath()};

private:
    static boost::python::object getEnvironment() { return boost::python::import("os").attr("environ"); }
};
