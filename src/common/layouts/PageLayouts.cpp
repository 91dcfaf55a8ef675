#include "PageLayouts.h"

#include "Failure.h"
#include "Options.h"
#include "basErrTrap.h"
#include "basInitializeDesign.h"
#include "mdlDesignFileIO.h"
#include "mdlLX6App.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

static const QString standIn = QStringLiteral("3");

QString PageLayouts::builtInFile() {
    return mdlLX6App::GetAppPath() + QStringLiteral("/DSGNDEF.LXD");
}

QString PageLayouts::userFile() {
    return mdlLX6App::GetMasterFolder() + QStringLiteral("/DSGNUSR.LXD");
}

PageLayouts PageLayouts::load() {
    PageLayouts layouts;
    attempt([&] { layouts.builtIn = mdlDesignFileIO::LoadLayoutFile(builtInFile()); });
    const CDesignSheet* sheet = layouts.builtIn.Item(standIn);
    if (!sheet || sheet->DPages.isEmpty()) layouts.builtIn = basInitializeDesign::BuiltInSheets();
    try {
        layouts.user = mdlDesignFileIO::LoadLayoutFile(userFile());
    } catch (...) {
        layouts.damage = basErrTrap::CurrentFailure().description();
    }
    return layouts;
}

const CDesignSheet* PageLayouts::find(int id, const QString& key) const {
    const CDesignSheet* sheet = nullptr;
    if (id == UserLayout) {
        sheet = user.Item(key);
    } else if (id >= 1 && id <= builtIn.size()) {
        // Built-in layouts go by their position in the list, not by Name.
        sheet = &builtIn[id - 1];
    }
    return sheet && !sheet->DPages.isEmpty() ? sheet : nullptr;
}

CDesignSheet PageLayouts::GetLayoutSheet(int id, const QString& key) const {
    const CDesignSheet* sheet = find(id, key);
    return sheet ? *sheet : *builtIn.Item(standIn);
}

CDesignSheet PageLayouts::GetPageSheet(int id, const QString& key, int pageNumber, bool captionsLeft,
                                       bool mirrorEven) const {
    const bool own = id == UserLayout && find(id, key);
    const bool turned = (captionsLeft && !own) != (mirrorEven && pageNumber % 2 == 0);
    const CDesignSheet sheet = GetLayoutSheet(id, key);
    return turned ? mirrored(sheet) : sheet;
}

int PageLayouts::GetLayoutCapacity(int& id, QString& key) const {
    // A page keeps a layout of the user's that is gone; it is shown like one for three photos.
    const auto capacity = [&] {
        const bool known = id == UserLayout || find(id, key);
        return known ? int(GetLayoutSheet(id, key).DPages.first().Photos.size()) : 0;
    };
    // 0 stands for an unknown layout and also for one without photo boxes. Both go on to the next
    // choice, first the options and then layout 3.
    if (const int photos = capacity()) return photos;
    id = Options::value(Option::LayoutID);
    key = id == UserLayout ? Options::text(Option::LayoutName) : QString("");
    if (const int photos = capacity()) return photos;
    id = 3;
    key = "";
    return capacity();
}

// Two photos change places with all that belongs to them.
static void exchange(CDesignPage& page, int one, int other) {
    // PhotoIndex counts from 1 but the list from 0: for places 0 and 1, the boxes of photo 1 go to
    // photo 2 and the other way round.
    std::swap(page.Photos[one], page.Photos[other]);
    for (auto* boxes : {&page.Coms, &page.Beens})
        for (CCOMPrintStyle& box : *boxes)
            if (box.PhotoIndex == one + 1)
                box.PhotoIndex = other + 1;
            else if (box.PhotoIndex == other + 1)
                box.PhotoIndex = one + 1;
}

// Of one size and side by side, each with as many captions and figures.
static bool areAlike(const CDesignPage& page, int one, int other) {
    constexpr int tolerance = 57; // a millimetre: boxes are drawn by hand
    const CPhotoPrintStyle &a = page.Photos[one], &b = page.Photos[other];
    const auto isNear = [](int x, int y) { return std::abs(x - y) <= tolerance; };
    const auto hasAsMany = [&](const QList<CCOMPrintStyle>& boxes) {
        return std::ranges::count(boxes, one + 1, &CCOMPrintStyle::PhotoIndex) ==
               std::ranges::count(boxes, other + 1, &CCOMPrintStyle::PhotoIndex);
    };
    return isNear(a.Top, b.Top) && isNear(a.Width(), b.Width()) && isNear(a.Height(), b.Height()) &&
           hasAsMany(page.Coms) && hasAsMany(page.Beens);
}

CDesignSheet PageLayouts::mirrored(CDesignSheet sheet) {
    // The right edge becomes the left one: on a sheet 11907 wide, 1304 to 8335 turns into 3572 to
    // 10603, and the box keeps its width.
    const auto mirror = [width = sheet.Size.cx](auto& boxes) {
        for (CPhotoPrintStyle& box : boxes)
            box.Left = width - std::exchange(box.Right, width - box.Left);
    };
    for (CDesignPage& page : sheet.DPages) {
        const QList<CPhotoPrintStyle> before = page.Photos;
        mirror(page.Photos);
        mirror(page.Coms);
        mirror(page.Beens);
        // Pairs whose order was turned round are put back if they are alike. On a sheet 16840
        // wide, photos at 964 to 6634 and 8675 to 14345 land at 10206 and 2495; once exchanged,
        // the first is on the left again.
        for (int i = 0; i < page.Photos.size(); ++i)
            for (int j = i + 1; j < page.Photos.size(); ++j)
                if ((before[i].Left < before[j].Left) != (page.Photos[i].Left < page.Photos[j].Left) &&
                    areAlike(page, i, j))
                    exchange(page, i, j);
    }
    return sheet;
}
