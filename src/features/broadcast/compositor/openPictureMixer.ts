import { mixInWorker } from './mixInWorker.ts';
import { mixOnPage } from './mixOnPage.ts';
import type { MixingOptions, PictureMixer } from './pictureMixer.ts';

/**
 * Creates a picture mixer, in a worker if the browser supports that. On a slow device, painting on the page itself
 * would disturb the sound.
 */
export const openPictureMixer = (options: MixingOptions): PictureMixer =>
  typeof MediaStreamTrackGenerator === 'undefined' ||
  typeof MediaStreamTrackProcessor === 'undefined'
    ? mixOnPage(options)
    : mixInWorker(options);
