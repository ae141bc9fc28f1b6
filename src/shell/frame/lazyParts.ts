import { lazyPage } from '#ui/page/lazyPage.tsx';
import { lazyPart } from '#ui/page/lazyPart.tsx';

// The first screen shows without these.

export const ClassicFrame = lazyPage('classic-frame', () => import('./ClassicFrame.tsx'));

export const FrameCompanions = lazyPart(
  'frame-companions',
  async () => (await import('./FrameCompanions.tsx')).FrameCompanions,
);
