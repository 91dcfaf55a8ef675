// The objects of the layout on the designer's canvas, and what can be set on them.
#include "CommandBars.h"
#include "DesignCanvas.h"
#include "FileWindows.h"
#include "LabelObject.h"
#include "LabelProperties.h"
#include "LengthBox.h"
#include "Messages.h"
#include "PagePainter.h"
#include "Paths.h"
#include "QuotedRecords.h"
#include "Text.h"
#include "basErrTrap.h"
#include "basGetPaperSize.h"
#include "frmDesign.h"
#include "frmProperty.h"

#include <QFileInfo>
#include <QStandardPaths>

#include <algorithm>
#include <cmath>

// Shared by setProperty, when the scene turns down a measure, and by setSize, when it turns down a
// sheet size.
static const QString tooLarge = QStringLiteral("シートをはみ出すコントロールがあるので変更できません");
// The last filter lets any file through, so a choice made here doesn't prove that the file is a
// picture. Both insertBackground and loadPicture load the file before they store anything.
static const QStringList pictureFiles{"すべての画像 (*.bmp *.ico *.wmf *.emf *.jpg)",
                                      "ビットマップ (*.bmp)",
                                      "アイコンファイル (*.ico)",
                                      "メタファイル (*.wmf *.emf)",
                                      "JPEG ファイル (*.jpg)",
                                      "すべてのファイル (*)"};

// --- objects -----------------------------------------------------------------------------------------------

void frmDesign::setTool(int kind) {
    // The number is part of the command's name, so kind 3 presses IDM_MNUINSCTRL3. The command
    // names and LabelObject::Kind have to keep the same numbering.
    m_bars->setPressed("IDM_MNUINSCTRL" + QString::number(kind), true);
    DesignCanvas::Maker maker;
    // Kind 0 leaves the maker empty, which takes the drawing tool away from the canvas. The lambda
    // copies kind but reads m_font and m_data through this when it is called, so a font chosen
    // after the tool still reaches the next object.
    if (kind != 0)
        maker = [this, kind] { return LabelObject::make(LabelObject::Kind(kind), m_font, m_data); };
    m_canvas->setTool(maker);
}

// Of what is selected, else of the next text that is drawn.
std::optional<FontTraits> frmDesign::font() {
    if (!sheet()) return {};
    std::optional<FontTraits> common;
    for (const DesignScene::Object& object : m_scene->selection()) {
        const CFont* font = static_cast<LabelObject&>(*object).font();
        // Objects without a font don't count, so a line selected along with two labels doesn't
        // disturb what the labels have in common.
        if (!font) continue;
        const FontTraits traits = FontTraits::of(*font);
        // The first font found gives its traits whole, and each further one narrows them through
        // keepCommon. A trait such as the size can therefore come back unset, which stepFontSize
        // allows for.
        if (common)
            common->keepCommon(traits);
        else
            common = traits;
    }
    return common ? common : FontTraits::of(m_font);
}

// The next text is written like the last current one. Its colour is the last that the user has chosen.
void frmDesign::rememberFont() {
    if (!m_scene->current()) return;
    const CFont* font = static_cast<LabelObject&>(*m_scene->current()).font();
    if (!font) return;
    FontTraits traits = FontTraits::of(*font);
    // With the colour unset, applyTo leaves the one in m_font alone, while the other traits are
    // taken over from the current object.
    traits.color.reset();
    traits.applyTo(m_font);
}

void frmDesign::changeFonts(const FontTraits& change) {
    // This happens with a selection too, so a change made to selected texts also holds for the
    // next one drawn.
    change.applyTo(m_font);
    bool isOnSheet = false; // else it is for the next text
    for (const DesignScene::Object& object : m_scene->selection())
        if (CFont* font = static_cast<LabelObject&>(*object).font()) {
            change.applyTo(*font);
            isOnSheet = true;
        }
    // Only a change to an object concerns the scene. When just m_font has changed, nothing on the
    // sheet looks different and the font bar alone has to show the new values.
    isOnSheet ? m_scene->touch() : m_fonts->update();
}

void frmDesign::stepFontSize(int step) {
    const std::optional<FontTraits> now = font();
    // When the selected texts have no common size, the step starts from m_font. With m_font at 9
    // and a step of 1, all of them get size 10, whatever they had before.
    const int size = int(std::nearbyint(now && now->size ? *now->size : m_font.Size)) + step;
    FontTraits change;
    // The limits hold the size between 2 and 72, so a step up from 72 stays at 72. No other trait
    // is set, so typeface and colour are left as they are.
    change.size = std::clamp(size, 2, 72);
    changeFonts(change);
}

