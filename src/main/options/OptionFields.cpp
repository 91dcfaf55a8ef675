/*
 * Builds the controls of options from their table and carries values between them and the stores.
 * addPage() makes a Field for each option that has a control: its widgets, and functions that show
 * and read a number, or a text line for a folder. The other methods work through these Fields
 * without knowing the kind of control. Options with inJob belong to the open job and go through
 * storeIn(), the others through store(). Pages have to be added before values are loaded, since
 * load() reaches only the Fields that exist.
 */
#include "OptionFields.h"

#include "CSHBF.h"
#include "CountBox.h"
#include "Failure.h"
#include "Icons.h"
#include "basStandardCtrl.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QComboBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QRadioButton>
#include <QToolButton>

namespace {

constexpr int indent = 22;  // of what depends on the control above it
constexpr int columns = 4;  // label, field, label, room
constexpr int longest = 46; // letters of buttons that stand side by side

// A field between its labels. Without one before it, it stands below what it depends on.
QWidgetList place(const OptionInfo& info, QWidget* field, QGridLayout& group) {
    // The part of the key after the last slash.
    field->setObjectName(info.key.section(u'/', -1));
    // An underscore in the caption marks the place of the field: "Every_minutes" gives a label
    // before and one after, "_minutes" only the one after. A missing part reads as empty and makes
    // no label.
    const QStringList texts = info.control.caption.split(u'_');
    // The field has to come first, as isEnabled() asks the first part.
    QWidgetList parts{field};
    const auto label = [&](int part) -> QWidget* {
        const QString text = texts.value(part).trimmed();
        if (text.isEmpty()) return nullptr;
        auto* label = new QLabel(text);
        label->setBuddy(field);
        parts << label;
        return label;
    };
    const int row = group.rowCount();
    if (QWidget* before = label(0)) {
        group.addWidget(before, row, 0);
        group.addWidget(field, row, 1);
        if (QWidget* after = label(1)) group.addWidget(after, row, 2);
        return parts;
    }
    auto* line = new QHBoxLayout;
    line->addSpacing(indent);
    line->addWidget(field);
    if (QWidget* after = label(1)) line->addWidget(after);
    line->addStretch();
    group.addLayout(line, row, 0, 1, columns);
    return parts;
}

} // namespace

QGridLayout* OptionFields::addGroup(QWidget* page, const QString& heading) {
    // The first group gives the page its column. Later calls take the layout for a QVBoxLayout, so
    // a page handed in must have that kind or none.
    if (!page->layout()) (new QVBoxLayout(page))->setContentsMargins({});
    auto* pageLayout = static_cast<QVBoxLayout*>(page->layout());
    QWidget* box = heading.isEmpty() ? new QWidget : new QGroupBox(heading);
    auto* group = new QGridLayout(box);
    // The last column takes the spare width, so labels and fields stay together at the left.
    group->setColumnStretch(columns - 1, 1);
    pageLayout->addWidget(box);
    return group;
}

QWidget* OptionFields::addPage(OptionPage page) {
    auto* widget = new QWidget;
    QGridLayout* group = nullptr;
    for (const OptionInfo& info : Options::all()) {
        if (info.page != page || info.control.kind == OptionControl::None) continue;
        // A heading opens a new box, and options without one join the box before them. The order
        // of the table is thus the order on the page.
        if (!group || !info.heading.isEmpty()) group = addGroup(widget, info.heading);
        m_fields[info.option] = make(info, *group);
        if (info.control.note.isEmpty()) continue;
        auto* note = new QLabel(info.control.note);
        note->setWordWrap(true);
        group->addWidget(note, group->rowCount(), 0, 1, columns);
    }
    return widget;
}

OptionFields::Field OptionFields::make(const OptionInfo& info, QGridLayout& group) {
    switch (info.control.kind) {
    case OptionControl::Buttons:
        return makeButtons(info, group);
    case OptionControl::List:
        return makeList(info, group);
    case OptionControl::Number:
        return makeNumber(info, group);
    case OptionControl::Folder:
        return makeFolder(info, group);
    default:
        return makeCheck(info, group);
    }
}

OptionFields::Field OptionFields::makeCheck(const OptionInfo& info, QGridLayout& group) {
    auto* box = new QCheckBox(info.control.caption);
    box->setObjectName(info.key.section(u'/', -1));
    connect(box, &QCheckBox::toggled, this, &OptionFields::changed);
    group.addWidget(box, group.rowCount(), 0, 1, columns);
    // Any number but 0 ticks the box; it reads back as 1 or 0, which isOn() relies on.
    return {
        {box}, [box](int value) { box->setChecked(value != 0); }, [box] { return int(box->isChecked()); }};
}

// Side by side when they are short.
OptionFields::Field OptionFields::makeButtons(const OptionInfo& info, QGridLayout& group) {
    const QList<OptionChoice>& choices = info.control.choices;
    qsizetype letters = 0;
    for (const OptionChoice& choice : choices)
        letters += choice.text.size();
    auto* buttons = new QButtonGroup(this);
    // Up to 46 letters in all stand in a row: texts of 10, 15 and 20 make 45 and fit, while 10, 15
    // and 22 make 47 and are stacked.
    auto* line = new QBoxLayout(letters <= longest ? QBoxLayout::LeftToRight : QBoxLayout::TopToBottom);
    // Without a heading the buttons belong to the control above and are set in like other
    // dependent fields.
    line->setContentsMargins(info.heading.isEmpty() ? indent : 0, 0, 0, 0);
    Field field;
    for (const OptionChoice& choice : choices) {
        auto* button = new QRadioButton(choice.text);
        // The value is added to the key, so that buttons of one option have different names.
        button->setObjectName(info.key + QString::number(choice.value));
        buttons->addButton(button, choice.value);
        line->addWidget(button);
        field.parts << button;
    }
    if (line->direction() == QBoxLayout::LeftToRight) line->addStretch();
    group.addLayout(line, group.rowCount(), 0, 1, columns);
    // Going from one button to another toggles both, so changed() comes twice; its receivers must
    // bear that.
    connect(buttons, &QButtonGroup::idToggled, this, &OptionFields::changed);
    field.show = [buttons](int value) { buttons->button(value)->setChecked(true); };
    field.read = [buttons] { return buttons->checkedId(); };
    return field;
}

