import type { RecordingAudioCursor } from '#schema/vorlane/recording/v1/audio_pb.ts';
import type { RealtimeRecordingSnapshot } from '#schema/vorlane/recording/v1/state_pb.ts';
import type { RecordingWaitStage } from '../errors.ts';

/**
 * Watches whether a recording makes progress while the client waits for it. Only growing audio counts for the stage
 * `audio`. For a pause or its end, a change of the recording's state counts, too.
 */
export class RecordingProgress {
  /** The furthest position of each kind of audio in each segment. */
  readonly #furthest = new Map<string, RecordingAudioCursor>();
  #newest?: RealtimeRecordingSnapshot;

  constructor(private readonly stage: RecordingWaitStage) {}

  /** Takes the next snapshot, and returns whether the recording has moved on since the earlier ones. */
  advance(snapshot: RealtimeRecordingSnapshot): boolean {
    const { durableAudio, confirmedAudio } = snapshot.watermarks ?? {};
    const hasStored = this.#hasGrown('durable', durableAudio);
    if (this.stage === 'audio') return hasStored;
    // Call both, because each also remembers the snapshot.
    const hasConfirmed = this.#hasGrown('confirmed', confirmedAudio);
    const hasNewState = this.#hasNewState(snapshot);
    return hasStored || hasConfirmed || hasNewState;
  }

  /** Whether the position is beyond an earlier one in the same segment. */
  #hasGrown(kind: 'durable' | 'confirmed', cursor?: RecordingAudioCursor): boolean {
    if (!cursor) return false;
    const key = `${kind} ${cursor.segmentId}`;
    const before = this.#furthest.get(key);
    const isFurther =
      !before || cursor.sequence > before.sequence || cursor.mediaEndMs > before.mediaEndMs;
    if (isFurther) this.#furthest.set(key, cursor);
    return before !== undefined && isFurther;
  }

  #hasNewState(snapshot: RealtimeRecordingSnapshot): boolean {
    const before = this.#newest;
    if (before && snapshot.stateRevision <= before.stateRevision) return false;
    this.#newest = snapshot;
    return before !== undefined && snapshot.state !== before.state;
  }
}
