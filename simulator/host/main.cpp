// A test controller for the command line: loads the component, sends it commands and shows what comes back.
#include <poll.h>
#include <unistd.h>

#include <cstdio>
#include <deque>
#include <exception>
#include <filesystem>
#include <fstream>
#include <iomanip>
#include <iostream>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

#include "Interruption.h"
#include "LoadedComponent.h"
#include "TestSession.h"
#include "events/Canceled.h"

namespace {

const char USAGE[] = R"(Usage: test_controller [option...] command...
       test_controller [option...] test [NAME...]

Sends each command to the component and prints everything that comes back. A command is a line of XML, or a
word that stands for an element without attributes: "catalog" is "<catalog/>".

"test" finds the processors, runs the named tests on them (without a name: those that take seconds) and shows
what a technician wants to know. Ctrl-C cancels.

  --set NAME=VALUE  a parameter for "test"; "catalog" and "id" list them with their limits
  --devices PATH    "test" takes the devices from this file, as they stand there; when there is none yet, it
                    saves there what it finds
  --language CODE   language of the texts: en (default), de, es, fr, it, ja, zh
  --file PATH       a command from a file
  --answer VALUE    answers the next question; once these are used up, questions go to the terminal
  --cancel N        cancels the running command when the component calls back for the N-th time
  --config XML      the configuration given to the component
  --library PATH    the component; its folder holds its data files and becomes the working directory
  --help            this text

Exit status: 0 when every command got a reply, or every test passed; 1 otherwise.
)";

struct Options {
    std::string language = "en";
    std::string config = R"(<testComponent component="cpu"/>)";
    std::filesystem::path library = LoadedComponent::builtLibrary();
    std::deque<std::string> answers;
    unsigned long cancelAt = 0;
    std::vector<std::string> commands;
    bool testing = false;  // the commands are names of tests
    TestSession::Parameters parameters;
    std::string devicesFile;
    bool askingForHelp = false;
};

// The callback is a plain function, so what it needs is global.
Options options;
const LoadedComponent* component;
unsigned long callbacks = 0;
[[maybe_unused]] const char* setCallbackResult;  // never released; kept where the leak check sees it

std::string readFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error("Can't read " + path);
    std::ostringstream text;
    text << file.rdbuf();
    return text.str();
}

TestSession::Parameters::value_type splitParameter(const std::string& text) {
    const std::size_t equals = text.find('=');
    if (equals == std::string::npos) throw std::runtime_error("--set " + text + " has no value");
    return {text.substr(0, equals), text.substr(equals + 1)};
}

Options parseArguments(const std::vector<std::string>& arguments) {
    Options options;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string& argument = arguments[i];
        const auto value = [&]() -> const std::string& {
            if (++i == arguments.size()) throw std::runtime_error(argument + " needs a value");
            return arguments[i];
        };
        if (argument == "--language")
            options.language = value();
        else if (argument == "--file")
            options.commands.push_back(readFile(value()));
        else if (argument == "--answer")
            options.answers.push_back(value());
        else if (argument == "--cancel")
            options.cancelAt = std::stoul(value());
        else if (argument == "--config")
            options.config = value();
        else if (argument == "--devices")
            options.devicesFile = std::filesystem::absolute(value());
        else if (argument == "--set")
            options.parameters.insert(splitParameter(value()));
        else if (argument == "--library")
            options.library = std::filesystem::absolute(value());
        else if (argument == "--help")
            options.askingForHelp = true;
        else if (argument.rfind("--", 0) == 0)
            throw std::runtime_error("Unknown option " + argument + "\n\n" + USAGE);
        else if (argument == "test" && options.commands.empty())
            options.testing = true;
        else if (options.testing)
            options.commands.push_back(argument);
        else
            options.commands.push_back(argument.find('<') == std::string::npos ? "<" + argument + "/>"
                                                                               : argument);
    }
    return options;
}

