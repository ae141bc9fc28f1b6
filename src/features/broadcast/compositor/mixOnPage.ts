/*
 * Plays each source in a video element and paints the current pictures into one track,
 * `soundBehindMs` late. On each timer tick, `paint` first copies the newest canvas that is old
 * enough to the captured one, then paints the present pictures into the oldest canvas and queues
 * it last. `show` and `arrange` only change what the next tick reads.
 */
import { startIntervalTimer } from './intervalTimer.ts';
import {
  paintPictures,
  type Picture,
  type PictureLayout,
  programSize,
  soundBehindMs,
} from './picture.ts';
import type { MixingOptions, PictureMixer } from './pictureMixer.ts';

/** Creates a video element outside the document. Its pictures are painted on a canvas. */
function hiddenVideo(): HTMLVideoElement {
  const video = document.createElement('video');
  video.autoplay = true;
  video.muted = true;
  video.playsInline = true;
  return video;
}

/**
 * A video without a decoded frame counts as absent, so that a layout without it is chosen.
 */
function pictureIn(video: HTMLVideoElement | undefined): Picture | undefined {
  const isThere =
    video?.srcObject && video.readyState >= video.HAVE_CURRENT_DATA && video.videoWidth > 0;
  return isThere ? { image: video, width: video.videoWidth, height: video.videoHeight } : undefined;
}

function openCanvas(): CanvasRenderingContext2D {
  const canvas = document.createElement('canvas');
  Object.assign(canvas, programSize);
  const context = canvas.getContext('2d', { alpha: false });
  if (!context) throw new Error('Conference video compositor is unavailable');
  return context;
}

/** Mixes pictures on the page itself, for browsers that can't do so in a worker. */
export function mixOnPage({ frameRate, background }: MixingOptions): PictureMixer {
  const shown = openCanvas();
  // At 24 frames per second, 120 ms are 2.88 intervals, which gives 3 + 1 = 4 canvases. The extra
  // one leaves room for ticks that come early.
  const length = Math.ceil((soundBehindMs * frameRate) / 1000) + 1;
  let waiting = Array.from({ length }, () => ({ context: openCanvas(), paintedAt: 0 }));
  const videos = new Map<string, HTMLVideoElement>();
  let layouts: readonly PictureLayout[] = [];
  function paint(): void {
    const now = performance.now();
    const due = waiting.findLast(({ paintedAt }) => paintedAt <= now - soundBehindMs);
    // This must precede the painting below, because the due canvas can be the oldest one, which is
    // then overwritten.
    if (due) shown.drawImage(due.context.canvas, 0, 0);
    const [{ context }, ...others] = waiting as [(typeof waiting)[0], ...typeof waiting];
    paintPictures(context, background, layouts, (id) => pictureIn(videos.get(id)));
    waiting = [...others, { context, paintedAt: now }];
  }

  const track = shown.canvas.captureStream(frameRate).getVideoTracks()[0]!;
  paint();
  const stopFrames = startIntervalTimer(paint, 1000 / frameRate);

  function show(id: string, stream: MediaStream | undefined): void {
    const video = videos.get(id) ?? hiddenVideo();
    videos.set(id, video);
    // An unchanged stream keeps playing without a restart.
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
