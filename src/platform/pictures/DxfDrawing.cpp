// Drawings in DXF: every entity becomes a path, blocks are put together at the end.
#include "Text.h"
#include "VectorDrawing.h"

#include <QHash>
#include <QPainter>
#include <QPainterPath>
#include <QRegularExpression>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <dxflib/dl_codes.h>
#include <dxflib/dl_creationadapter.h>
#include <dxflib/dl_dxf.h>
#include <sstream>
#include <utility>
#include <vector>

namespace {

// Two colour numbers that name no entry of the palette: 0 takes the colour of the insert that
// places the block, 256 that of the layer.
constexpr int byBlock = 0, byLayer = 256;

struct Shape {
    QPainterPath path;
    int color = byLayer; // of the palette; from -2 downwards a colour of its own
    bool isFilled = false;
    QString layer;
};

// One use of a block inside another. The block is looked up by name only when all is put together,
// so it may be defined later than it is used.
struct Insert {
    QString block;
    QTransform place;
    int color;
    QString layer;
};

struct Block {
    // The point of the block that comes to lie on the insertion point; Composer subtracts it
    // before it applies the insert's own transform.
    QPointF base;
    QList<Shape> shapes;
    QList<Insert> inserts;
};

// The defaults also serve for a layer that the file doesn't list: looking up an unknown name gives
// colour 7, shown.
struct Layer {
    int color = 7;
    bool isShown = true;
};

// --- reading ---------------------------------------------------------------------------------------------

class Reader : public DL_CreationAdapter {
public:
    // Only a reference is kept, so the file must outlive the reader; dimensions ask it for a value
    // in the middle of reading.
    explicit Reader(DL_Dxf& file) : m_file(file) {}

    QHash<QString, Block> blocks; // the drawing itself has no name
    QHash<QString, Layer> layers;

    void finish() { finishPolyline(); }

    // --- what applies to all ---------------------------------------------------------------------------

    void setVariableString(const std::string& key, const std::string& value, int) override {
        // Versions are compared as text, which works because they have the same length: "AC1015"
        // keeps the Japanese code page, "AC1032" switches to UTF-8. Neither variable can switch
        // back what the other has set.
        if (key == "$ACADVER") m_isUtf8 = m_isUtf8 || value >= "AC1021";
        if (key == "$DWGCODEPAGE") m_isUtf8 = m_isUtf8 || value.starts_with("UTF");
    }

    void addLayer(const DL_LayerData& data) override {
        constexpr int frozen = 1;
        const int color = getAttributes().getColor();
        // A layer that is switched off has a negative colour: -3 is stored as colour 3, hidden.
        // Freezing hides it as well.
        layers[text(data.name)] = {std::abs(color), color >= 0 && !(data.flags & frozen)};
    }

    void addBlock(const DL_BlockData& data) override {
        // A polyline that is still open belongs to the block before, so it must be added before
        // m_block changes.
        finishPolyline();
        m_block = text(data.name);
        // Blocks of the pages hold what stands on paper only.
        if (m_block.startsWith("*Model_Space", Qt::CaseInsensitive)) m_block.clear();
        blocks[m_block].base = {data.bpx, data.bpy};
    }
    void endBlock() override {
        finishPolyline();
        m_block.clear();
    }

    void addInsert(const DL_InsertData& data) override {
        // Counts below 1 still give one copy, as a plain insert may have no rows or columns.
        constexpr int most = 1000;
        for (int row = 0; row < std::clamp(data.rows, 1, most); ++row)
            for (int column = 0; column < std::clamp(data.cols, 1, most) && m_insertsLeft > 0; ++column) {
                // The step written last acts first: the block is scaled, moved to its cell,
                // turned, moved to the insertion point and mirrored if need be. The spacing is
                // therefore turned but not scaled: at 90 degrees, with columns 10 apart, the
                // second copy lies 10 above the first.
                QTransform place = outwards();
                place.translate(data.ipx, data.ipy);
                place.rotate(data.angle);
                place.translate(column * data.colSp, row * data.rowSp);
                place.scale(data.sx, data.sy);
                insert(text(data.name), place);
            }
    }

