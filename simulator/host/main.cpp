// A test controller for the command line: loads the component, sends it commands and shows what comes back.
#include <poll.h>
#include <unistd.h>

#include <boost/program_options.hpp>

#include <algorithm>
#include <cstdio>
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
#include "simulator/Assignment.h"

namespace {

namespace po = boost::program_options;

const char USAGE[] = R"(Usage: test_controller [option...] command...
       test_controller [option...] test [NAME...]

Sends each command to the component and prints everything that comes back. A command is a line of XML, or a
word that stands for an element without attributes: "catalog" is "<catalog/>".

"test" finds the processors, runs the named tests on them (without a name: those that take seconds) and shows
what a technician wants to know. Ctrl-C cancels.

)";

const char EXIT_STATUS[] = R"(
Exit status: 0 when every command got a reply, or every test passed; 1 otherwise.
)";

struct Options {
    std::string language = "en";
    std::string config = R"(<testComponent component="cpu"/>)";
    std::string library = LoadedComponent::builtLibrary();
    std::vector<std::string> answers;
    unsigned long cancelAt = 0;
    std::vector<std::string> commands;
    bool testing = false;  // the commands are names of tests
    std::vector<Assignment> parameters;
    std::string devicesFile;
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

po::options_description describeOptions() {
    po::options_description description(110);
    auto add = description.add_options();
    add("set", po::value(&options.parameters)->value_name("NAME=VALUE"),
        "a parameter for \"test\"; \"catalog\" and \"id\" list them with their limits");
    add("devices", po::value(&options.devicesFile)->value_name("PATH"),
        "\"test\" takes the devices from this file, as they stand there; when there is none yet, it saves "
        "there what it finds");
    add("language", po::value(&options.language)->value_name("CODE"),
        "language of the texts: en (default), de, es, fr, it, ja, zh");
    add("file", po::value<std::vector<std::string>>()->value_name("PATH"), "a command from a file");
    add("answer", po::value(&options.answers)->value_name("VALUE"),
        "answers the next question; once these are used up, questions go to the terminal");
    add("cancel", po::value(&options.cancelAt)->value_name("N"),
        "cancels the running command when the component calls back for the N-th time");
    add("config", po::value(&options.config)->value_name("XML"), "the configuration given to the component");
    add("library", po::value(&options.library)->value_name("PATH"),
        "the component; its folder holds its data files and becomes the working directory");
    add("help", "this text");
    return description;
}

/// Commands in their order, from files and as words.
void addCommand(const po::option& option) {
    if (option.string_key == "file") {
        options.commands.push_back(readFile(option.value[0]));
    } else if (option.string_key == "command") {
        const std::string& word = option.value[0];
        if (word == "test" && options.commands.empty())
            options.testing = true;
        else
            options.commands.push_back(
                options.testing || word.find('<') != std::string::npos ? word : "<" + word + "/>");
    }
}

/// Whether the user asks for help.
bool readArguments(int argc, char* argv[]) {
    const po::options_description description = describeOptions();
    po::options_description all;
    all.add(description).add_options()("command", po::value<std::vector<std::string>>());
    const po::parsed_options parsed = po::command_line_parser(argc, argv)
                                          .options(all)
                                          .positional(po::positional_options_description().add("command", -1))
                                          .run();
    po::variables_map given;
    po::store(parsed, given);
    po::notify(given);
    // The working directory will change.
    options.library = std::filesystem::absolute(options.library);
    if (!options.devicesFile.empty()) options.devicesFile = std::filesystem::absolute(options.devicesFile);
    std::for_each(parsed.options.begin(), parsed.options.end(), addCommand);
    return given.count("help");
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
        options.answers.erase(options.answers.begin());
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
    const TestSession session(loaded, options.devicesFile,
                              {options.parameters.begin(), options.parameters.end()});
    std::ostringstream summary;
    const auto report = [&](const std::string& verdict, const std::string& what) {
        summary << std::left << std::setw(12) << verdict << what << "\n";
    };
    for (const std::string& error : session.getErrors()) report("failed", error);
    bool allPassed = session.getErrors().empty();
    bool allOffered = true;
    for (const std::string& test :
         options.commands.empty() ? TestSession::STANDARD_TESTS : options.commands) {
        const std::string verdict = isInterrupted() ? "not run" : session.run(test);
        report(verdict, test);
        allPassed &= verdict == "passed";
        allOffered &= verdict != "not offered";
    }
    std::cout << "\n" << summary.str() << std::flush;
    if (const std::string offered = session.listTests(); !allOffered && !offered.empty())
        std::cout << "\nThese are offered:" << offered << std::endl;
    const std::string longTests = session.listTests(TestSession::STANDARD_TESTS);
    if (options.commands.empty() && options.devicesFile.empty() && !longTests.empty())
        std::cout << "\nThese take minutes: scripts/run test" << longTests << std::endl;
    return allPassed;
}

}  // namespace

int main(int argc, char** argv) try {
    const bool askingForHelp = readArguments(argc, argv);
    if (askingForHelp || (options.commands.empty() && !options.testing)) {
        std::cout << USAGE << describeOptions() << EXIT_STATUS;
        return askingForHelp ? 0 : 1;
    }
    listenForInterrupts();
    std::setvbuf(stdin, nullptr, _IONBF, 0);  // what is buffered can't be waited for
    std::filesystem::current_path(std::filesystem::path(options.library).parent_path());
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
