import '#base/unbuilt.ts';
import type { FunctionComponent } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { Notice } from '#ui/base/Notice.tsx';
import { MicIcon } from '#ui/icons/icons.ts';
import type { Voiceprint } from './records.ts';
import type { VoiceprintCapture } from './voiceprintCapture.ts';

interface VoiceprintRecorderProps {
  /** For a new user: asks for nothing but the voice. */
  onboarding?: boolean;
  presentation?: 'default' | 'guide';
  defaultSubject?: 'self' | 'other';
  subjectLocked?: boolean;
  defaultDisplayName?: string;
  identityLocked?: boolean;
  /** The voiceprint that gets the sample. */
  mergeTarget?: Voiceprint;
  /** The user's own voiceprint, whose samples the new one replaces. */
  replaceTarget?: Voiceprint;
  /** Of a form by which a button elsewhere saves the recording. */
  submitFormId?: string;
  onNavigationChange?: (capture: VoiceprintCapture) => void;
  onRegistered: (voiceprint: Voiceprint) => void;
}

/** Records a voice and registers it. */
export const VoiceprintRecorder: FunctionComponent<VoiceprintRecorderProps> = () => {
  const { t } = useTranslation();
  return <Notice icon={<MicIcon size={18} />}>{t('notBuilt.hint')}</Notice>;
};
