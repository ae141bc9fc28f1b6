import { mixInWorker } from './mixInWorker.ts';
import { mixOnPage } from './mixOnPage.ts';
import type { MixingOptions, PictureMixer } from './pictureMixer.ts';

/**
 * Creates a picture mixer, in a worker if the browser supports that. On a slow device, painting takes most of the
 * page's time, and the sound would suffer.
 */
export const openPictureMixer = (options: MixingOptions): PictureMixer =>
  typeof MediaStreamTrackGenerator === 'undefined' ||
  typeof MediaStreamTrackProcessor === 'undefined'
    ? mixOnPage(options)
    : mixInWorker(options);
