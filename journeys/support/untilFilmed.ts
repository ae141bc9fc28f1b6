import type { Locator } from '@playwright/test';

/**
 * Waits until a video shows the picture of a camera, or a black picture if `wanted` is false. Returns the time of the
 * change.
 */
export const untilFilmed = (video: Locator, wanted: boolean): Promise<number> =>
  video.evaluate(async (shown: HTMLVideoElement, isWanted) => {
    const context = new OffscreenCanvas(1, 1).getContext('2d')!;
    for (;;) {
      context.drawImage(shown, 0, 0, 1, 1);
      const [red, green, blue] = context.getImageData(0, 0, 1, 1).data;
      const isShown = shown.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA;
      if (isShown && red! + green! + blue! > 60 === isWanted) return Date.now();
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
  }, wanted);
