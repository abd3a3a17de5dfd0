// A test controller for the command line: loads the component, sends it commands and shows what comes back.
#include <unistd.h>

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

#include "LoadedComponent.h"
#include "TestSession.h"
#include "events/Canceled.h"

namespace {

const char USAGE[] = R"(Usage: test_controller [option...] command...
       test_controller [option...] test [NAME...]

Sends each command to the component and prints everything that comes back. A command is a line of XML, or a
word that stands for an element without attributes: "catalog" is "<catalog/>".

"test" finds the processors, runs the named tests on them (without a name: all that need nothing but the
processors) and shows what a technician wants to know.

  --language CODE   language of the texts: en (default), de, es, fr, it, ja, zh
  --file PATH       a command from a file
  --answer VALUE    answers the next question; once these are used up, questions go to the terminal
  --cancel N        cancels the running command when the component calls back for the N-th time
  --config XML      the configuration given to the component
  --library PATH    the component; its folder holds its data files and becomes the working directory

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
        else if (argument == "--library")
            options.library = std::filesystem::absolute(value());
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

std::string escape(const std::string& text) {
    std::string escaped;
    for (const char character : text) {
        if (character == '&')
            escaped += "&amp;";
        else if (character == '<')
            escaped += "&lt;";
        else if (character == '"')
            escaped += "&quot;";
        else
            escaped += character;
    }
    return escaped;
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
        if (!std::getline(std::cin, answer)) return nullptr;
    }
    reply = "<promptResponse value=\"" + escape(answer) + "\"/>";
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
    if (callbacks == options.cancelAt) component->ExecuteXMLCommand("<cancelTest/>");  // throws
    return isQuestion ? answerQuestion() : nullptr;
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
    const std::filesystem::path saved =
        std::filesystem::temp_directory_path() / ("devices-" + std::to_string(::getpid()) + ".xml");
    const TestSession session(loaded, saved.string());
    std::ostringstream summary;
    bool allPassed = true;
    for (const std::string& test :
         options.commands.empty() ? TestSession::STANDARD_TESTS : options.commands) {
        const std::string verdict = session.run(test);
        summary << std::left << std::setw(12) << verdict << test << "\n";
        allPassed &= verdict == "passed";
    }
    std::cout << "\n" << summary.str() << std::flush;
    return allPassed;
}

}  // namespace

int main(int argc, char** argv) try {
    options = parseArguments(std::vector<std::string>(argv + 1, argv + argc));
    if (options.commands.empty() && !options.testing) {
        std::cout << USAGE;
        return 1;
    }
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
        for (const std::string& command : options.commands) succeeded &= execute(command);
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