    // --- lines -----------------------------------------------------------------------------------------

    void addPoint(const DL_PointData& data) override {
        QPainterPath path({data.x, data.y});
        path.lineTo(data.x, data.y);
        add(path);
    }
    void addLine(const DL_LineData& data) override {
        QPainterPath path({data.x1, data.y1});
        path.lineTo(data.x2, data.y2);
        add(path);
    }
    void addArc(const DL_ArcData& data) override {
        add(arc({data.cx, data.cy}, {data.radius, 0}, 1, data.angle1, data.angle2));
    }
    void addCircle(const DL_CircleData& data) override {
        add(arc({data.cx, data.cy}, {data.radius, 0}, 1, 0, 360));
    }
    void addEllipse(const DL_EllipseData& data) override {
        // The longer axis comes as a vector from the centre, and the angles are in radians, unlike
        // those of an arc.
        add(arc({data.cx, data.cy}, {data.mx, data.my}, data.ratio, data.angle1 * 180 / M_PI,
                data.angle2 * 180 / M_PI));
    }
    // Only opens the collection. The vertices follow one by one, and finishPolyline builds the
    // path when the sequence or the entity ends.
    void addPolyline(const DL_PolylineData& data) override {
        finishPolyline();
        m_isClosed = data.flags & 1;
        m_isPolyline = true;
        // Kept because the current attributes may belong to another entity by the time the line is
        // finished.
        m_lineAttributes = attributes;
    }
    void addVertex(const DL_VertexData& data) override {
        if (m_isPolyline) m_vertices << Vertex{{data.x, data.y}, data.bulge};
    }
    void endSequence() override { finishPolyline(); }
    // Serves several kinds of entity. Each finisher looks at its own state and does nothing if
    // nothing is open; finishSpline hands over to finishHatch when no spline is waiting.
    void endEntity() override {
        finishPolyline();
        finishSpline();
    }

    void addSpline(const DL_SplineData& data) override {
        m_degree = int(data.degree);
        // finishSpline resets only the degree, so the points and knots of the last spline are
        // still here and would mix with the new ones.
        m_controls.clear();
        m_fits.clear();
        m_knots.clear();
    }
    void addControlPoint(const DL_ControlPointData& data) override { m_controls << QPointF(data.x, data.y); }
    void addFitPoint(const DL_FitPointData& data) override { m_fits << QPointF(data.x, data.y); }
    void addKnot(const DL_KnotData& data) override { m_knots << data.k; }

    // A leader is collected as an open polyline whose vertices have no bulge, so finishPolyline
    // draws it with straight lines.
    void addLeader(const DL_LeaderData&) override {
        finishPolyline();
        m_isClosed = false;
        m_isPolyline = true;
        m_lineAttributes = attributes;
    }
    void addLeaderVertex(const DL_LeaderVertexData& data) override {
        if (m_isPolyline) m_vertices << Vertex{{data.x, data.y}, 0};
    }

    // --- areas -----------------------------------------------------------------------------------------

    void addSolid(const DL_SolidData& data) override { addCorners(data, true); }
    void addTrace(const DL_TraceData& data) override { addCorners(data, true); }
    void add3dFace(const DL_3dFaceData& data) override { addCorners(data, false); }

