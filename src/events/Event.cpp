#include "events/Event.h"

Event operator+(Event event, const UserMessage& detail) {
    event.addDetail(detail);
    return event;
}
