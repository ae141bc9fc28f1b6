/*
 * Compares each message with the last accepted snapshot and the generation last seen connected.
 * Snapshots move that state forward and can show progress by their audio; connection messages only
 * mark the snapshot's generation as connected or not. Either kind can complete the paused and
 * ready condition, but a connection message counts only after a snapshot of the same recording and
 * generation.
 */
import type { RecordingAudioCursor } from '#schema/vorlane/recording/v1/audio_pb.ts';
import {
  type RecordingConnection,
  RecordingConnectionState,
} from '#schema/vorlane/recording/v1/connection_pb.ts';
import {
  type RealtimeRecordingSnapshot,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';

/** Decides from the messages about a managed recording whether its connection makes progress. */
export class ContinuitySnapshotTracker {
  #snapshot?: RealtimeRecordingSnapshot;
  #connectedGeneration?: bigint;

  reset(snapshot?: RealtimeRecordingSnapshot): void {
    this.#snapshot = snapshot;
    // A connection seen before the reset no longer counts, so a paused recording needs a new
    // connection message.
    this.#connectedGeneration = undefined;
  }

  /** Whether the service has received more audio, or the recording is paused and its connection is ready. */
  observeSnapshot(snapshot: RealtimeRecordingSnapshot): boolean {
    const last = this.#snapshot;
    // Both numbers must not fall: a newer generation with a lower revision is ignored too. Equal
    // numbers pass.
    if (
      last &&
      (snapshot.generation < last.generation || snapshot.stateRevision < last.stateRevision)
    )
      return false;
    // Stored even without progress, so a new generation becomes the base for the next comparison.
    this.#snapshot = snapshot;
    const hasProgress =
      last?.generation === snapshot.generation &&
      isFurther(snapshot.watermarks?.durableAudio, last.watermarks?.durableAudio);
    return hasProgress || this.#isPausedAndReady();
  }

  observeConnection(connection: RecordingConnection): boolean {
    const snapshot = this.#snapshot;
    if (
      !snapshot ||
      connection.recording?.recordingId !== snapshot.recording?.recordingId ||
      connection.generation !== snapshot.generation
    )
      return false;
    const isConnected = connection.state === RecordingConnectionState.CONNECTED;
    // Any state other than connected withdraws the readiness noted earlier.
    this.#connectedGeneration = isConnected ? connection.generation : undefined;
    return this.#isPausedAndReady();
  }

  #isPausedAndReady(): boolean {
    const snapshot = this.#snapshot;
    return (
      snapshot?.state === RecordingState.PAUSED &&
      snapshot.captureBoundary !== undefined &&
      this.#connectedGeneration === snapshot.generation
    );
  }
}

/**
 * Without both cursors there is nothing to compare, so the first durable audio isn't progress. The
 * sequence must grow, say from 3 to 4, while the end position may stay equal but not go back.
 */
function isFurther(cursor?: RecordingAudioCursor, last?: RecordingAudioCursor): boolean {
  return (
    cursor !== undefined &&
    last !== undefined &&
    cursor.segmentId === last.segmentId &&
    cursor.sequence > last.sequence &&
    cursor.mediaEndMs >= last.mediaEndMs
  );
}