    void addHatch(const DL_HatchData& data) override {
        m_hatch = {};
        // Has to follow the reset, which brings back the default rule. With odd-even filling, a
        // loop inside another becomes a hole.
        m_hatch.setFillRule(Qt::OddEvenFill);
        // Only the pattern SOLID is filled; a hatch with another pattern is drawn by the outline
        // of its loops.
        m_isSolidHatch = QString::fromLatin1(data.pattern.c_str()).compare("SOLID", Qt::CaseInsensitive) == 0;
    }
    void addHatchLoop(const DL_HatchLoopData&) override { m_startsLoop = true; }
    void addHatchEdge(const DL_HatchEdgeData& data) override {
        QPainterPath edge;
        const auto addPoints = [&edge](const std::vector<std::vector<double>>& points) {
            for (const std::vector<double>& point : points) {
                if (point.size() < 2) continue; // of a damaged file
                edge.elementCount() ? edge.lineTo(point[0], point[1]) : edge.moveTo(point[0], point[1]);
            }
        };
        if (data.type == 0) {
            addPoints(data.vertices);
            edge.closeSubpath();
        } else if (data.type == 1) {
            edge.moveTo(data.x1, data.y1);
            edge.lineTo(data.x2, data.y2);
        } else if (data.type == 2 || data.type == 3) {
            const QPointF axis = data.type == 2 ? QPointF(data.radius, 0) : QPointF(data.mx, data.my);
            // Angles of a clockwise edge are counted the other way round, so both change their
            // sign: 0 to 90 becomes 0 to -90, and arc() turns right by 90 degrees.
            const double sign = data.ccw ? 1 : -1;
            edge = arc({data.cx, data.cy}, axis, data.type == 2 ? 1 : data.ratio,
                       sign * data.angle1 * 180 / M_PI, sign * data.angle2 * 180 / M_PI, data.ccw);
        } else {
            // Other edges, such as splines, are drawn as straight lines from one control point to
            // the next.
            addPoints(data.controlPoints);
        }
        // The first edge of a loop starts a new outline, and the following ones are joined to its
        // end, so four lines make one closed area instead of four loose strokes. The exchange
        // stands first so that the flag is cleared in either case.
        if (std::exchange(m_startsLoop, false) || m_hatch.isEmpty())
            m_hatch.addPath(edge);
        else
            m_hatch.connectPath(edge);
    }

    // --- texts -----------------------------------------------------------------------------------------

    void addText(const DL_TextData& data) override {
        // As soon as either justification is set, the text is placed by its second point, the
        // alignment point, and no longer by the insertion point.
        const bool isAligned = data.hJustification != 0 || data.vJustification != 0;
        const QPointF place = isAligned ? QPointF(data.apx, data.apy) : QPointF(data.ipx, data.ipy);
        const double across = data.hJustification == 1 || data.hJustification == 4 ? 0.5
                              : data.hJustification == 2                           ? 1
                                                                                   : 0;
        // The values 0 and 1 both let the text stand on its base line; 2 centres it on the place
        // and 3 hangs it below.
        const double down = data.vJustification == 3 ? 1 : data.vJustification == 2 ? 0.5 : 0;
        addLetters({text(data.text)}, place, data.height, data.xScaleFactor, data.angle * 180 / M_PI, across,
                   down);
    }
    void addAttribute(const DL_AttributeData& data) override { addText(data); }

    void addMTextChunk(const std::string& chunk) override { m_chunks += chunk; }
    void addMText(const DL_MTextData& data) override {
        // The pieces that came before are joined as bytes and decoded together, so a letter whose
        // bytes are split between two pieces stays whole. The exchange empties the store for the
        // next text.
        const QStringList lines = withoutCodes(text(std::exchange(m_chunks, {}) + data.text)).split(u'\n');
        // Numbered in rows of three. Place 5 becomes 4, whose remainder 1 gives across 0.5 and
        // whose row 1 gives down 0.5: the middle. Place 7 becomes 6, giving across 0 and down 0,
        // so the text stands to the right above the point.
        const int place = std::clamp(data.attachmentPoint, 1, 9) - 1; // from the upper left
        const bool hasDirection = data.dirx != 0 || data.diry != 0;
        // An angle that is given goes before the direction; the direction counts only when the
        // angle is 0.
        const double angle = hasDirection && data.angle == 0 ? std::atan2(data.diry, data.dirx) : data.angle;
        addLetters(lines, {data.ipx, data.ipy}, data.height, 1, angle * 180 / M_PI, place % 3 / 2.0,
                   1 - place / 3 / 2.0);
    }

    // --- dimensions ------------------------------------------------------------------------------------