OptionFields::Field OptionFields::makeList(const OptionInfo& info, QGridLayout& group) {
    auto* list = new QComboBox;
    for (const OptionChoice& choice : info.control.choices)
        list->addItem(choice.text, choice.value);
    list->setMaxVisibleItems(list->count());
    connect(list, &QComboBox::currentIndexChanged, this, &OptionFields::changed);
    // A number that no entry has gives index -1, an empty box. It then reads as nothing, and
    // store() leaves the stored number alone.
    return {place(info, list, group), [list](int value) { list->setCurrentIndex(list->findData(value)); },
            [list] {
                const QVariant value = list->currentData();
                return value.isValid() ? std::optional(value.toInt()) : std::nullopt;
            }};
}

OptionFields::Field OptionFields::makeNumber(const OptionInfo& info, QGridLayout& group) {
    auto* number = new CountBox;
    number->setRange(info.control.least, info.control.most);
    number->setSingleStep(info.control.step);
    // Unlike the boxes, buttons and lists, a number doesn't send changed(), so states that hang on
    // one would not follow it.
    return {place(info, number, group), [number](int value) { number->setValue(value); },
            [number] {
                // Takes in what was typed but not yet confirmed, as when OK is reached by a key.
                number->interpretText();
                return number->value();
            }};
}

OptionFields::Field OptionFields::makeFolder(const OptionInfo& info, QGridLayout& group) {
    auto* box = new QWidget;
    auto* text = new QLineEdit;
    auto* browse = new QToolButton;
    text->setMinimumWidth(300);
    basStandardCtrl::SelectAllOnFocus(text);
    browse->setIcon(Icons::get("folder-open"));
    browse->setToolTip("フォルダの参照");
    connect(browse, &QToolButton::clicked, text, [text] {
        CSHBF folders;
        folders.Title = "フォルダを選択してください。";
        folders.RootID = -1;
        folders.Path = text->text();
        // Nothing chosen comes back as an empty text, and the old folder stays.
        if (const QString chosen = folders.Show(text->window()); !chosen.isEmpty()) text->setText(chosen);
    });
    auto* line = new QHBoxLayout(box);
    line->setContentsMargins({});
    line->addWidget(text, 1);
    line->addWidget(browse);
    // The label's buddy is the box; the proxy passes the focus on to the text line.
    box->setFocusProxy(text);
    box->setFocusPolicy(text->focusPolicy()); // for the key of its label
    // show and read stay empty here, so other methods must look at text, or test show, before they
    // call them.
    return {.parts = place(info, box, group), .text = text};
}

// --- values ----------------------------------------------------------------------------------------------

void OptionFields::load(std::optional<JobOptions> job) {
    // Kept for reset(), which must leave the options of a missing job off.
    m_hasJob = job.has_value();
    for (const auto& [option, field] : m_fields) {
        const OptionInfo& info = Options::info(option);
        if (field.text) {
            field.text->setText(Options::text(option));
        } else if (info.inJob) {
            field.show(job ? Options::meaning(info, info.inJob(*job)) : 0);
        } else {
            field.show(Options::value(option));
        }
    }
    // Sent even if no control changed, so that the states are worked out at least once after
    // loading.
    emit changed();
}

// A folder stays.
void OptionFields::reset(OptionPage page) {
    for (const auto& [option, field] : m_fields) {
        const OptionInfo& info = Options::info(option);
        // A folder has no show function and is passed over by that.
        if (info.page == page && field.show && (!info.inJob || m_hasJob)) field.show(info.usual);
    }
    emit changed();
}

void OptionFields::store(std::optional<OptionPage> only) const {
    bool isKept = true;
    for (const auto& [option, field] : m_fields) {
        const OptionInfo& info = Options::info(option);
        if (info.inJob || (only && info.page != *only)) continue;
        if (field.text) {
            // The call stands before the &&, so that the remaining options are still stored after
            // one has failed. The failure is reported once, at the end.
            isKept = Options::store(option, field.text->text()) && isKept;
        } else if (const auto value = field.read()) {
            isKept = Options::store(option, *value) && isKept;
        }
    }
    if (!isKept) throw Failure(Failure::DeviceError, "設定を保存できません。");
}

void OptionFields::storeIn(JobOptions& job, std::optional<OptionPage> only) const {
    for (const auto& [option, field] : m_fields) {
        const OptionInfo& info = Options::info(option);
        // inJob() gives access to the option's place in the job, which is written directly. With
        // nothing chosen it becomes 0, unlike in store().
        if (info.inJob && (!only || info.page == *only)) info.inJob(job) = field.read().value_or(0);
    }
}

std::optional<int> OptionFields::value(Option option) const {
    // at() throws for an option that has no control, so this and the methods below may be asked
    // only about options on added pages.
    return m_fields.at(option).read();
}

void OptionFields::set(Option option, int value) {
    m_fields.at(option).show(value);
}

void OptionFields::enable(Option option, bool on) {
    // The labels are among the parts and turn grey with the field.
    for (QWidget* part : m_fields.at(option).parts)
        part->setEnabled(on);
}

bool OptionFields::isEnabled(Option option) const {
    return m_fields.at(option).parts.first()->isEnabled();
}
