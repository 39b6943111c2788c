// The part of the library manager that knows the libraries' classes. It orders them by their tags, not as here.

#include "content/LibraryManager.h"
#include "content/SharedAsset.h"

namespace morvik::tilano {

LibraryManager::Set LibraryManager::CreateSet() {
    Set set;
    set.push_back(std::make_unique<SharedAssetLibrary>());
    return set;
}

SharedAssetLibrary& LibraryManager::GetCurrentSharedAssetLibrary() {
    return Current<SharedAssetLibrary>("SharedAssetLibrary");
}

}
