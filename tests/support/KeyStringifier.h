// Renders messages without a messages file: "msg12", and with parameters "msg12 3 text".
#pragma once

#include <string>

#include "events/UserMessageStringifier.h"
#include "foundation/Utility.h"

class KeyStringifier : public UserMessageStringifier {
public:
    std::string getString(const UserMessage& message) const override {
        std::string text = "msg" + std::to_string(message.getKey().getValue());
        for (const UserMessage::Parameter& parameter : message.getParameters())
            text += " " + renderAs<std::string, int, long, long long, char, double, long double, UINT8,
                                   UINT16, UINT32, UINT64>(parameter.value);
        return text;
    }
    void setLanguage(const std::string& chosen) override { language = chosen; }

    std::string language;

private:
    template <typename... Types>
    static std::string renderAs(const boost::any& value) {
        std::string text;
        ((value.type() == typeid(Types) ? void(text = Utility::stringify(boost::any_cast<Types>(value)))
                                        : void()),
         ...);
        return text;
    }
};
