import { type ReactNode, useId, useState } from 'react';
import { MicrophoneSettingsButton } from '#features/microphone/choice/MicrophoneSettingsButton.tsx';
import { isSystemAudioCaptureAvailable } from '#features/microphone/sources/systemAudioAvailability.ts';
import { MomentTypeIcon } from '#features/moments/display/MomentTypeIcon.tsx';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { hasMoments } from '#features/moments/store/state.ts';
import { useRecordingProjectLabel } from '#features/projects/useRecordingProjectLabel.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import {
  RecordingImportButton,
  type RecordingImportButtonProps,
} from '#features/recording/dock/RecordingImportButton.tsx';
import { RecordingSourcePicker } from '#features/recording/dock/RecordingSourcePicker.tsx';
import { recordingSourceOptions } from '#features/recording/dock/recordingSources.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button, type ButtonProps } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { ChevronDownIcon, MicIcon, MonitorSpeakerIcon } from '#ui/icons/icons.ts';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { useLasting } from '#ui/status/useLasting.ts';
import { SavingNotice } from './SavingNotice.tsx';
import type { RecordHomeModel } from './useRecordHome.ts';
import { useSubmitCompose } from './useSubmitCompose.ts';

interface RecordBarProps {
  home: RecordHomeModel;
}

const Chip = ({ className, ...attributes }: ButtonProps) => (
  <Button {...attributes} variant="outline" size="sm" className={cn('rounded-full', className)} />
);

function RecordButton({ home, id }: RecordBarProps & { id: string }) {
  const { t } = useTranslation();
  const { recording, preparing, mode, beginRecording } = home;
  const state = recording ? 'live' : preparing ? 'starting' : 'idle';
  const returnToLive = useRecorderStore((recorder) => recorder.returnToLive);
  const isBlocked = !recording && (mode !== 'audio' || preparing);
  const press = recording ? returnToLive : beginRecording;
  return (
    <button
      id={id}
      type="button"
      data-state={state}
      aria-label={t(recording ? 'record.returnToLive' : 'record.startRecording')}
      aria-busy={state === 'starting'}
      // A disabled button would lose the focus, and couldn't get it back from the permission guide.
      aria-disabled={isBlocked}
      className="vl-record-button grid size-20 place-items-center rounded-full bg-accent text-accent-foreground shadow-md transition not-aria-disabled:hover:scale-[1.04] not-aria-disabled:hover:bg-accent-hover not-aria-disabled:active:scale-95 aria-disabled:opacity-60"
      onClick={isBlocked ? undefined : press}
    >
      {state === 'starting' ? (
        <Spinner size={28} />
      ) : (
        <SkinSlot
          name="record.button"
          state="idle"
          fallback={<SkinSlot name="icon.mic" size={30} fallback={<MicIcon size={30} />} />}
        />
      )}
    </button>
  );
}

/**
 * Lets the user choose between the microphone and the system's sound. If only the microphone can be recorded, this is a
 * plain label.
 */
function SourceChip({ disabled }: { disabled: boolean }) {
  const { t } = useTranslation();
  const [isPicking, setPicking] = useState(false);
  const source = useRecorderStore((recorder) => recorder.source);
  const hasChoice = isSystemAudioCaptureAvailable();
  const shown = hasChoice ? source : 'microphone';
  const { icon, labelKey } = recordingSourceOptions.find(({ value }) => value === shown)!;
  // Next to the other buttons, the loudspeaker icon alone would look like a volume control.
  const Icon = shown === 'system' ? MonitorSpeakerIcon : icon;
  const label = t(labelKey);
  if (!hasChoice) {
    return (
      <span className="flex h-8 items-center gap-1.5 px-3 text-xs font-medium text-muted">
        <Icon size={15} />
        {label}
      </span>
    );
  }
  return (
    <>
      <Chip
        disabled={disabled}
        aria-label={`${t('record.source.label')} · ${label}`}
        onClick={() => setPicking(true)}
      >
        <Icon size={15} />
        {label}
        <ChevronDownIcon size={13} />
      </Chip>
      <RecordingSourcePicker
        open={isPicking}
        onClose={() => setPicking(false)}
        source={source}
        onSelect={useRecorderStore.getState().setSource}
      />
    </>
  );
}

