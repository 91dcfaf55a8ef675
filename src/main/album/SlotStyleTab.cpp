/*
 * Builds the controls for one kind of slot looks and turns SlotStyles into their states and back.
 * The make functions note each list and colour button together with a pointer to the member of
 * SlotStyles it stands for, so setStyles and styles run over m_lists and m_colors without asking
 * for the kind. Controls that another kind has stay null here, and the shared functions test for
 * that. User input is announced by edited through the signals activated and clicked; what
 * setStyles changes raises others, which bring pictures, texts and enabled states up to date.
 */
#include "SlotStyleTab.h"

#include "CFont.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QColorDialog>
#include <QComboBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPainter>
#include <QPushButton>
#include <QRadioButton>

#include <algorithm>

namespace {

// The place in this table is at once the value of DispMode, the id of the radio button and the fit
// that sampleOf draws, so the order can't be changed on its own.
constexpr struct {
    const char* caption;
    const char* explanation;
} fits[] = {
    {"枠の狭い方に合わせる (標準) (&N)", "画像の縦横比をそのままに、枠の狭い方に合わせて表示します。(標準)"},
    {"枠の広い方に合わせる (&W)",
     "画像を枠の広い方に合わせ、常に枠の中心に表示します。印刷する写真の大きさは揃いますが、"
     "枠からはみ出る上下または左右の部分は表示されません。"},
    {"枠に合わせる (縦横比を変える) (&S)",
     "画像を枠一杯に引き伸ばして表示します。印刷する写真の大きさは揃いますが、"
     "枠と写真の縦横比が異なると画像が大きくゆがむことがあります。"},
};

// A picture in its box: a ball tells whether it keeps its shape.
QPixmap sampleOf(int fit, double ratio) {
    const QRectF box(1, 1, 94, 54);
    // At a ratio of 2 the pixmap gets 192 x 112 pixels, but once the ratio is set the painter
    // still counts in 96 x 56.
    QPixmap sample(QSize(96, 56) * ratio);
    sample.setDevicePixelRatio(ratio);
    sample.fill(Qt::white);
    // The picture is 4:3, the box 94 x 54. Fit 0 gives 72 x 54 with room at the sides, fit 1 gives
    // 94 x 70.5, and fit 2 keeps the size of the box and so loses the shape.
    QSizeF size = box.size();
    if (fit != 2)
        size = QSizeF(4, 3).scaled(size, fit == 0 ? Qt::KeepAspectRatio : Qt::KeepAspectRatioByExpanding);
    QRectF picture({}, size);
    picture.moveCenter(box.center());
    QPainter painter(&sample);
    painter.setRenderHint(QPainter::Antialiasing);
    // With fit 1 the picture is higher than the box by 8.25 at the top and at the bottom; the
    // clipping cuts that off.
    painter.setClipRect(box);
    painter.fillRect(picture, QColor(0x9c, 0xc4, 0xe4));
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(0xe8, 0x8d, 0x3a));
    // 0.45 of the width and 0.6 of the height are equal at 4:3: 72 x 54 gives 32.4 both ways, a
    // circle. Stretched to 94 x 54 it becomes 42.3 x 32.4, a flat ellipse.
    QRectF ball({}, QSizeF(size.width() * 0.45, size.height() * 0.6));
    ball.moveCenter(picture.center());
    painter.drawEllipse(ball);
    painter.setPen(QColor(0x60, 0x60, 0x60));
    painter.setBrush(Qt::NoBrush);
    painter.drawRect(box);
    return sample;
}

} // namespace

SlotStyleTab::SlotStyleTab(Looks kind, QWidget* parent) : QWidget(parent), looks(kind) {
    if (looks == Looks::Lines)
        makeLines();
    else if (looks == Looks::Frames)
        makeFrames();
    else
        makeFits();
    // What a slot's own numbers fall back on: a list keeps its entry when it has none for them.
    setStyles(SlotStyles());
    // Comes second, so the defaults remain just in lists that have no entry for the user's number;
    // colours, check boxes and the fit are overwritten in any case.
    setStyles(SlotStyles::ofSettings());
}

// --- controls --------------------------------------------------------------------------------------------

