import { lazy } from 'react';
import { loadWithChunkReload } from '#app/chunkReload.ts';
import { lazyPart } from '#app/lazyPart.tsx';
import { ReviewPaneStandIn } from '../review/ReviewPaneStandIn.tsx';

// The first screen shows without these.

export const ClassicFrame = lazy(() =>
  loadWithChunkReload('classic-frame', () => import('./ClassicFrame.tsx')),
);

export const FrameCompanions = lazyPart(
  'frame-companions',
  async () => (await import('./FrameCompanions.tsx')).FrameCompanions,
);

export const ReviewPane = lazyPart(
  'review-pane',
  async () => (await import('../review/ReviewPane.tsx')).ReviewPane,
  ReviewPaneStandIn,
);
