#include "highlight/session/ZarvoContext.h"

namespace morvik::zarvo {

std::shared_ptr<ZarvoContext> ZarvoContext::New() {
    return std::shared_ptr<ZarvoContext>(new ZarvoContext);
}

ZarvoContext::ZarvoContext() {
    m_worker.Start();
}

}
