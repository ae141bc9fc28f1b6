/*
 * Collects what accompanies the workspace of a session and hands it to the tools component as
 * slots. The export menu gets its replay loaders from the same function as the replay player, for
 * the same broadcast.
 */
import { ConferenceBroadcastHistory } from '../assistant/ConferenceBroadcastHistory.tsx';
import { ConferenceSessionExportMenu } from '../tools/ConferenceSessionExportMenu.tsx';
import { ConferenceSessionTools } from '../tools/ConferenceSessionTools.tsx';
import { replayLoaders } from './replayLoaders.ts';
import type { LoadedSession } from './useConferenceSession.ts';

/** Shows the speakers of a session, its other broadcasts and the export menu. */
export function SessionTools({ session }: { session: LoadedSession }) {
  const { slug, sessionId, detail, currentBroadcastId, streaming, broadcast } = session;
  const { speakers, broadcast_count } = detail.session;
  // A single broadcast leaves nothing to choose from, so the history needs a count of at least 2.
  // The menu gets the live state only while streaming; off air it has just the details and the
  // loaders.
  return (
    <ConferenceSessionTools
      speakers={speakers}
      history={
        broadcast_count > 1 && (
          <ConferenceBroadcastHistory
            compact
            slug={slug}
            sessionId={sessionId}
            count={broadcast_count}
            selectedId={detail.broadcast?.broadcast_id}
            selectedLive={detail.broadcast?.live ?? false}
          />
        )
      }
      actions={
        <ConferenceSessionExportMenu
          {...replayLoaders(slug, sessionId, currentBroadcastId)}
          detail={detail}
          live={streaming ? broadcast.live : undefined}
        />
      }
    />
  );
}
