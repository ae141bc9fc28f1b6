import { memo } from 'react';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import type { ReviewItem } from '../layout/reviewItems.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { DiffView } from './diff/DiffView.tsx';
import { LiveRecordingReview } from './LiveRecordingReview.tsx';
import { ReviewStandIn } from './ReviewStandIn.tsx';
import { SourcesReview } from './SourcesReview.tsx';

const ArtifactReview = lazyPart(
  'artifact-review',
  async () => (await import('./ArtifactReview.tsx')).ArtifactReview,
  ReviewStandIn,
);
const MomentReview = lazyPart(
  'moment-review',
  async () => (await import('./MomentReview.tsx')).MomentReview,
  ReviewStandIn,
);
const FileReview = lazyPart(
  'file-review',
  async () => (await import('#features/projects/files/FileReview.tsx')).FileReview,
  ReviewStandIn,
);

const closeReview = () => useShellLayoutStore.getState().setReviewOpen(false);

function viewOf(item: ReviewItem) {
  switch (item.kind) {
    case 'artifact':
      return <ArtifactReview item={item} />;
    case 'liveRecording':
      return <LiveRecordingReview item={item} />;
    case 'moment':
      return <MomentReview item={item} />;
    case 'file':
      return (
        <div className="p-5">
          <FileReview item={item} onLeave={closeReview} />
        </div>
      );
    case 'sources':
      return <SourcesReview item={item} />;
    case 'diff': {
      const { before, after, path, onAccept, onDiscard } = item;
      return <DiffView {...{ before, after, path, onAccept, onDiscard }} />;
    }
  }
}

/** Shows an item in the view for its kind. `memo` avoids rendering the view again while the pane is resized. */
export const ReviewItemView = memo(({ item }: { item: ReviewItem }) => viewOf(item));
