// The part of the library manager that knows the libraries' classes. It orders them by their tags, not as here.

#include "content/LibraryManager.h"

namespace morvik::tilano {

LibraryManager::Set LibraryManager::CreateSet() {
    Set set;
    return set;
}

}
