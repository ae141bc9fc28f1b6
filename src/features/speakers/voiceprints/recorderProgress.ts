/** What surrounds a voiceprint recorder must know of it, to offer the next step at the right time. */
export interface VoiceprintRecorderProgress {
  phase: 'idle' | 'recording' | 'recorded';
  busy: boolean;
  /** What was recorded can be saved. */
  ready: boolean;
}

export const noRecorderProgress: VoiceprintRecorderProgress = {
  phase: 'idle',
  busy: false,
  ready: false,
};
