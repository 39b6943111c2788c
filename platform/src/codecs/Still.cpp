/*
 * Takes a single picture out of a clip, turns it upright and, if asked, saves it as a JPEG. A
 * reader without sound is opened, started at the wanted time and read once; saving adds an encoder
 * and a pending file to that. Every stage returns null on failure, and the next one then does not
 * run.
 */
#include "platform/codecs/Still.h"

#include "codecs/Libav.h"
#include "codecs/writing/PendingFile.h"
#include "platform/codecs/ClipReader.h"

#include <libyuv/convert_from_argb.h>
#include <libyuv/rotate_argb.h>

namespace morvik::platform {
namespace {

constexpr int kJpegQuantiser = 2;  // from 1, the finest, to 31

// Degrees must be 0, 90, 180 or 270, as they are cast to libyuv's modes, which have these values.
// At 0 the same pixels come back, not a copy. A quarter turn swaps the sides, so 1920 by 1080
// becomes 1080 by 1920. Null when there is no memory.
std::shared_ptr<Pixels> Turn(std::shared_ptr<Pixels> stored, int degrees) {
    if (degrees == 0) {
        return stored;
    }
    const int width = stored->Width();
    const int height = stored->Height();
    auto turned = degrees == 180 ? Pixels::Create(width, height) : Pixels::Create(height, width);
    if (turned) {
        libyuv::ARGBRotate(stored->Data(), stored->Stride(), turned->Data(), turned->Stride(), width, height,
                           static_cast<libyuv::RotationMode>(degrees));
    }
    return turned;
}

// Null on failure.
PacketPtr EncodeJpeg(const Pixels& pixels) {
    constexpr char failure[] = "Cannot encode a still";
    const AVCodec* jpeg = avcodec_find_encoder(AV_CODEC_ID_MJPEG);
    const CodecPtr codec = NewCodec(jpeg);
    const FramePtr frame = NewFrame();
    // Frame and codec must agree in size and format, and the frame needs both before its buffer
    // can be allocated.
    frame->width = codec->width = pixels.Width();
    frame->height = codec->height = pixels.Height();
    frame->format = codec->pix_fmt = AV_PIX_FMT_YUVJ420P;
    // Libav takes qualities in lambda units, so 2 becomes 2 * 118 = 236. The flag below makes the
    // encoder keep to it and not to a bit rate.
    frame->quality = codec->global_quality = kJpegQuantiser * FF_QP2LAMBDA;
    codec->flags |= AV_CODEC_FLAG_QSCALE;
    // The encoder does not open without a time base; for a single picture its value has no effect.
    codec->time_base = {1, 1};
    if (!Succeeded(avcodec_open2(codec.get(), jpeg, nullptr), failure) ||
        !Succeeded(av_frame_get_buffer(frame.get(), 0), failure)) {
        return nullptr;
    }
    // libyuv names the channels from the highest byte down, so its ABGR is R, G, B, A in memory.
    // J420 has the full range of values that the frame's format calls for.
    libyuv::ABGRToJ420(pixels.Data(), pixels.Stride(), frame->data[0], frame->linesize[0], frame->data[1],
                       frame->linesize[1], frame->data[2], frame->linesize[2], frame->width, frame->height);
    PacketPtr packet = NewPacket();
    // This encoder holds no pictures back, so one frame gives its packet without a flush.
    const bool isEncoded = Succeeded(avcodec_send_frame(codec.get(), frame.get()), failure) &&
                           Succeeded(avcodec_receive_packet(codec.get(), packet.get()), failure);
    return isEncoded ? std::move(packet) : nullptr;
}

}

std::shared_ptr<Pixels> CaptureStill(const std::string& clipPath, double time) {
    const auto reader = ClipReader::Open({clipPath}, {.audio = false});
    if (!reader) {
        return nullptr;
    }
    if (!reader->Video()) {
        LogFailure("The clip has no pictures", clipPath);
        return nullptr;
    }
    reader->Video()->EndAt(time);
    // Start returns an optional, so a start at 0 counts as a success too.
    const auto picture = reader->Start(time) ? reader->Video()->Read() : std::nullopt;
    return picture ? Turn(picture->pixels, reader->Video()->Rotation()) : nullptr;
}

// The file is created only once the JPEG is complete, so a failed capture or encoding never gets
// as far as the output path.
bool SaveStill(const std::string& clipPath, double time, const std::string& jpegPath) {
    const auto pixels = CaptureStill(clipPath, time);
    const PacketPtr jpeg = pixels ? EncodeJpeg(*pixels) : nullptr;
    const auto file = jpeg ? PendingFile::Create(jpegPath) : nullptr;
    if (!file) {
        return false;
    }
    // Gives no result of its own, so Commit alone decides whether the saving succeeded.
    avio_write(file->Output(), jpeg->data, jpeg->size);
    return file->Commit();
}

}