QComboBox* SlotStyleTab::addList(const QString& name, int SlotStyles::*member) {
    auto* box = new QComboBox;
    box->setObjectName(name);
    box->setMaxVisibleItems(15);
    // activated comes when the user picks an entry, currentIndexChanged also when setStyles or the
    // first addItem moves the index. Joining edited to the latter would report changes nobody
    // made.
    connect(box, &QComboBox::activated, this, &SlotStyleTab::edited);
    connect(box, &QComboBox::currentIndexChanged, this, &SlotStyleTab::showStates);
    m_lists << List{box, member};
    return box;
}

// Widths are kept in thousandths of a millimetre: 50 reads "0.05 mm", 1200 reads "1.20 mm". The
// steps grow with the width, so numbers such as 150 or 1100 have no entry.
void SlotStyleTab::addWidths(QComboBox* list) {
    const auto add = [list](int width) {
        list->addItem(QString::number(width / 1000.0, 'f', 2) + " mm", width);
    };
    add(50);
    for (int width = 100; width <= 1000; width += 100)
        add(width);
    for (int width = 1200; width <= 3000; width += 200)
        add(width);
}

QPushButton* SlotStyleTab::addColor(const QString& name, const QString& caption, int SlotStyles::*member) {
    auto* button = new QPushButton(caption);
    button->setObjectName(name);
    // Otherwise Enter in a dialog could press this button and open the colour dialog.
    button->setAutoDefault(false);
    button->setIconSize({32, 14});
    // The handler keeps the place and no reference, because m_colors may move its items when later
    // buttons are added.
    const qsizetype place = m_colors.size();
    m_colors << Color{button, member, 0};
    connect(button, &QPushButton::clicked, this, [this, place] {
        Color& color = m_colors[place];
        const QColor chosen = QColorDialog::getColor(Fonts::color(unsigned(color.value)), this);
        // A cancelled dialog gives an invalid colour: the old one stays and nothing is announced.
        if (!chosen.isValid()) return;
        color.value = int(Fonts::rgb(chosen));
        showColors();
        emit edited();
    });
    return button;
}

void SlotStyleTab::makeLines() {
    auto* lines = new QGroupBox("罫線");
    auto* fields = new QGridLayout(lines);
    chkRuledStyle = new QCheckBox("行間に罫線を表示する(&L)");
    chkRuledStyle->setObjectName("chkRuledStyle");
    QComboBox* pattern = addList("cboRuledStyle", &SlotStyles::RuledStyle);
    // No entry has 0, the number for no ruled lines: setStyles clears the check box for a style
    // the list lacks, and styles writes 0 when the box is clear.
    pattern->addItem("実線", -1);
    pattern->addItem("点線 (短)", -2);
    pattern->addItem("点線 (中)", -3);
    pattern->addItem("点線 (長)", -4);
    QComboBox* width = addList("cboRuledWidth", &SlotStyles::RuledWidth);
    addWidths(width);
    const auto addField = [](QGridLayout* grid, const QString& caption, QWidget* field) {
        auto* label = new QLabel(caption);
        label->setBuddy(field);
        // With the check box in row 0, rowCount is the next free row: the first field lands in row
        // 1, the second in row 2.
        const int row = grid->rowCount();
        grid->addWidget(label, row, 0);
        grid->addWidget(field, row, 1);
        grid->setColumnStretch(2, 1);
    };
    fields->addWidget(chkRuledStyle, 0, 0, 1, 3);
    addField(fields, "線の種類(&T):", pattern);
    addField(fields, "線の太さ(&W):", width);
    QPushButton* color = addColor("cmdRuledColor", "選択(&C)...", &SlotStyles::RuledColor);
    addField(fields, "線の色:", color);
    m_lines << Line{pattern, width, color};

    auto* pitch = new QGroupBox("行間隔");
    auto* pitchFields = new QGridLayout(pitch);
    // Must exist before cboRowInterval is filled: the first item added there changes the index and
    // calls showStates, which uses both.
    chkRowInterval = new QCheckBox("文字サイズにあわせる(&U)");
    chkRowInterval->setObjectName("chkRowInterval");
    cboRowInterval = addList("cboRowInterval", &SlotStyles::RowInterval);
    // Runs 3.0, 3.5 and so on to 10.0 mm, then in whole millimetres to 20.0.
    for (int distance = 3000; distance <= 20000; distance += distance < 10000 ? 500 : 1000)
        cboRowInterval->addItem(QString::number(distance / 1000.0, 'f', 1) + " mm", distance);
    pitchFields->addWidget(chkRowInterval, 0, 0, 1, 3);
    addField(pitchFields, "間隔(&I):", cboRowInterval);

    auto* note =
        new QLabel("※印刷内容を Lumidex 5.0 に合わせるには、[行間に罫線を表示する] のチェックを外し、"
                   "行間隔の [文字サイズにあわせる] にチェックを付けて下さい。");
    note->setWordWrap(true);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(lines);
    layout->addWidget(pitch);
    layout->addWidget(note);
    layout->addStretch();

    // Ruled lines need a fixed distance.
    connect(chkRuledStyle, &QCheckBox::toggled, this, [this](bool on) {
        // This raises toggled of the other box but not its clicked, so one click by the user gives
        // one edited. It comes after toggled, when both boxes are settled.
        if (on) chkRowInterval->setChecked(false);
        showStates();
    });
    connect(chkRowInterval, &QCheckBox::toggled, this, &SlotStyleTab::showStates);
    connect(chkRuledStyle, &QCheckBox::clicked, this, &SlotStyleTab::edited);
    connect(chkRowInterval, &QCheckBox::clicked, this, &SlotStyleTab::edited);
}

