// What can be set on the objects of a label, in one table: the property window has a row for each property of
// the current object's kind, and a change goes to everything that is selected.
#pragma once

#include "LabelObject.h"

#include <QStringList>

#include <functional>

struct LabelProperty {
    using Kinds = unsigned; // a bit for each LabelObject::Kind

    const char* caption;
    Kinds kinds;
    std::function<QString(const LabelObject& object)> get;
    // Takes the text; what is wrong with it otherwise. Without it the value is only shown.
    std::function<QString(LabelObject& object, const QString& text)> set = {};
    // What the user can choose for the object.
    std::function<QStringList(const LabelObject& object)> choices = {};
    bool isFree = false; // other texts will do as well

    // A length that the scene takes, since it knows the sheet; get and set are for all others.
    std::optional<DesignObject::Measure> measure = {};
    int parts = 1; // the value shown is one of so many parts of it

    bool suits(int kind) const { return kinds & (1u << kind); }
};

namespace LabelProperties {

inline constexpr const char* PictureCaption = "図"; // a button loads it

// The texts of the job have other names for engagements.
QList<LabelProperty> table(int showType);

// A number behind which its meaning stands, as in "1 - 横".
QStringList numbered(const QStringList& texts);

} // namespace LabelProperties

namespace LabelFont {

extern const QStringList sizes; // that are offered
double sizeOf(double typed);    // two decimals, within what letters can have

} // namespace LabelFont
