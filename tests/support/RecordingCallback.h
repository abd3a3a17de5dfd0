// A host's callback that records the documents it gets and gives prepared replies.
#pragma once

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
        const std::string copy = document;
        current->documents.push_back(copy);
        return const_cast<char*>(current->respond ? current->respond(copy) : nullptr);
    }

    std::vector<std::string> documents;
    /// The reply to a document, null by default. It may throw and may call the component.
    std::function<const char*(const std::string&)> respond;

private:
    inline static RecordingCallback* current = nullptr;
};