void SlotStyleTab::makeFrames() {
    // The name becomes part of the object names: "Picture" gives cboPictureBorderStyle,
    // cboPictureBorderWidth and cmdPictureBorderColor.
    static constexpr struct {
        const char* heading;
        const char* name;
        const char* color;
        int SlotStyles::*style;
        int SlotStyles::*width;
        int SlotStyles::*rgb;
    } frames[] = {
        {"写真の枠", "Picture", "選択(&P)...", &SlotStyles::BorderStyle, &SlotStyles::BorderWidth,
         &SlotStyles::BorderColor},
        {"コメントの枠", "Comment", "選択(&C)...", &SlotStyles::CommentBorderStyle,
         &SlotStyles::CommentBorderWidth, &SlotStyles::CommentBorderColor},
        {"図の枠", "Figure", "選択(&F)...", &SlotStyles::FigureBorderStyle, &SlotStyles::FigureBorderWidth,
         &SlotStyles::FigureBorderColor},
    };
    auto* layout = new QVBoxLayout(this);
    for (const auto& frame : frames) {
        const QString name = frame.name;
        auto* group = new QGroupBox(frame.heading);
        auto* fields = new QHBoxLayout(group);
        QComboBox* style = addList("cbo" + name + "BorderStyle", frame.style);
        // Unlike the ruled line, a frame has no check box: 0 is an entry of its own, and
        // showStates reads it to disable width and colour.
        style->addItem("(なし)", 0);
        style->addItem("実線", 1);
        QComboBox* width = addList("cbo" + name + "BorderWidth", frame.width);
        addWidths(width);
        fields->addWidget(new QLabel("種類:"));
        fields->addWidget(style);
        fields->addSpacing(12);
        fields->addWidget(new QLabel("太さ:"));
        fields->addWidget(width);
        fields->addSpacing(12);
        fields->addWidget(new QLabel("色:"));
        QPushButton* color = addColor("cmd" + name + "BorderColor", frame.color, frame.rgb);
        fields->addWidget(color);
        // Added once all three controls exist, since filling the lists already calls showStates,
        // which goes through m_lines.
        m_lines << Line{style, width, color};
        fields->addStretch();
        layout->addWidget(group);
    }
    layout->addStretch();
}