/// False when the user cancels instead.
bool waitForInput() {
    pollfd input = {STDIN_FILENO, POLLIN, 0};
    while (!isInterrupted())
        if (poll(&input, 1, 100) != 0) return true;
    return false;
}

/// Null at the end of the input: the component then takes the question as unanswered.
char* answerQuestion() {
    static std::string reply;
    std::string answer;
    if (!options.answers.empty()) {
        answer = options.answers.front();
        options.answers.pop_front();
    } else {
        std::cout << "Answer (for buttons their number, from 0): " << std::flush;
        if (!waitForInput() || !std::getline(std::cin, answer)) return nullptr;
    }
    reply = "<promptResponse" + makeAttribute("value", answer) + "/>";
    std::cout << "[answer] " << reply << std::endl;
    return reply.data();
}

char* callback(char const* document) {
    ++callbacks;
    const bool isQuestion = std::string(document).rfind("<diagPrompt", 0) == 0;
    if (options.testing && !isQuestion)
        TestSession::show(document);
    else
        std::cout << "[callback " << callbacks << "] " << document << std::flush;
    const bool isCanceled = callbacks == options.cancelAt;
    char* const answer = isQuestion && !isCanceled ? answerQuestion() : nullptr;
    if (isCanceled || isInterrupted()) component->ExecuteXMLCommand("<cancelTest/>");  // throws
    return answer;
}

bool execute(const std::string& command) {
    std::cout << "[command] " << command << std::endl;
    try {
        const std::string reply = component->execute(command);
        std::cout << "[reply]\n" << reply << std::endl;
        return true;
    } catch (const Canceled& canceled) {
        std::cout << "[canceled] " << canceled.what() << std::endl;
    } catch (const std::exception& exception) {
        std::cout << "[exception] " << exception.what() << std::endl;
    }
    return false;
}

/// Whether all passed.
bool runTests(const LoadedComponent& loaded) {
    const TestSession session(loaded, options.devicesFile, options.parameters);
    std::ostringstream summary;
    bool allPassed = true;
    for (const std::string& test :
         options.commands.empty() ? TestSession::STANDARD_TESTS : options.commands) {
        const std::string verdict = isInterrupted() ? "not run" : session.run(test);
        summary << std::left << std::setw(12) << verdict << test << "\n";
        allPassed &= verdict == "passed";
    }
    std::cout << "\n" << summary.str() << std::flush;
    const std::string longTests = session.listLongTests();
    if (options.commands.empty() && options.devicesFile.empty() && !longTests.empty())
        std::cout << "\nThese take minutes: scripts/run test" << longTests << std::endl;
    return allPassed;
}

}  // namespace

int main(int argc, char** argv) try {
    options = parseArguments(std::vector<std::string>(argv + 1, argv + argc));
    if (options.askingForHelp || (options.commands.empty() && !options.testing)) {
        std::cout << USAGE;
        return options.askingForHelp ? 0 : 1;
    }
    listenForCtrlC();
    std::setvbuf(stdin, nullptr, _IONBF, 0);  // what is buffered can't be waited for
    std::filesystem::current_path(options.library.parent_path());
    const LoadedComponent loaded(options.library);
    component = &loaded;

    loaded.InitializeTCTranslator(options.language.c_str());
    loaded.Initialize(options.config.c_str());
    setCallbackResult = loaded.SetCallback(callback);
    bool succeeded = true;
    if (options.testing)
        succeeded = runTests(loaded);
    else
        for (const std::string& command : options.commands) succeeded &= !isInterrupted() && execute(command);
    loaded.FreeLastSetCallbackResult();
    loaded.Uninitialize(options.config.c_str());
    return succeeded ? 0 : 1;
} catch (const Canceled& canceled) {
    std::cerr << canceled.what() << std::endl;
    return 1;
} catch (const std::exception& exception) {
    std::cerr << exception.what() << std::endl;
    return 1;
}
