// A host's callback that records the documents it gets and gives prepared replies.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

/// The callback is a plain function: one recorder at a time.
class RecordingCallback {
public:
    RecordingCallback() { current = this; }
    RecordingCallback(const RecordingCallback&) = delete;
    ~RecordingCallback() { current = nullptr; }

    /// What the component gets.
    static char* call(const char* document) {
        current->documents.push_back(document);
        if (current->onDocument) current->onDocument(document);
        if (current->documents.back().rfind("<diagPrompt", 0) != 0 || current->answers.empty())
            return nullptr;
        current->reply = current->answers.front();
        current->answers.pop_front();
        return current->reply.data();
    }

    std::vector<std::string> documents;
    /// Replies to questions, in their order; none left: a null pointer.
    std::deque<std::string> answers;
    /// Runs inside each call and may throw.
    std::function<void(const std::string&)> onDocument;

private:
    inline static RecordingCallback* current = nullptr;
    std::string reply;
};
