/*
 * Imitates a recorder with a single round button. The parent holds the state, and each press
 * reports the next one: `idle` leads to `recording`, `recording` to `recorded`, and `recorded`
 * back to `recording` for another try. The texts and the icon follow from the state alone.
 */
import { OnboardingVoiceIntro } from '#features/onboarding/OnboardingVoiceIntro.tsx';
import { useOnboardingCopy } from '#features/onboarding/useOnboardingCopy.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { MicIcon, RotateCcwIcon, SquareIcon } from '#ui/icons/icons.ts';
import type { DemoAnswers } from './demoAnswers.ts';

interface VoiceDemoProps {
  /**
   * Held by the parent, which also needs it to block "Next" during a recording.
   */
  voice: DemoAnswers['voice'];
  onChange: (voice: DemoAnswers['voice']) => void;
}

/** Looks like the recording of a voiceprint, but doesn't use the microphone. */
export function VoiceDemo({ voice, onChange }: VoiceDemoProps) {
  const { t } = useTranslation();
  const copy = useOnboardingCopy();
  const isRecording = voice === 'recording';
  // Each state needs an entry here, since destructuring a missing one would throw. `label` names
  // what the button does next, while `status` tells what is happening now; they differ except in
  // `idle`.
  const { Icon, label, status } = {
    idle: { Icon: MicIcon, label: t('settings.vpStart'), status: t('settings.vpStart') },
    recording: { Icon: SquareIcon, label: t('settings.vpStop'), status: copy.voiceRecording },
    recorded: { Icon: RotateCcwIcon, label: t('settings.vpRedo'), status: copy.voiceReady },
  }[voice];
  return (
    <OnboardingVoiceIntro>
      <section aria-label={t('settings.vpReadAloud')} className="vl-card p-5">
        <p className="mb-2 text-xs text-muted">{t('settings.vpReadAloud')}</p>
        <p className="text-lg leading-relaxed text-pretty">{t('onboard.welcomeSummary.source')}</p>
      </section>
      <div className="grid justify-items-center gap-3">
        <Button
          variant={isRecording ? 'danger' : 'primary'}
          className="size-16 rounded-full p-0"
          aria-label={label}
          onClick={() => onChange(isRecording ? 'recorded' : 'recording')}
        >
          <Icon size={24} />
        </Button>
        <output>{status}</output>
      </div>
      <p className="text-center text-xs text-muted">{copy.voiceDemo}</p>
    </OnboardingVoiceIntro>
  );
}