void SlotStyleTab::makeFits() {
    auto* layout = new QGridLayout(this);
    optDispMode = new QButtonGroup(this);
    for (int fit = 0; fit < 3; ++fit) {
        auto* picture = new QLabel;
        picture->setPixmap(sampleOf(fit, devicePixelRatioF()));
        auto* option = new QRadioButton(fits[fit].caption);
        option->setObjectName(QString("optDispMode%1").arg(fit));
        optDispMode->addButton(option, fit);
        layout->addWidget(picture, fit, 0);
        layout->addWidget(option, fit, 1);
    }
    lblDispModeInfo = new QLabel;
    lblDispModeInfo->setObjectName("lblDispModeInfo");
    lblDispModeInfo->setWordWrap(true);
    lblDispModeInfo->setAlignment(Qt::AlignLeft | Qt::AlignTop);
    lblDispModeInfo->setMinimumHeight(4 * fontMetrics().lineSpacing()); // of the longest
    layout->addWidget(lblDispModeInfo, 3, 0, 1, 2);
    layout->setColumnStretch(1, 1);
    layout->setRowStretch(4, 1);
    // idToggled comes for the button that goes off as well as for the one that goes on, and also
    // when setStyles checks one. So showFit asks the group which is checked instead of using the
    // id.
    connect(optDispMode, &QButtonGroup::idToggled, this, &SlotStyleTab::showFit);
    connect(optDispMode, &QButtonGroup::idClicked, this, &SlotStyleTab::edited);
}

// --- values ----------------------------------------------------------------------------------------------

void SlotStyleTab::setStyles(const SlotStyles& styles) {
    // findData gives -1 for a number without an entry. A list at 100 that is given 150 stays at
    // 100, and styles then returns 100.
    for (const List& list : std::as_const(m_lists))
        if (const int place = list.box->findData(styles.*list.member); place >= 0)
            list.box->setCurrentIndex(place);
    for (Color& color : m_colors)
        color.value = styles.*color.member;
    if (chkRuledStyle) {
        // In this tab the first line is the ruled one.
        const bool isRuled = m_lines.first().style->findData(styles.RuledStyle) >= 0;
        chkRuledStyle->setChecked(isRuled);
        // Without ruled lines, an interval that has no entry, such as 0, means that the distance
        // follows the letters. With them the box stays clear even for 0, and the list keeps the
        // distance it had.
        chkRowInterval->setChecked(!isRuled && cboRowInterval->findData(styles.RowInterval) < 0);
    }
    // The group has no button for other ids and would return null: 7 checks the last one, -1 the
    // first.
    if (optDispMode) optDispMode->button(std::clamp(styles.DispMode, 0, 2))->setChecked(true);
    // Needed even when no index or box has changed, for then no signal has come, and the colours
    // send none at all.
    showStates();
}

SlotStyles SlotStyleTab::styles() const {
    // Members that belong to other tabs keep the defaults of SlotStyles.
    SlotStyles styles;
    for (const List& list : m_lists)
        styles.*list.member = list.box->currentData().toInt();
    for (const Color& color : m_colors)
        styles.*color.member = color.value;
    // The list still holds its last pattern, so this has to come after the loop; checking the box
    // again brings that pattern back. The interval below works the same way.
    if (chkRuledStyle && !chkRuledStyle->isChecked()) styles.RuledStyle = 0;
    if (chkRowInterval && chkRowInterval->isChecked()) styles.RowInterval = 0;
    if (optDispMode) styles.DispMode = optDispMode->checkedId();
    return styles;
}

void SlotStyleTab::showColors() {
    for (const Color& color : std::as_const(m_colors)) {
        QPixmap sample(color.button->iconSize());
        sample.fill(Fonts::color(unsigned(color.value)));
        color.button->setIcon(sample);
    }
}

// What has no effect is disabled.
void SlotStyleTab::showStates() {
    showColors();
    const bool isRuled = chkRuledStyle && chkRuledStyle->isChecked();
    for (const Line& line : std::as_const(m_lines)) {
        // Where there is a check box it decides; in the frames' tab the style itself does.
        const bool isDrawn = chkRuledStyle ? isRuled : line.style->currentData().toInt() != 0;
        // A frame's style stays enabled even at 0, or the user could never turn the frame on
        // again. The pattern of ruled lines may be disabled, as the check box turns them on.
        line.style->setEnabled(isDrawn || !chkRuledStyle);
        line.width->setEnabled(isDrawn);
        line.color->setEnabled(isDrawn);
    }
    if (!cboRowInterval) return;
    // Ruled lines lock this box, which their handler has cleared, so the list of distances below
    // stays open to the user.
    chkRowInterval->setEnabled(!isRuled);
    cboRowInterval->setEnabled(!chkRowInterval->isChecked());
}

void SlotStyleTab::showFit() {
    // checkedId is -1 while no button is checked; the first explanation is shown then.
    lblDispModeInfo->setText(fits[std::max(0, optDispMode->checkedId())].explanation);
}
