/*
 * Lays the live state of a recording over the share that came with the link, and shows the result
 * in the normal viewer. `useLiveShareFollow` supplies the view and the connection, and calls
 * `onCompleted` or `onEnded`.
 */
import type { SharedMomentView } from '#models/shares/shareMappers.ts';
import { ShareMomentViewer, type ShareMomentViewerProps } from '../viewer/ShareMomentViewer.tsx';
import { LiveShareStatus } from './LiveShareStatus.tsx';
import { useLiveShareFollow } from './useLiveShareFollow.ts';

interface FollowedShareProps extends ShareMomentViewerProps {
  token: string;
  onCompleted: (share: SharedMomentView) => void;
  onEnded: () => void;
  onRetry: () => void;
}

/** Shows a shared recording while it is still being made, and updates its transcript and summary. */
export function FollowedShare({
  token,
  onCompleted,
  onEnded,
  onRetry,
  ...viewer
}: FollowedShareProps) {
  const { share } = viewer;
  const { view, connection } = useLiveShareFollow({ token, share, onCompleted, onEnded });
  // Without a view, the loaded share is shown unchanged. Otherwise `summary_document` is cleared,
  // so that the live markdown is the one summary in the share.
  const shown = view && {
    ...share,
    live: view,
    summary_document: null,
    transcript: view.transcript,
    moment: { ...share.moment, summary: view.markdown },
  };
  // `share` and `recording` must come after the spread, or the values in `viewer` would replace
  // them.
  return (
    <ShareMomentViewer
      {...viewer}
      share={shown ?? share}
      recording={
        <>
          <LiveShareStatus connection={connection} view={view} onRetry={onRetry} />
          {viewer.recording}
        </>
      }
    />
  );
}