// A text from a spreadsheet becomes a table: lines, with a label in each cell.
void frmDesign::dropTable(const QString& text, const QPointF& place) {
    // The size of a cell in twips, like the sheet. The margin is taken off on both sides, so the
    // label in a cell of 1200 by 300 measures 1100 by 200.
    constexpr int width = 1200, height = 300, margin = 50;
    constexpr double letters = 9;
    if (!sheet()) return;
    // What is left of the sheet to the right of and below the drop, less a margin at the far
    // edges.
    const QSizeF room = m_scene->sheet() - QSizeF(place.x(), place.y()) - QSizeF(margin, margin);
    QuotedRecords::Rows rows = QuotedRecords::read(text, QuotedRecords::Clipboard);
    // A line break at the end of the text can leave a last row with one empty cell, which would
    // draw an empty line of cells. A sole row is kept even when it is empty.
    if (rows.size() > 1 && rows.last() == QStringList{QString()}) rows.removeLast();
    qsizetype columns = 0;
    for (const QStringList& row : rows)
        columns = std::max(columns, row.size());
    // The widest row sets the number of columns, but only whole cells that fit are made: a room
    // 5000 wide takes 5000 / 1200, that is 4 columns, and further cells are left out. Rows are cut
    // in the same way by the height. A drop too near the edge leaves no column or no row, and
    // nothing is made.
    columns = std::min(columns, qsizetype(room.width() / width));
    const qsizetype count = std::min(rows.size(), qsizetype(room.height() / height));
    if (columns < 1 || count < 1) return;

    const QPoint corner = place.toPoint();
    QList<DesignScene::Object> made;
    const auto addLine = [&](const QPoint& from, const QPoint& to) {
        CLinePrintStyle line;
        line.X1 = corner.x() + from.x();
        line.Y1 = corner.y() + from.y();
        line.X2 = corner.x() + to.x();
        line.Y2 = corner.y() + to.y();
        made.append(std::make_shared<LabelObject>(line, m_data));
    };
    // Relative to the corner, as are the points given to addLine. Both loops include the end,
    // since the table needs one line more than it has cells: 3 columns give lines at 0, 1200, 2400
    // and 3600.
    const QPoint end(int(columns) * width, int(count) * height);
    for (int x = 0; x <= end.x(); x += width)
        addLine({x, 0}, {x, end.y()});
    for (int y = 0; y <= end.y(); y += height)
        addLine({0, y}, {end.x(), y});
    for (int row = 0; row < count; ++row) {
        for (int column = 0; column < columns; ++column) {
            CLabelPrintStyle label;
            // Rows may differ in length. value() gives an empty text beyond the end of a short
            // one, where an index would be out of range.
            label.Text = rows[row].value(column);
            label.Font = m_font;
            // Letters larger than 9 are reduced for the cells. Only the label's copy is changed,
            // so m_font keeps its size for the next text.
            label.Font.Size = std::min(m_font.Size, letters);
            label.Left = corner.x() + column * width + margin;
            label.Top = corner.y() + row * height + margin;
            label.Right = label.Left + width - 2 * margin;
            label.Bottom = label.Top + height - 2 * margin;
            made.append(std::make_shared<LabelObject>(label, m_data));
        }
    }
    m_scene->clearSelection();
    // The first object that the scene doesn't take ends the work, and those inserted before it
    // stay.
    for (const DesignScene::Object& object : made)
        if (!m_scene->insert(object)) break;
    setTool(0);
}

// --- the picture below the objects -------------------------------------------------------------------------

QString frmDesign::askForPicture(const QString& title) {
    // The first window starts in the user's pictures, later ones in the folder of the last file
    // chosen. Backgrounds and picture boxes share that folder, and a cancelled window leaves it as
    // it was.
    if (m_pictureFolder.isEmpty())
        m_pictureFolder = QStandardPaths::writableLocation(QStandardPaths::PicturesLocation);
    const QString file = FileWindows::toOpen(this, title, m_pictureFolder, pictureFiles);
    if (!file.isEmpty()) m_pictureFolder = QFileInfo(file).path();
    return file;
}

void frmDesign::insertBackground() {
    const QString file = askForPicture("背景図");
    if (file.isEmpty()) return;
    // This load is only a trial and its result is dropped. A file that fails is reported here and
    // the page keeps its present background; loadBackground then reads the picture again by the
    // stored path.
    if (!basErrTrap::reported([&] { LabelPicture::load(file); }, basErrTrap::Form::Label)) return;
    page().PicFilePath = Paths::toStored(file);
    loadBackground();
}

