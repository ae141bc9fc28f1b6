import { lazy } from 'react';
import { loadWithChunkReload } from '#app/chunkReload.ts';

// The first screen shows without these.

export const ClassicFrame = lazy(() =>
  loadWithChunkReload('classic-frame', () => import('./ClassicFrame.tsx')),
);

export const FrameCompanions = lazy(() =>
  loadWithChunkReload('frame-companions', () => import('./FrameCompanions.tsx')),
);

export const ReviewPane = lazy(async () => {
  const module = await loadWithChunkReload('review-pane', () => import('../review/ReviewPane.tsx'));
  return { default: module.ReviewPane };
});
