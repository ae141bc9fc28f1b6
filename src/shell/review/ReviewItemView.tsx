/*
 * Picks the component that displays a review item by its `kind`, which also narrows the item's
 * type for that component. Because `memo` compares `item` by identity, a change shows only if the
 * store supplies a new object, not a mutated one.
 */
import { memo } from 'react';
import { FileReview } from '#features/projects/files/FileReview.tsx';
import type { ReviewItem } from '../layout/reviewItems.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { ArtifactReview } from './ArtifactReview.tsx';
import { DiffView } from './diff/DiffView.tsx';
import { LiveRecordingReview } from './LiveRecordingReview.tsx';
import { MomentReview } from './MomentReview.tsx';
import { SourcesReview } from './SourcesReview.tsx';

const closeReview = () => useShellLayoutStore.getState().setReviewOpen(false);

/**
 * There is no default case: a kind without a branch here would yield undefined, and React would
 * draw an empty pane.
 */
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
