// A form in the place of which inputs are tested: it converts nothing, and its masters are those that ship.
#pragma once

#include "InputHost.h"
#include "InstallFolder.h"

class SampleHost : public InputHost {
public:
    QString convert(const QString& text, int, int limit) override {
        if (limit > 0 && text.size() > limit) cut << text;
        return limit > 0 ? text.left(limit) : text;
    }
    bool usesAgricultureCodes() const override { return agriculture; }
    QString masterPath(Master master) const override { return path(master); }

    static QString path(Master master) {
        const char* name = master == Master::Address    ? "Address.dat"
                           : master == Master::Corins   ? "Corins.dat"
                           : master == Master::Tecris   ? "Tecris.dat"
                           : master == Master::NNCode   ? "NNCode.dat"
                           : master == Master::NNOrder3 ? "NNOrder3.dat"
                                                        : "Order3.dat";
        return InstallFolder::shippedFolder() + '/' + name;
    }

    bool agriculture = false;
    QStringList cut; // what was longer than its limit
};
