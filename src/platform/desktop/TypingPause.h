// Waits until nobody has typed or clicked for a second. A message that opens earlier takes keys that were
// meant for a field, and a blank would press its button.
#pragma once

#include "Deferred.h"

#include <QPointer>
#include <QWidget>

class TypingPause : public QObject {
public:
    explicit TypingPause(std::function<void()> step);

    void request();
    void cancel();
    bool isPending() const { return m_soon.isPending(); }

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    bool isNow() const;

    QPointer<QWidget> m_dialog; // in front at the request
    bool m_isComposing = false; // with an input method
    Deferred m_soon;
};
