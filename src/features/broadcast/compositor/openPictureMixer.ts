import { mixInWorker } from './mixInWorker.ts';
import { mixOnPage } from './mixOnPage.ts';
import type { MixingOptions, PictureMixer } from './pictureMixer.ts';

/** Painting takes a slow device most of its time, which the page needs for the sound: a worker does it where it can. */
export const openPictureMixer = (options: MixingOptions): PictureMixer =>
  typeof MediaStreamTrackGenerator === 'undefined' ||
  typeof MediaStreamTrackProcessor === 'undefined'
    ? mixOnPage(options)
    : mixInWorker(options);
