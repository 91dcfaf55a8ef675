#include "mdlZTTmk.h"

#include "Failure.h"
#include "mdlCreateObject.h"

#include <algorithm>

static bool canCreate(std::initializer_list<const char*> progIds) {
    return std::ranges::any_of(progIds, [](const char* progId) {
        return attemptOr(false, [&] { return mdlCreateObject::CreateComponent(progId) != nullptr; });
    });
}

bool mdlZTTmk::IsAsBuiltMasterAvailable() {
    static const bool isAvailable = canCreate({"ZTTmkMst.CMaster", "mstSBK.CmstSB"});
    return isAvailable;
}

bool mdlZTTmk::IsDrawLibraryAvailable() {
    static const bool isAvailable = canCreate({mdlCreateObject::CreateZtDrawBeans.progId});
    return isAvailable;
}