    void addDimAlign(const DL_DimensionData&, const DL_DimAlignedData&) override { addDimension(); }
    void addDimLinear(const DL_DimensionData&, const DL_DimLinearData&) override { addDimension(); }
    void addDimRadial(const DL_DimensionData&, const DL_DimRadialData&) override { addDimension(); }
    void addDimDiametric(const DL_DimensionData&, const DL_DimDiametricData&) override { addDimension(); }
    void addDimAngular(const DL_DimensionData&, const DL_DimAngular2LData&) override { addDimension(); }
    void addDimAngular3P(const DL_DimensionData&, const DL_DimAngular3PData&) override { addDimension(); }
    void addDimOrdinate(const DL_DimensionData&, const DL_DimOrdinateData&) override { addDimension(); }

private:
    // The bulge bends the stretch from this vertex to the next one; that of the last vertex bends
    // the closing stretch.
    struct Vertex {
        QPointF point;
        double bulge;
    };

    QString text(const std::string& bytes) const {
        return m_isUtf8 ? QString::fromUtf8(bytes.c_str()) : Text::fromCp932(bytes);
    }

    static int colorOf(const DL_Attributes& attributes) {
        // True colours are stored below -1 so that they can't be taken for palette numbers or for
        // -1, which means the layer's colour. Black, 0, becomes -2, and 0x0000FF, 255, becomes
        // -257.
        return attributes.getColor24() >= 0 ? -2 - attributes.getColor24() : attributes.getColor();
    }

    // Parts that were mirrored look from behind.
    QTransform outwards() const {
        // Without an extrusion the part faces the viewer. Only the sign of z is looked at: a
        // negative one mirrors the part, so x = 5 becomes -5, while a tilt is not drawn.
        double direction[3] = {0, 0, 1};
        if (extrusion) extrusion->getDirection(direction);
        return direction[2] < 0 ? QTransform::fromScale(-1, 1) : QTransform();
    }

    void add(const QPainterPath& path, bool isFilled = false) { add(path, attributes, isFilled); }
    // The parameter hides the member of the same name, so a finished polyline can bring the
    // attributes it began with. What stands in paper space is dropped.
    void add(const QPainterPath& path, const DL_Attributes& attributes, bool isFilled) {
        if (!attributes.isInPaperSpace())
            blocks[m_block].shapes << Shape{outwards().map(path), colorOf(attributes), isFilled,
                                            text(attributes.getLayer())};
    }

    void insert(const QString& block, const QTransform& place) {
        // An empty name would insert the drawing into itself. The budget is shared by the whole
        // file, dimensions included.
        if (attributes.isInPaperSpace() || block.isEmpty() || m_insertsLeft <= 0) return;
        --m_insertsLeft;
        blocks[m_block].inserts << Insert{block, place, colorOf(attributes), text(attributes.getLayer())};
    }

    // It is drawn by a block, whose name the library (dxflib 3.26) passes over.
    void addDimension() { insert(text(m_file.getStringValue(2, "")), {}); }

    // Angles in degrees, from the longer axis on.
    static QPainterPath arc(const QPointF& center, const QPointF& axis, double ratio, double from, double to,
                            bool isLeftTurn = true) {
        const double radius = std::hypot(axis.x(), axis.y());
        // The remainder lies between -180 and 180, and a sweep in the wrong direction gets a full
        // turn more. From 350 to 10 gives 20, from 0 to 270 gives -90 and then 270, and from 0 to
        // 360 gives 0 and then the whole circle.
        double sweep = std::remainder(to - from, 360.0);
        if (isLeftTurn ? sweep <= 0 : sweep >= 0) sweep += isLeftTurn ? 360 : -360;
        const QRectF box(-radius, -radius * ratio, 2 * radius, 2 * radius * ratio);
        QPainterPath path;
        path.arcMoveTo(box, -from); // Qt's angles go the other way, as its y does
        path.arcTo(box, -from, -sweep);
        QTransform place = QTransform::fromTranslate(center.x(), center.y());
        // The turn is written after the shift and so acts before it: the ellipse is turned about
        // its own centre, then moved.
        place.rotateRadians(std::atan2(axis.y(), axis.x()));
        return place.map(path);
    }

