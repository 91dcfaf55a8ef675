// An object of a label on the designer's canvas: any of the six kinds.
#pragma once

#include "DesignObject.h"
#include "LabelStyle.h"

#include <variant>

class LabelObject : public DesignObject {
public:
    // As they lie above each other, the lowest first.
    using Value = std::variant<CPicPrintStyle, CLabelPrintStyle, CDataPrintStyle, CLinePrintStyle,
                               CSquarePrintStyle, CCirPrintStyle>;
    enum Kind { Sheet = 0, Label = 1, Data = 2, Line = 3, Square = 4, Picture = 7, Arc = 8 };

    explicit LabelObject(const Value& value, std::shared_ptr<const LabelData> data = {})
        : value(value), data(std::move(data)) {}
    // A new one as the user draws it. Texts have the font.
    static std::shared_ptr<LabelObject> make(Kind kind, const CFont& font,
                                             const std::shared_ptr<const LabelData>& data);

    Value value;
    std::shared_ptr<const LabelData> data; // for the texts of the job

    // A member of the object, when its kind has it: member(&LabelTextBox::Align).
    template <typename Owner, typename Member>
    Member* member(Member Owner::*which) {
        return std::visit(
            [&](auto& object) -> Member* {
                if constexpr (std::is_base_of_v<Owner, std::decay_t<decltype(object)>>)
                    return &(object.*which);
                else
                    return nullptr;
            },
            value);
    }
    template <typename Owner, typename Member>
    const Member* member(Member Owner::*which) const {
        return const_cast<LabelObject*>(this)->member(which);
    }
    CFont* font() { return member(&LabelTextBox::Font); }

    std::shared_ptr<DesignObject> clone() const override { return std::make_shared<LabelObject>(*this); }
    int kind() const override;
    int rank() const override { return int(value.index()); }
    QRectF bounds() const override;
    void setBounds(const QRectF& bounds) override;
    void draw(PagePainter& painter, int number) const override;
    void drawOutline(PagePainter& painter, const LineStyle& line) const override;
    bool contains(const QPointF& point) const override;
    QList<DesignGrip> grips() const override;
    void pull(int grip, const QPointF& offset, const QSizeF& sheet, Qt::KeyboardModifiers modifiers) override;
    void span(const QPointF& from, const QPointF& to, const QSizeF& sheet,
              Qt::KeyboardModifiers modifiers) override;
    QString measureName(Measure which) const override;
    double measure(Measure which) const override;
    bool setMeasure(Measure which, double value, const QSizeF& sheet, double distance) override;
    QString refusal(Measure which) const override;
    QString* editableText() override;
    CFont textFont() const override;
    void numbered(int number) override;

    bool setRadius(double radius, const QSizeF& sheet, double distance);

private:
    bool m_isNew = false; // until it is on the page
    CLinePrintStyle* line() { return std::get_if<CLinePrintStyle>(&value); }
    const CLinePrintStyle* line() const { return std::get_if<CLinePrintStyle>(&value); }
    CCirPrintStyle* arc() { return std::get_if<CCirPrintStyle>(&value); }
    const CCirPrintStyle* arc() const { return std::get_if<CCirPrintStyle>(&value); }
};

namespace LabelObjects {

QList<std::shared_ptr<DesignObject>> of(const LabelPage& page, const std::shared_ptr<const LabelData>& data);
// The page with these objects in place of its own, in the order in which they are drawn.
LabelPage toPage(LabelPage page, const QList<std::shared_ptr<DesignObject>>& stack);

} // namespace LabelObjects
