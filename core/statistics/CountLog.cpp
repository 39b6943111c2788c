#include "core/statistics/CountLog.h"

namespace morvik {

CountLog::CountLog(StatCategory::Value category, String title, StatRange::Value range)
    : StatisticLog(category, std::move(title), StatType::Count, range) {
    Register();
}

CountLog::~CountLog() {
    Unregister();
}

void CountLog::Reset() {
    m_current = 0;
    m_frame = 0;
}

void CountLog::SnapFrame() {
    m_frame = GetRange() == StatRange::PerFrame ? m_current.exchange(0) : m_current.load();
    m_frames.Add(m_frame);
}

String CountLog::GetXMLLogLine() const {
    return Format(u"<m id=\"%d\" v=\"%d\"/>", GetId(), GetFrameValue());
}

String CountLog::GetTextLogLine() const {
    return Format(u"%d\t", GetFrameValue());
}

String CountLog::GetPerfReportLineAttributes() const {
    return Format(u"avgValue=\"%f\" maxValue=\"%d\" minValue=\"%d\"", m_frames.GetMean(),
                  static_cast<int>(m_frames.maximum), static_cast<int>(m_frames.minimum));
}

}
