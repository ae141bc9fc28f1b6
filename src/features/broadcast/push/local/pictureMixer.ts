/*
 * Draws video elements onto a canvas at a fixed rate and offers the canvas as a video track.
 * `add`, `move` and `remove` change only the map of videos, and the next tick of the timer paints
 * the result. `stop` ends the timer first, then releases the videos and the track.
 */
import { startIntervalTimer } from '../../compositor/intervalTimer.ts';
import { hasFrame, hiddenVideo, paintWhole, showIn } from '../../compositor/picture.ts';
import type { MixedVideo } from '../mixingLayout.ts';
import type { MixingSettings } from '../pushClient.ts';

/** Paints several videos, each in its place, into one. */
export class PictureMixer {
  readonly canvas = document.createElement('canvas');
  readonly track: MediaStreamTrack;
  readonly #context = this.canvas.getContext('2d', { alpha: false })!;
  readonly #videos = new Map<string, { video: HTMLVideoElement; place: MixedVideo }>();
  readonly #stopFrames: () => void;

  constructor({ width, height, frameRate }: MixingSettings) {
    Object.assign(this.canvas, { width, height });
    this.track = this.canvas.captureStream(frameRate).getVideoTracks()[0]!;
    this.#stopFrames = startIntervalTimer(() => this.#paint(), 1000 / frameRate);
  }

  add(place: MixedVideo, stream: MediaStream): void {
    const video = hiddenVideo();
    showIn(video, stream);
    this.#videos.set(place.id, { video, place });
  }

  /**
   * An unknown id is ignored, so a place can't appear without its video.
   */
  move(place: MixedVideo): void {
    const shown = this.#videos.get(place.id);
    if (shown) shown.place = place;
  }

  remove(id: string): void {
    const shown = this.#videos.get(id);
    if (shown) showIn(shown.video, undefined);
    this.#videos.delete(id);
  }

  stop(): void {
    this.#stopFrames();
    for (const id of this.#videos.keys()) this.remove(id);
    this.track.stop();
  }

  #paint(): void {
    // Covers the previous frame, which would otherwise show through wherever no video is painted
    // now. The fill colour is the canvas default, black.
    this.#context.fillRect(0, 0, this.canvas.width, this.canvas.height);
    const fromBelow = [...this.#videos.values()].toSorted(
      (one, other) => one.place.zOrder - other.place.zOrder,
    );
    for (const { video, place } of fromBelow) {
      const { x, y, width, height } = place;
      const corner = { x: x - width / 2, y: y - height / 2, width, height };
      // A video without a frame yet is skipped, so what lies below it stays visible.
      if (hasFrame(video)) paintWhole(this.#context, video, corner);
    }
  }
}
