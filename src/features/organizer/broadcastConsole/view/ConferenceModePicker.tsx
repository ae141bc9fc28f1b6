/*
 * Offers the transcription modes as radio buttons and passes the choice to the parent, which holds
 * the value. What the service can do is loaded separately and affects only the hints, so a choice
 * can be made before the answer arrives. A locked picker shows the mode but can't change it.
 */
import { useId } from 'react';
import { managedRecordingApi } from '#features/continuity/api.ts';
import type { TranscriptionModeChoice } from '#features/recorderState/state.ts';
import { realtimeModeDiarizes } from '#features/recorderState/transcriptionMode.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useToast } from '#ui/toast/useToast.ts';
import type { PickerProps } from './pickerProps.ts';

/**
 * The order here is the order on screen. Each mode is also part of a translation key, so a new one
 * needs a text for its name and one for its hint.
 */
const modes: TranscriptionModeChoice[] = ['diarized', 'multilingual'];

/** Whether the service can tell speakers apart in the multilingual mode. Checked again before each broadcast. */
function useMultilingualSpeakers(locked: boolean): boolean {
  const { value: capabilities } = useLoaded(locked ? undefined : 'capabilities', () =>
    managedRecordingApi.getRealtimeRecordingCapabilities(true),
  );
  // As long as no capabilities are known, or if the protocol has another version, the result is
  // false, and the mode is described as one without speakers.
  return capabilities?.protocolVersion === 1 && capabilities.multilingualSpeakerSupported;
}

/** Lets the organizer choose the transcription mode of a broadcast. */
export function ConferenceModePicker({
  value,
  onChange,
  disabled = false,
  locked = false,
}: PickerProps<TranscriptionModeChoice>) {
  const { t } = useTranslation();
  // A generated name keeps the radio buttons of two pickers on one page from forming a single
  // group.
  const name = useId();
  const toast = useToast();
  const hasSpeakers = useMultilingualSpeakers(locked);

  function choose(mode: TranscriptionModeChoice): void {
    // The choice is passed on first; the message only informs and doesn't hold it back.
    onChange(mode);
    if (!realtimeModeDiarizes(mode, hasSpeakers))
      toast(t('conference.transcriptionMode.multilingualHint'), 'info');
  }

  return (
    <fieldset className="grid gap-1.5 text-sm" disabled={disabled || locked}>
      <legend className="mb-1.5 text-xs font-medium text-muted">
        {t('conference.transcriptionMode.title')}
      </legend>
      <div className="vl-broadcast-modes">
        {modes.map((mode) => {
          const withSpeakers = mode === 'multilingual' && hasSpeakers;
          // With support for speakers, 'multilingual' gives 'multilingualSpeakerHint', otherwise
          // 'multilingualHint'. 'diarized' gives 'diarizedHint' in both cases.
          const hint = withSpeakers ? 'multilingualSpeakerHint' : (`${mode}Hint` as const);
          return (
            <label key={mode} data-tooltip={t(`conference.transcriptionMode.${hint}`)}>
              <input
                type="radio"
                name={name}
                checked={mode === value}
                onChange={() => choose(mode)}
              />
              {t(`conference.transcriptionMode.${mode}`)}
            </label>
          );
        })}
      </div>
      {locked && <p className="text-xs text-muted">{t('conference.transcriptionMode.locked')}</p>}
    </fieldset>
  );
}
