import { untilIdle } from '#base/whenIdle.ts';
import { lazyPage } from '#ui/page/lazyPage.tsx';
import { lazyPart } from '#ui/page/lazyPart.tsx';

// The first screen shows without these.

export const ClassicFrame = lazyPage('classic-frame', () => import('./ClassicFrame.tsx'));

/** They come once the page can be used. */
export const FrameCompanions = lazyPart('frame-companions', async () => {
  await untilIdle();
  return (await import('./FrameCompanions.tsx')).FrameCompanions;
});
