import { mixInWorker } from './mixInWorker.ts';
import { mixOnPage } from './mixOnPage.ts';
import type { MixingOptions, PictureMixer } from './pictureMixer.ts';

/** Creates a picture mixer, in a worker if possible. On a slow device, mixing on the page would disturb the sound. */
export const openPictureMixer = (options: MixingOptions): PictureMixer =>
  typeof MediaStreamTrackGenerator === 'undefined' ||
  typeof MediaStreamTrackProcessor === 'undefined'
    ? mixOnPage(options)
    : mixInWorker(options);