function Tools({ home }: RecordBarProps) {
  const { t } = useTranslation();
  const { user, conferenceTarget, mode, setMode } = home;
  // Imports have a separate `busy` state, so that the user can record during an upload.
  const { submitCompose } = useSubmitCompose();
  const isChanging = home.starting || home.stopping;
  const disabled = home.busy || isChanging;
  const importRecording: RecordingImportButtonProps['onImport'] = (file, onProgress) =>
    submitCompose(
      { title: '', text: '', uri: '', files: [file], knowledge: { tags: [] } },
      onProgress,
    );
  return (
    <div className="mt-4 flex flex-wrap items-center justify-center gap-2">
      <SourceChip disabled={isChanging} />
      {!conferenceTarget && (
        <>
          <RecordingImportButton
            // Remount for another user, to close a question that was meant for the previous user.
            key={user?.id}
            disabled={disabled || home.recording || home.preparing || mode !== 'audio'}
            onImport={importRecording}
          />
          <Chip disabled={disabled} onClick={() => setMode('link')}>
            <MomentTypeIcon moment={{ type: 'link' }} />
            {t('record.linkMode')}
          </Chip>
        </>
      )}
      <MicrophoneSettingsButton plainGlyph disabled={isChanging} />
    </div>
  );
}

const Badge = ({ children }: { children: ReactNode }) => (
  <span className="rounded-full bg-accent-soft px-2 py-0.5 text-[0.6875rem] font-medium text-accent-dark">
    {children}
  </span>
);

/** If starting takes longer than this, a notice appears. */
const quietStartMs = 5000;

/** Tells the user that nothing is being recorded yet, if a start waits long for the service. */
function StartNotice() {
  const { t } = useTranslation();
  const isWaitingForService = useRecorderStore(
    ({ phase, resumeStage }) => phase === 'starting' && resumeStage !== undefined,
  );
  const isLate = useLasting(isWaitingForService, quietStartMs);
  return (
    <output className="block text-sm text-muted">{isLate && t('record.notRecordingYet')}</output>
  );
}

/** Shows the record button, with the sound source and other ways to add a moment. */
export function RecordBar({ home }: RecordBarProps) {
  const { t } = useTranslation();
  const { recording, preparing } = home;
  const { project } = home.recordingProject;
  const projectLabelOf = useRecordingProjectLabel();
  const isIdle = !recording && !preparing;
  const label = recording ? 'record.returnToLive' : 'record.preparing';
  const buttonId = useId();
  // Recommend recording only to users who have no moments yet.
  const isFirst = useMomentStore(hasMoments) === false;
  return (
    <div className="grid grid-cols-1 justify-items-center rounded-xl border border-line bg-panel px-4 pt-7 pb-1 text-center wrap-anywhere shadow-sm">
      <RecordButton home={home} id={buttonId} />
      <label
        htmlFor={buttonId}
        className="mt-3 flex cursor-pointer flex-wrap items-center justify-center gap-2 text-lg font-semibold"
      >
        {t(isIdle ? 'record.startRecording' : label)}
        {isIdle && isFirst && <Badge>{t('ui2.home.recordRecommended')}</Badge>}
      </label>
      {project && <p className="text-sm text-muted">{projectLabelOf(project)}</p>}
      <Tools home={home} />
      {/* Reserve the height of a notice, so that the card doesn't grow when a notice appears. */}
      <div className="grid min-h-10 content-center">
        <StartNotice />
        <SavingNotice />
      </div>
    </div>
  );
}
