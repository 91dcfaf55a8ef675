// The controls of options, made from their rows in the table. A dialog takes a page of them, says which are
// enabled, and has them stored.
#pragma once

#include "Options.h"

#include <QObject>
#include <QWidget>

#include <functional>
#include <map>
#include <optional>

class QGridLayout;
class QLineEdit;
class QWidget;

class OptionFields : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;

    QWidget* addPage(OptionPage page);
    // A box below the others of a page, for what else it offers.
    static QGridLayout* addGroup(QWidget* page, const QString& heading);

    // As they are stored. Without a job its options are off.
    void load(std::optional<JobOptions> job = {});
    void reset(OptionPage page);
    // Where nothing is chosen, what was stored stays. Throws when something can't be kept.
    void store(std::optional<OptionPage> only = {}) const;
    void storeIn(JobOptions& job, std::optional<OptionPage> only = {}) const;

    std::optional<int> value(Option option) const; // nothing when no choice has the stored number
    bool isOn(Option option) const { return value(option) == 1; }
    void set(Option option, int value);
    void enable(Option option, bool on);
    bool isEnabled(Option option) const;

signals:
    void changed();

private:
    struct Field {
        QWidgetList parts; // with its labels
        std::function<void(int)> show;
        std::function<std::optional<int>()> read;
        QLineEdit* text = nullptr; // of a folder, which has no number
    };
    Field makeCheck(const OptionInfo& info, QGridLayout& group);
    Field makeButtons(const OptionInfo& info, QGridLayout& group);
    Field makeList(const OptionInfo& info, QGridLayout& group);
    Field makeNumber(const OptionInfo& info, QGridLayout& group);
    Field makeFolder(const OptionInfo& info, QGridLayout& group);
    Field make(const OptionInfo& info, QGridLayout& group);

    std::map<Option, Field> m_fields;
    bool m_hasJob = false;
};
