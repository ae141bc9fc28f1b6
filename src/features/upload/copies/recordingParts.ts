/** What is kept of a recording elsewhere than in its copy: the parts in which it is sent. */
interface RecordingParts {
  /** Goes on sending a copy in parts. */
  resumeMultipart(recoveryId: string, signal?: AbortSignal): Promise<string>;
  /** Ends the sending in parts, unless all of it has arrived, so that the copy can be sent whole. */
  endUpload(localId: string, signal?: AbortSignal, fileSize?: number): Promise<string>;
  /** The moment has the audio: the parts can go. */
  complete(localId: string, recoveryId: string, ownerId: number): Promise<unknown>;
  /** The user has deleted the copy. */
  discard(localId: string, ownerId: number): Promise<unknown>;
  /** Something may be sent soon, by whoever looks after all that waits on this device. */
  lookAgain(delay?: number): void;
}

const missing = () => Promise.reject(new Error('The parts of recordings are not loaded'));

/** Until their owner has registered, nothing that depends on them is deleted. */
export const recordingParts: RecordingParts = {
  resumeMultipart: missing,
  endUpload: missing,
  complete: missing,
  discard: missing,
  lookAgain: () => {},
};

/** Called once by the module that keeps such parts. */
export const registerRecordingParts = (owner: RecordingParts): void =>
  void Object.assign(recordingParts, owner);