    // The bulge is the tangent of a quarter of the arc's angle.
    static void addBow(QPainterPath& path, const QPointF& to, double bulge) {
        const QPointF from = path.currentPosition();
        const QPointF way = to - from;
        const double length = std::hypot(way.x(), way.y());
        // Catches a straight stretch and two equal points before the division by the bulge.
        if (bulge == 0 || length == 0) return path.lineTo(to);
        // How far the centre lies to the left of the chord's middle, measured in chord lengths.
        // Bulge 1, a half circle, gives 0. A quarter circle has bulge 0.4142 and gives 0.5: from
        // (0, 0) to (2, 0) the centre is (1, 1). A negative bulge puts it on the right.
        const double offset = (1 / bulge - bulge) / 4;
        const QPointF center = (from + to) / 2 + QPointF(-way.y(), way.x()) * offset;
        const double radius = std::hypot(from.x() - center.x(), from.y() - center.y());
        const double start = std::atan2(from.y() - center.y(), from.x() - center.x()) * 180 / M_PI;
        path.arcTo(QRectF(center.x() - radius, center.y() - radius, 2 * radius, 2 * radius), -start,
                   -4 * std::atan(bulge) * 180 / M_PI);
    }

    void finishPolyline() {
        // Clears the flag as it asks for it, so the many callers can't add the same line twice.
        if (!std::exchange(m_isPolyline, false)) return;
        const QList<Vertex> vertices = std::exchange(m_vertices, {});
        if (vertices.isEmpty()) return;
        QPainterPath path(vertices.first().point);
        for (qsizetype i = 1; i < vertices.size(); ++i)
            addBow(path, vertices[i].point, vertices[i - 1].bulge);
        if (m_isClosed) addBow(path, vertices.first().point, vertices.last().bulge);
        add(path, m_lineAttributes, false);
    }

    // De Boor's way, at enough places to look round.
    void finishSpline() {
        // Taking the degree marks the spline as done. A degree below 1 means that none was open,
        // and the entity may be a hatch.
        const int degree = std::exchange(m_degree, 0);
        const qsizetype count = m_controls.size();
        if (degree < 1) return finishHatch();
        // The calculation below reads fixed places in the knots, so their number must fit exactly:
        // 4 control points of degree 3 need 8 knots. Otherwise the fit points are used, and
        // without these nothing is drawn.
        if (degree > 10 || count <= degree || m_knots.size() != count + degree + 1) {
            if (!m_fits.isEmpty()) add(through(m_fits));
            return;
        }
        // The curve exists only between these two knots. With 0, 0, 0, 0, 1, 1, 1, 1 and degree 3
        // they are the fourth and the fifth, so it runs from 0 to 1.
        const double first = m_knots[degree], last = m_knots[count];
        const int steps = int(std::min<qsizetype>(count * 16, 20000));
        QPolygonF points;
        qsizetype span = degree;
        for (int step = 0; step <= steps; ++step) {
            const double at = first + (last - first) * step / steps;
            // Finds the stretch between two knots in which the place lies. It stops at count - 1
            // so that the very last place still has a full set of control points. As the places
            // rise, the search can go on from where it was.
            while (span < count - 1 && m_knots[span + 1] <= at)
                ++span;
            QPolygonF near = m_controls.mid(span - degree, degree + 1);
            for (int level = 1; level <= degree; ++level)
                for (int i = degree; i >= level; --i) {
                    // The inner loop runs downwards because near[i - 1] must still hold the value
                    // of the level before.
                    const double left = m_knots[span - degree + i], right = m_knots[span + 1 + i - level];
                    // Repeated knots leave a stretch without length; the share 0 avoids a division
                    // by zero.
                    const double share = right > left ? (at - left) / (right - left) : 0;
                    near[i] = near[i - 1] * (1 - share) + near[i] * share;
                }
            points << near[degree];
        }
        add(lines(points));
    }

    // A smooth line through the points, for splines that tell no more.
    static QPainterPath through(const QPolygonF& points) {
        QPainterPath path(points.first());
        // Beyond the ends the outermost point is repeated. For 0, 6 and 12 on a line, the first
        // curve has its control points at 1 and 4. The list must not be empty.
        const auto at = [&](qsizetype i) { return points[std::clamp<qsizetype>(i, 0, points.size() - 1)]; };
        for (qsizetype i = 0; i + 1 < points.size(); ++i)
            path.cubicTo(at(i) + (at(i + 1) - at(i - 1)) / 6, at(i + 1) - (at(i + 2) - at(i)) / 6, at(i + 1));
        return path;
    }

