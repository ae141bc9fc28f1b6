import { useEffect, useEffectEvent, useState } from 'react';
import { MicrophoneSelector } from '#features/microphone/choice/MicrophoneSelector.tsx';
import { recordingHostKind } from '#features/microphone/devices/recordingHost.ts';
import { useTranslation } from '#i18n/texts.ts';
import { MicIcon } from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import type { VoiceprintEnrollmentInput } from '../enrollmentInput.ts';
import { ReadAloudCard } from './ReadAloudCard.tsx';
import { RecorderButton } from './RecorderButton.tsx';
import type { VoiceprintRecorderProps } from './recorderProps.ts';
import { RecordingView } from './RecordingView.tsx';
import type { SampleIdentity } from './SampleFields.tsx';
import { SampleForm } from './SampleForm.tsx';
import { isLongEnough } from './sampleRules.ts';
import { useSampleRecording } from './useSampleRecording.ts';

interface DirectVoiceprintRecorderProps extends VoiceprintRecorderProps {
  /** Receives the sample. If this is set, the recorder doesn't create a voiceprint itself. */
  onSample?: (sample: VoiceprintEnrollmentInput) => Promise<void>;
  /** Topic to speak about, shown instead of a text to read aloud. */
  samplePrompt?: string;
}

/** Records a voice sample, and then shows the form that creates a voiceprint from the sample. */
export function DirectVoiceprintRecorder({
  defaultDisplayName = '',
  defaultSubject = 'self',
  samplePrompt,
  onNavigationChange,
  ...formProps
}: DirectVoiceprintRecorderProps) {
  const { t } = useTranslation();
  const { start, stop, redo, ...recording } = useSampleRecording();
  // The name is stored here and not in the form, so that the user can record again without entering the name again.
  const [identity, setIdentity] = useState<SampleIdentity>({
    name: defaultDisplayName,
    label: '',
    subject: defaultSubject,
  });
  const saving = useSaving();
  const { phase, starting, sample } = recording;
  const isGuide = formProps.presentation === 'guide';

  const busy = saving.saving || starting;
  const ready = sample !== undefined && isLongEnough(sample) && !saving.saving;
  const reportProgress = useEffectEvent(() => onNavigationChange?.({ phase, busy, ready }));
  useEffect(() => reportProgress(), [phase, busy, ready]);

  return (
    <div className="grid gap-4">
      {(isGuide || phase !== 'recorded') && (
        <ReadAloudCard
          prompt={samplePrompt}
          live={phase === 'recording' && !recording.interrupted}
        />
      )}
      {recording.error && <ErrorNotice message={recording.error} />}
      {phase === 'idle' && (
        <>
          <RecorderButton
            icon={<MicIcon size={16} />}
            label={t('settings.vpStart')}
            round={isGuide}
            loading={starting}
            onClick={() => void start()}
          />
          {recordingHostKind() === 'web' && !isGuide && (
            <MicrophoneSelector showMeter={false} disabled={starting} />
          )}
        </>
      )}
      {phase === 'recording' && (
        <RecordingView recording={recording} guide={isGuide} onStop={stop} />
      )}
      {sample && (
        <SampleForm
          {...formProps}
          sample={sample}
          identity={identity}
          onIdentityChange={setIdentity}
          saving={saving}
          onRedo={redo}
        />
      )}
    </div>
  );
}
