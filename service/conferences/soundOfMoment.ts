/*
 * Derives the replay's audio entry from a stored moment and its assets, as a single part that is
 * either ready or still processing.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  ConferenceReplayMediaKind,
  type ConferenceReplayMediaSchema,
  ConferenceReplayMediaStatus,
} from '#schema/vorlane/conference/v1/replay_pb.ts';
import { MomentStatus } from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { Store } from '../store.ts';

/** The sound of a broadcast whose recording is an organizer's own moment. */
export function soundOfMoment(
  { shelves }: Store,
  { uid, momentId }: { uid: number; momentId: string },
): MessageInitShape<typeof ConferenceReplayMediaSchema> | undefined {
  const { moment, sources = [] } = shelves.moments.find(uid, momentId) ?? {};
  // A length of 0 ends here just like a moment that cannot be found.
  if (!moment?.durationSec) return undefined;
  // A source whose asset is gone adds nothing, so the size counts just the files that are left.
  const files = sources.flatMap(({ assetId }) => shelves.assets.find(uid, assetId) ?? []);
  const isReady = moment.status === MomentStatus.DONE;
  return {
    kind: ConferenceReplayMediaKind.AUDIO,
    status: isReady ? ConferenceReplayMediaStatus.READY : ConferenceReplayMediaStatus.PROCESSING,
    durationMs: BigInt(moment.durationSec * 1000),
    sizeBytes: files.reduce((sum, { sizeBytes }) => sum + BigInt(sizeBytes), 0n),
    partCount: 1,
    readyPartCount: isReady ? 1 : 0,
    mimeType: files[0]?.mimeType,
  };
}
