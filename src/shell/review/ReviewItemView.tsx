import { lazy, memo, Suspense } from 'react';
import { loadWithChunkReload } from '#app/chunkReload.ts';
import type { ReviewItem } from '../layout/reviewItems.ts';
import { DiffView } from './diff/DiffView.tsx';
import { LiveRecordingReview } from './LiveRecordingReview.tsx';
import { SourcesReview } from './SourcesReview.tsx';
import { ReviewSkeleton } from './ReviewSkeleton.tsx';

const ArtifactReview = lazy(() =>
  loadWithChunkReload('artifact-review', () => import('./ArtifactReview.tsx')),
);
const MomentReview = lazy(() =>
  loadWithChunkReload('moment-review', () => import('./MomentReview.tsx')),
);
const FileReview = lazy(async () => {
  const load = () => import('#projects/FileReview.tsx');
  return { default: (await loadWithChunkReload('file-review', load)).FileReview };
});

function viewOf(item: ReviewItem) {
  switch (item.kind) {
    case 'artifact':
      return <ArtifactReview item={item} />;
    case 'liveRecording':
      return <LiveRecordingReview item={item} />;
    case 'moment':
      return <MomentReview item={item} />;
    case 'file':
      return <FileReview item={item} />;
    case 'sources':
      return <SourcesReview item={item} />;
    case 'diff': {
      const { before, after, path, onAccept, onDiscard } = item;
      return <DiffView {...{ before, after, path, onAccept, onDiscard }} />;
    }
  }
}

/** The view for the item's kind. It stays as it is while the pane is resized. */
export const ReviewItemView = memo(({ item }: { item: ReviewItem }) => (
  <Suspense fallback={<ReviewSkeleton />}>{viewOf(item)}</Suspense>
));
