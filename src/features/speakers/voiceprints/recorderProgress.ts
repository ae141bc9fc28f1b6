/** Progress of a voiceprint recorder. The surrounding component uses it to enable its button for the next step. */
export interface VoiceprintRecorderProgress {
  phase: 'idle' | 'recording' | 'recorded';
  busy: boolean;
  /** Whether the recorded sample can be saved. */
  ready: boolean;
}

export const noRecorderProgress: VoiceprintRecorderProgress = {
  phase: 'idle',
  busy: false,
  ready: false,
};
