// Tells the user what was changed in his texts, unless he doesn't want to hear it.
#pragma once

#include "Deferred.h"

#include <QStringList>

class QWidget;

namespace mdlStringConvMsg {

// Nothing when there are no changes. Forced: also when the notice is switched off.
void ShowStringConvMessage(QWidget* owner, const QStringList& changes, bool force = false);

} // namespace mdlStringConvMsg

// The changes of all texts that come in together, told once. The owner is asked for when it is time to tell.
class ConversionNotice {
public:
    explicit ConversionNotice(std::function<QWidget*()> owner);

    void add(const QStringList& changes); // to be told soon
    void show();                          // at once
    void putOff();                        // until somebody adds to them, or shows them
    void resume();
    void forget();

private:
    std::function<QWidget*()> m_owner;
    QStringList m_changes;
    Deferred m_soon;
};