    static QPainterPath lines(const QPolygonF& points) {
        QPainterPath path;
        path.addPolygon(points);
        return path;
    }

    void finishHatch() {
        if (!m_hatch.isEmpty()) add(m_hatch, m_isSolidHatch);
        // Emptied so that the end of a later entity doesn't add the same area again.
        m_hatch = {};
    }

    template <typename Corners>
    void addCorners(const Corners& data, bool isFilled) {
        // The third and the fourth corner of a solid are crossed.
        const int last = isFilled ? 2 : 3, third = isFilled ? 3 : 2;
        // A solid is walked in the order 0, 1, 3, 2 and a face in the order 0, 1, 2, 3; taking the
        // solid's corners as they come would give a bow tie.
        QPainterPath path({data.x[0], data.y[0]});
        for (const int corner : {1, third, last})
            path.lineTo(data.x[corner], data.y[corner]);
        path.closeSubpath();
        add(path, isFilled);
    }

    // What stands in a text for marks, fonts and new lines.
    static QString withoutCodes(QString text) {
        static const QRegularExpression settings(R"(\\[ACFHQTWfp][^;]*;|\\[LlOoKk]|(?<!\\)[{}])");
        static const QRegularExpression stacked(R"(\\S([^;]*);)");
        text.replace("\\P", "\n").replace("\\~", " ");
        // Bare braces must go before escaped ones are turned into letters, or the latter would be
        // removed too: "{\fArial;A\{1\}}" becomes "A\{1\}" and then "A{1}". A fraction such as
        // "\S1/2;" keeps its content.
        text.replace(stacked, "\\1").remove(settings);
        return text.replace("\\{", "{").replace("\\}", "}").replace("\\\\", "\\");
    }

    static QString withMarks(const QString& coded) {
        // Takes exactly four digits, so "\U+00B0C" gives the degree sign followed by the letter C.
        static const QRegularExpression letter(R"(\\U\+([0-9A-Fa-f]{4}))");
        QString text;
        qsizetype done = 0;
        for (const QRegularExpressionMatch& found : letter.globalMatch(coded)) {
            text += QStringView(coded).mid(done, found.capturedStart() - done);
            text += QChar(found.capturedView(1).toUShort({}, 16));
            done = found.capturedEnd();
        }
        text += QStringView(coded).mid(done);
        // Marks count in either case: "%%C20" becomes "φ20". The codes for lines under and over
        // the text are dropped without a trace.
        for (const auto& [code, mark] : std::initializer_list<std::pair<const char*, const char*>>{
                 {"%%c", "φ"}, {"%%d", "°"}, {"%%p", "±"}, {"%%u", ""}, {"%%o", ""}})
            text.replace(code, mark, Qt::CaseInsensitive);
        return text;
    }

    // The height is that of capital letters. "down": 0 stands on the place, 1 hangs from it.
    void addLetters(const QStringList& texts, const QPointF& place, double height, double width, double angle,
                    double across, double down) {
        constexpr double pixels = 100, lineHeight = 1.6;
        // Written this way round so that a height that is not a number is turned away too.
        if (!(height > 0)) return;
        QFont font("IPAGothic");
        font.setPixelSize(int(pixels));
        const QFontMetricsF metrics(font);
        const double capital = metrics.capHeight() > 0 ? metrics.capHeight() : pixels * 0.75;
        // From the top of the first line's capitals to the last base line; two lines measure 2.6
        // capitals.
        const double whole = capital * (1 + lineHeight * double(texts.size() - 1));
        QPainterPath path;
        // Still in Qt's direction, downwards. For two lines that hang, the first base line is at 1
        // capital and the top at 0; for two that stand, it is at -1.6 and the second at 0.
        double base = capital - whole * (1 - down);
        for (const QString& line : texts) {
            const QString shown = withMarks(line);
            path.addText(-metrics.horizontalAdvance(shown) * across, base, font, shown);
            base += capital * lineHeight;
        }
        const double scale = height / capital;
        QTransform transform = QTransform::fromTranslate(place.x(), place.y());
        transform.rotate(angle);
        // Acts first, before turning and moving. The negative height turns the letters over, as y
        // grows upwards in the drawing; the width factor stretches them only along the line.
        transform.scale(scale * (width > 0 ? width : 1), -scale);
        add(transform.map(path), true);
    }