// One that isn't there now keeps its path: it may be back another time.
void frmDesign::loadBackground() {
    // Emptied first, so that neither an empty path nor a failed load leaves the picture of another
    // layout on the canvas.
    m_background = {};
    const QString path = page().PicFilePath;
    if (!path.isEmpty())
        basErrTrap::reported(
            [&] { m_background = LabelPicture::load(Paths::resolve(Paths::toNative(path))); },
            basErrTrap::Form::Label);
    m_scene->touch();
}

void frmDesign::drawBackground(PagePainter& painter) const {
    if (m_background.image().isNull() || !m_bars->isPressed("IDM_MNUFMTVIEWPIC")) return;
    // Read straight from m_labels, since sheet() and page() can't be called from a const method.
    const LabelPage& page = m_labels.style.sheets[m_sheet].DPages.first();
    const QPointF corner(page.PicFileOffX, page.PicFileOffY);
    // The zoom is in percent and scales the size but not the offset: a picture of 4000 by 2000 at
    // zoom 50 is drawn as 2000 by 1000 from the same corner.
    painter.drawImage({corner, m_background.size() * page.PicFileZoom / 100}, m_background.image());
}

// --- properties --------------------------------------------------------------------------------------------

bool frmDesign::refuse(const QString& text) {
    // The result is always false, so that a setter can warn and fail in one return statement. The
    // warning belongs to the property window, which must exist by then.
    Messages::warn(m_properties.get(), text, m_properties->windowTitle());
    return false;
}

// The rows show the values of the current object, while setProperty and loadPicture change the
// whole selection. Without a current object the rows describe the sheet, and without a sheet the
// page is empty.
PropertyPage frmDesign::properties() {
    static const QHash<int, QString> titles{{LabelObject::Label, "ラベルのプロパティ"},
                                            {LabelObject::Data, "データボックスのプロパティ"},
                                            {LabelObject::Line, "線のプロパティ"},
                                            {LabelObject::Square, "四角のプロパティ"},
                                            {LabelObject::Picture, "画像コントロールのプロパティ"},
                                            {LabelObject::Arc, "円弧のプロパティ"}};
    if (!m_scene->current()) return sheet() ? sheetProperties() : PropertyPage();
    const auto& current = static_cast<const LabelObject&>(*m_scene->current());
    PropertyPage page{titles.value(current.kind()), {}};
    for (const LabelProperty& property : LabelProperties::table(m_showType)) {
        if (!property.suits(current.kind())) continue;
        Property row{QString::fromUtf8(property.caption), {}};
        // A measure is shown divided by its parts and setProperty multiplies by them again. With 2
        // parts, a stored width of 6 cm appears as a radius of 3, and typing 3 stores 6 cm.
        row.value = property.measure ? LengthBox::textOf(current.measure(*property.measure) / property.parts)
                                     : property.get(current);
        // The lambda keeps its own copy of the property, because it runs long after this loop has
        // ended. A property with neither setter nor measure gets a row without one.
        if (property.set || property.measure)
            row.set = [this, property](const QString& text) { return setProperty(property, text); };
        if (property.choices) row.choices = property.choices(current);
        row.free = property.isFree;
        if (property.caption == LabelProperties::PictureCaption) row.button = [this] { loadPicture(); };
        page.rows.append(row);
    }
    return page;
}

bool frmDesign::setProperty(const LabelProperty& property, const QString& text) {
    if (property.measure) {
        const double twips = Text::typedNumber(text) * LengthBox::TwipsPerCentimetre * property.parts;
        std::optional<int> kind;
        if (property.parts > 1) kind = LabelObject::Arc; // a radius is no width of others
        // The scene applies the measure to the selection and may turn it down. refuse runs only in
        // that case and supplies the false.
        return m_scene->setMeasure(*property.measure, twips, kind) || refuse(tooLarge);
    }
    for (const DesignScene::Object& object : m_scene->selection()) {
        // An empty text means that the object took the value, any other is the reason to show the
        // user.
        const QString problem = property.set(static_cast<LabelObject&>(*object), text);
        if (!problem.isEmpty()) return refuse(problem);
    }
    m_scene->touch();
    return true;
}

