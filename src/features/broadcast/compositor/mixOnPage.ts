import { startIntervalTimer } from './intervalTimer.ts';
import { paintPictures, type Picture, type PictureLayout, programSize } from './picture.ts';
import type { MixingOptions, PictureMixer } from './pictureMixer.ts';

/** A video that nobody sees: its pictures are painted elsewhere. */
function hiddenVideo(): HTMLVideoElement {
  const video = document.createElement('video');
  video.autoplay = true;
  video.muted = true;
  video.playsInline = true;
  return video;
}

function pictureIn(video: HTMLVideoElement | undefined): Picture | undefined {
  const isThere =
    video?.srcObject && video.readyState >= video.HAVE_CURRENT_DATA && video.videoWidth > 0;
  return isThere ? { image: video, width: video.videoWidth, height: video.videoHeight } : undefined;
}

/** Mixes pictures on the page itself. */
export function mixOnPage({ frameRate, background }: MixingOptions): PictureMixer {
  const canvas = document.createElement('canvas');
  Object.assign(canvas, programSize);
  const context = canvas.getContext('2d', { alpha: false });
  if (!context) throw new Error('Conference video compositor is unavailable');
  const videos = new Map<string, HTMLVideoElement>();
  let layouts: readonly PictureLayout[] = [];
  const paint = () =>
    paintPictures(context, background, layouts, (id) => pictureIn(videos.get(id)));

  const track = canvas.captureStream(frameRate).getVideoTracks()[0]!;
  paint();
  const stopFrames = startIntervalTimer(paint, 1000 / frameRate);

  function show(id: string, stream: MediaStream | undefined): void {
    const video = videos.get(id) ?? hiddenVideo();
    videos.set(id, video);
    if (video.srcObject === (stream ?? null)) return;
    video.srcObject = stream ?? null;
    if (stream) video.play().catch(() => {});
    else video.removeAttribute('src');
  }

  return {
    track,
    show,
    arrange: (next) => void (layouts = next),
    stop() {
      stopFrames();
      for (const id of videos.keys()) show(id, undefined);
      track.stop();
    },
  };
}