    DL_Dxf& m_file;
    bool m_isUtf8 = false;
    QString m_block;
    int m_insertsLeft = 1'000'000; // a few lines may ask for any number
    std::string m_chunks;

    bool m_isPolyline = false, m_isClosed = false;
    DL_Attributes m_lineAttributes;
    QList<Vertex> m_vertices;

    int m_degree = 0;
    QPolygonF m_controls, m_fits;
    QList<double> m_knots;

    QPainterPath m_hatch;
    bool m_isSolidHatch = false, m_startsLoop = false;
};

// --- putting together ------------------------------------------------------------------------------------

struct Placed {
    QPainterPath path;
    QColor color;
    bool isFilled;
};

class Composer {
public:
    // Does all the work at once, starting from the nameless block, so the result is complete when
    // the constructor returns.
    explicit Composer(const Reader& reader) : m_reader(reader) { place({}, {}, 7, "0", {}); }
    QList<Placed> result;

private:
    // The list of names is passed by value, so it holds just the blocks around this one: a block
    // may stand twice side by side but not within itself.
    void place(const QString& name, const QTransform& transform, int color, const QString& layer,
               QStringList within) {
        constexpr int deepest = 16;
        const auto block = m_reader.blocks.constFind(name);
        if (block == m_reader.blocks.constEnd() || within.size() > deepest || within.contains(name)) return;
        within << name;
        for (const Shape& shape : block->shapes) {
            // Long paths cost more: one with 25 elements counts as 3. Once the budget is used up,
            // the calls still open stop as well, and what was placed so far remains.
            m_partsLeft -= 1 + shape.path.elementCount() / 10;
            if (m_partsLeft < 0) return;
            // Parts on layer "0" take the layer of the insert, and with it that layer's colour and
            // whether it is shown.
            const QString& on = shape.layer == u"0" ? layer : shape.layer;
            if (!m_reader.layers.value(on).isShown) continue;
            const int own = shape.color == byBlock ? color : resolved(shape.color, on);
            result << Placed{transform.map(shape.path), colorOf(own), shape.isFilled};
        }
        for (const Insert& insert : block->inserts) {
            if (--m_partsLeft < 0) return;
            const auto inner = m_reader.blocks.constFind(insert.block);
            const QString& on = insert.layer == u"0" ? layer : insert.layer;
            // A hidden layer of the insert hides the whole block, whatever layers its parts are
            // on.
            if (inner == m_reader.blocks.constEnd() || !m_reader.layers.value(on).isShown) continue;
            const QTransform toBase = QTransform::fromTranslate(-inner->base.x(), -inner->base.y());
            // Read from left to right: base to the origin, then the insert, then what lies around
            // it. With base (10, 0) and an insert at (50, 20), the point (12, 3) becomes (2, 3)
            // and then (52, 23).
            place(insert.block, toBase * insert.place * transform,
                  insert.color == byBlock ? color : resolved(insert.color, on), on, within);
        }
    }

    int resolved(int color, const QString& layer) const {
        return color == byLayer || color == -1 ? m_reader.layers.value(layer).color : color;
    }

    // On white paper, where white lines are meant to be black and yellow ones can't be read.
    static QColor colorOf(int color) {
        // Turns the stored number back into the true colour, which is shown unchanged; the
        // adjustments for paper below apply to the palette only.
        if (color < -1) return QColor::fromRgb(QRgb(-2 - color));
        const int index = std::clamp(color, 0, 255);
        const double* rgb = dxfColors[index];
        const QColor shown = QColor::fromRgbF(float(rgb[0]), float(rgb[1]), float(rgb[2]));
        if (index == 0 || shown == QColor(Qt::white)) return Qt::black;
        // Pure yellow has the grey value 215 and is darkened to 170, 170, 0; pure green has 127
        // and stays.
        return shown.lightness() > 100 && qGray(shown.rgb()) > 200 ? shown.darker(150) : shown;
    }

