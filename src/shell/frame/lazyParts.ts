import { untilIdle } from '#base/whenIdle.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';
import { lazyPart } from '#ui/page/lazyPart.tsx';

// Parts that the first screen doesn't need.

export const ClassicFrame = lazyPage('classic-frame', () => import('./ClassicFrame.tsx'));

/** Loads when the browser is idle, so that the page can be used earlier. */
export const FrameCompanions = lazyPart('frame-companions', async () => {
  await untilIdle();
  return (await import('./FrameCompanions.tsx')).FrameCompanions;
});