void frmDesign::loadPicture() {
    const QString file = askForPicture("画像");
    if (file.isEmpty()) return;
    basErrTrap::reported(
        [&] {
            // Loaded once and before the loop, so a file that fails leaves every object untouched.
            // In a mixed selection only the picture boxes take it, and their zoom goes back to 0
            // so that the one set for the former picture isn't carried over.
            const LabelPicture picture = LabelPicture::load(file);
            for (const DesignScene::Object& object : m_scene->selection()) {
                auto* box = std::get_if<CPicPrintStyle>(&static_cast<LabelObject&>(*object).value);
                if (!box) continue;
                box->Pic = picture;
                box->PicZoom = 0;
            }
            m_scene->touch();
        },
        basErrTrap::Form::Label);
}

bool frmDesign::setName(const QString& name) {
    // The trimmed name is both compared and stored, so a name of blanks counts as empty.
    const QString wanted = name.trimmed();
    if (wanted.isEmpty()) return refuse("レイアウト名を入力してください。");
    if (m_labels.style.SheetNameExists(wanted, sheet()))
        return refuse(wanted + "は既に存在します。違うレイアウト名にしてください");
    sheet()->Name = wanted;
    m_scene->touch();
    showName();
    return true;
}

bool frmDesign::setSize(int paper, int orientation, const CSize& size) {
    // The scene is asked before the sheet is written, so a refused size leaves paper, orientation
    // and size as they were and in step with each other.
    if (size.cx <= 0 || size.cy <= 0 || !m_scene->setSheet(QSizeF(size.cx, size.cy))) return refuse(tooLarge);
    sheet()->SizeNo = paper;
    sheet()->Orientation = orientation;
    sheet()->SIZE = size;
    return true;
}

PropertyPage frmDesign::sheetProperties() {
    using basGetPaperSize::UserSize;
    const LabelSheet& shown = *sheet();
    // The list shows each paper number less one and setPaper adds it again: paper 9 is listed with
    // 8 in front, and the leading 8 is read back as 9.
    const auto paperText = [](int number) {
        return QStringLiteral("%1 - %2").arg(number - 1).arg(basGetPaperSize::GetPaperName(number));
    };
    QStringList papers;
    // Papers without dimensions are left out, except for UserSize, for which setPaper keeps the
    // sheet's present size.
    for (const basGetPaperSize::Paper& paper : basGetPaperSize::papers())
        if (paper.shortSide > 0 || paper.number == UserSize) papers << paperText(paper.number);
    const auto setPaper = [this](const QString& text) {
        const int paper = int(Text::leadingNumber(text)) + 1;
        const int orientation = sheet()->Orientation;
        return setSize(paper, orientation,
                       paper == UserSize ? sheet()->SIZE : basGetPaperSize::GetPaperSize(paper, orientation));
    };
    const QStringList orientations = LabelProperties::numbered({"縦", "横"});
    const auto setOrientation = [this](const QString& text) {
        const int orientation = int(Text::leadingNumber(text));
        const CSize size = sheet()->SIZE;
        // A turn swaps the two sides, so 11906 by 16838 becomes 16838 by 11906. Choosing the
        // present orientation has to stop before that, or it would swap them as well.
        return orientation == sheet()->Orientation ||
               setSize(sheet()->SizeNo, orientation, {size.cy, size.cx});
    };
    // Makes the row for one side, which the member pointer picks. Typing a length turns the paper
    // into UserSize, keeping the orientation and the other side.
    const auto side = [this](const QString& caption, int CSize::*which) {
        const auto set = [this, which](const QString& text) {
            CSize size = sheet()->SIZE;
            size.*which = Text::roundToLong(Text::typedNumber(text) * LengthBox::TwipsPerCentimetre);
            return setSize(UserSize, sheet()->Orientation, size);
        };
        return Property{caption, LengthBox::textOf(sheet()->SIZE.*which), set};
    };
    // The texts are those of the moment, but the setters call sheet() anew because they run later.
    // The number of pages has no setter.
    return {"シートのプロパティ",
            {{"名前", shown.Name, [this](const QString& name) { return setName(name); }},
             {"コメント", shown.Comment,
              [this](const QString& text) {
                  sheet()->Comment = text;
                  m_scene->touch();
                  return true;
              }},
             {"シートサイズ", paperText(shown.SizeNo), setPaper, papers},
             {"シート方向", orientations.value(shown.Orientation), setOrientation, orientations},
             side("シート高さ(cm)", &CSize::cy),
             side("シート幅(cm)", &CSize::cx),
             {"ページ数", QString::number(shown.MaxPage)}}};
}
