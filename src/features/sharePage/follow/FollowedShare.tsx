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

/** A recording that others still make, as it grows. */
export function FollowedShare({
  token,
  onCompleted,
  onEnded,
  onRetry,
  ...viewer
}: FollowedShareProps) {
  const { share } = viewer;
  const { view, connection } = useLiveShareFollow({ token, share, onCompleted, onEnded });
  const shown = view && {
    ...share,
    live: view,
    summary_document: null,
    transcript: view.transcript,
    moment: { ...share.moment, summary: view.markdown },
  };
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
