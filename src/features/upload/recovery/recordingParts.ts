/** What is kept of a recording elsewhere than in its copy: the parts in which it is sent, and its live audio. */
interface RecordingParts {
  /** Goes on sending a copy in parts. */
  resumeMultipart(recoveryId: string, signal?: AbortSignal): Promise<string>;
  /** The moment has the audio: the parts can go. */
  complete(localId: string, recoveryId: string, ownerId: number): Promise<unknown>;
  /** The user has deleted the copy. */
  discard(localId: string, ownerId: number): Promise<unknown>;
  /** The live audio of this recording has reached a moment. */
  markPcmRecovered(recordingId: string): Promise<unknown>;
}

const missing = () => Promise.reject(new Error('The parts of recordings are not loaded'));

/** Until its owners have registered, nothing that depends on them is deleted. */
export const recordingParts: RecordingParts = {
  resumeMultipart: missing,
  complete: missing,
  discard: missing,
  markPcmRecovered: missing,
};

/** Called once by each module that keeps such parts. */
export const registerRecordingParts = (owners: Partial<RecordingParts>): void =>
  void Object.assign(recordingParts, owners);
