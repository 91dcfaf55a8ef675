// What all windows do alike with keys, clicks, the wheel and the keyboard, whatever widget they meet. Each
// rule stands by itself; only what is typed ahead (TypedAhead) is kept before any other one hears of it.
#pragma once

#include <memory>
#include <vector>

class QEvent;
class QObject;

class EventRule {
public:
    virtual ~EventRule() = default;

    // Who gets the event, before anybody has heard of it.
    virtual QObject* receiverOf(QObject* receiver, const QEvent& /*event*/) { return receiver; }
    // Hears the events that nothing else has kept from their receivers. True keeps this one.
    virtual bool takes(QObject* /*receiver*/, QEvent& /*event*/) { return false; }
};

std::vector<std::unique_ptr<EventRule>> makeEventRules();