    const Reader& m_reader;
    int m_partsLeft = 2'000'000; // blocks within blocks grow fast, also those that show nothing
};

class DxfDrawing : public VectorDrawing {
public:
    explicit DxfDrawing(QList<Placed> shapes) : m_shapes(std::move(shapes)) {
        for (const Placed& shape : m_shapes) {
            const QRectF box = shape.path.controlPointRect();
            // The sum is finite only if its parts are, so one check finds a damaged coordinate.
            // Such a shape stays in the list but can't spoil the box.
            if (!std::isfinite(box.x() + box.y() + box.width() + box.height())) continue;
            m_box =
                m_box.isNull()
                    ? box
                    : QRectF(QPointF(std::min(m_box.left(), box.left()), std::min(m_box.top(), box.top())),
                             QPointF(std::max(m_box.right(), box.right()),
                                     std::max(m_box.bottom(), box.bottom())));
        }
        const double margin = std::max(m_box.width(), m_box.height()) * 0.01;
        m_box.adjust(-margin, -margin, margin, margin);
    }

private:
    QSizeF size() const override { return m_box.size(); }

    void paint(QPainter& painter, const QSizeF& pixels) const override {
        const double scale = pixels.width() / m_box.width();
        QTransform toPixels = QTransform::fromScale(scale, -scale);
        // The shift acts first. As y grows upwards, bottom() is the upper edge of the drawing,
        // which must come to 0. With a box of 100 by 50 from the origin and 200 pixels, (0, 50)
        // becomes (0, 0) and (100, 0) becomes (200, 100).
        toPixels = QTransform::fromTranslate(-m_box.left(), -m_box.bottom()) * toPixels;
        // In pixels, as the paths are converted before they are drawn: 1 up to a side of 1500, 2
        // at 3000.
        const double width = std::max(1.0, std::max(pixels.width(), pixels.height()) / 1500);
        for (const Placed& shape : m_shapes) {
            const QPainterPath path = toPixels.map(shape.path);
            if (shape.isFilled)
                painter.fillPath(path, shape.color);
            else
                painter.strokePath(path, QPen(shape.color, width));
        }
    }

    const QList<Placed> m_shapes;
    QRectF m_box;
};

} // namespace

// The library (dxflib 3.26) never finds the end of a line that is longer than its memory for one, and makes
// room for as many points as a shape announces. Longer lines are cut; nothing comes back when there can't be
// so many points.
static std::string bearable(const QByteArray& data) {
    constexpr size_t longest = 1000;
    static constexpr std::pair<const char*, int> announcements[] = {
        {"LWPOLYLINE", 90}, {"SPLINE", 72}, {"SPLINE", 73}, {"SPLINE", 74}, {"LEADER", 76}};
    // A point needs at least one line, so the lines of the file limit the points of all shapes
    // together. Each announcement uses up its part.
    qint64 left = data.count('\n');
    std::istringstream stream(data.toStdString());
    std::string result, code, value, shape;
    while (std::getline(stream, code) && std::getline(stream, value)) {
        const int group = std::atoi(code.c_str());
        // Remembers the entity, because the same group number means something else in another one.
        // Only the start of the name is compared later, as a carriage return may follow it.
        if (group == 0) shape = value;
        for (const auto& [name, number] : announcements) {
            if (group != number || !shape.starts_with(name)) continue;
            const qint64 points = std::atoll(value.c_str());
            if (points < 0 || points > left) return {};
            left -= points;
        }
        result.append(code, 0, longest).append("\n").append(value, 0, longest).append("\n");
    }
    return result;
}

std::unique_ptr<VectorDrawing> readDxf(const QByteArray& data) {
    DL_Dxf file;
    // Declared after the file it refers to, and so destroyed before it.
    Reader reader(file);
    std::istringstream stream(bearable(data));
    if (!file.in(stream, &reader)) return nullptr;
    // Adds a polyline that the file leaves open at its end; it must come before Composer reads the
    // blocks.
    reader.finish();
    return std::make_unique<DxfDrawing>(Composer(reader).result);
}
