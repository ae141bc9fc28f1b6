import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import type { VoiceprintRecorderProgress } from '../recorderProgress.ts';
import type { RegisteredVoiceprint } from './registerSample.ts';

export interface VoiceprintRecorderProps {
  defaultDisplayName?: string;
  defaultSubject?: 'self' | 'other';
  /** The name is settled. */
  identityLocked?: boolean;
  subjectLocked?: boolean;
  /** For a new user: asks for nothing but the voice, which is their own. */
  onboarding?: boolean;
  /** "guide": one large button at a time, and what is read stays in sight. */
  presentation?: 'default' | 'guide';
  /** The voiceprint that gets the sample. */
  mergeTarget?: Voiceprint;
  /** The user's own voiceprint, whose samples the new one replaces. */
  replaceTarget?: Voiceprint;
  /** Of a form by which a button elsewhere saves the recording. */
  submitFormId?: string;
  onNavigationChange?: (progress: VoiceprintRecorderProgress) => void;
  onRegistered: (voiceprint: RegisteredVoiceprint) => void;
}
