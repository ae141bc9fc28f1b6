import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import type { VoiceprintRecorderProgress } from '../recorderProgress.ts';
import type { RegisteredVoiceprint } from './registerSample.ts';

export interface VoiceprintRecorderProps {
  defaultDisplayName?: string;
  defaultSubject?: 'self' | 'other';
  /** Set if the user can't change the name. */
  identityLocked?: boolean;
  subjectLocked?: boolean;
  /** Set for a new user, who only records their own voice and enters nothing else. */
  onboarding?: boolean;
  /** "guide" shows one large button at a time, and keeps the text to read visible. */
  presentation?: 'default' | 'guide';
  /** Voiceprint to which the sample is added. */
  mergeTarget?: Voiceprint;
  /** The user's own voiceprint, whose samples are replaced by the new sample. */
  replaceTarget?: Voiceprint;
  /** Id of the form that saves the sample, for a submit button outside the recorder. */
  submitFormId?: string;
  onNavigationChange?: (progress: VoiceprintRecorderProgress) => void;
  onRegistered: (voiceprint: RegisteredVoiceprint) => void;
}
