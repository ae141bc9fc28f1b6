import { lazy } from 'react';
import { loadWithChunkReload } from '#app/chunkReload.ts';
import { lazyPart } from '#app/lazyPart.tsx';

// The first screen shows without these.

export const ClassicFrame = lazy(() =>
  loadWithChunkReload('classic-frame', () => import('./ClassicFrame.tsx')),
);

export const FrameCompanions = lazyPart(
  'frame-companions',
  async () => (await import('./FrameCompanions.tsx')).FrameCompanions,
);
