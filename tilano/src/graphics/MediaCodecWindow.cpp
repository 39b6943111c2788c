/*
 * Runs optional hooks around a buffer swap and keeps the presentation time of the frames.
 */
#include "graphics/MediaCodecWindow.h"

namespace morvik::tilano {

double MediaCodecWindow::BeforeSwap(double frameTime) {
    if (m_preSwapHook) {
        m_preSwapHook();
    }
    // A negative time starts the clock at 0, ignoring frameTime; steps of 0.5 then give 0.5 and 1.
    m_presentationTime = m_presentationTime < 0 ? 0 : m_presentationTime + frameTime;
    return m_presentationTime;
}

bool MediaCodecWindow::AfterSwap() {
    return m_postSwapHook && m_postSwapHook();
}

}
