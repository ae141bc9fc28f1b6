/*
 * Renders a row for each sample of a voiceprint, with a button that plays or pauses it, its label
 * and, where allowed, a delete button. No playback state is held here: it comes in through
 * `preview`, which knows at most one current sample, so the rows derive their icons from the same
 * object. Clicks go back out through `preview.toggle` and `onDelete`.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { PauseIcon, PlayIcon } from '#ui/icons/icons.ts';
import type { SamplePreview } from './useSamplePreview.ts';

interface VoiceprintSamplesProps {
  voiceprint: Voiceprint;
  preview: SamplePreview;
  busy: boolean;
  onDelete: (sampleId: string) => void;
}

/** Lists the recordings from which a voiceprint was made. The last remaining recording can't be deleted. */
export function VoiceprintSamples({ voiceprint, preview, busy, onDelete }: VoiceprintSamplesProps) {
  const { t } = useTranslation();
  const { feature_id, samples } = voiceprint;
  const { played } = preview;
  return (
    <ul className="grid gap-1">
      {samples.map(({ sample_id, label, invalidated }, index) => {
        // Both ids must match, as in `toggle`, so a row is marked only if the current sample
        // belongs to this voiceprint. For other rows `mine` is undefined and they show the play
        // icon. The button is disabled by `played`, not by `mine`, so while one sample loads, no
        // row can start another.
        const mine =
          played?.sampleId === sample_id && played.featureId === feature_id ? played : undefined;
        return (
          <li key={sample_id} className="flex items-center gap-2">
            <IconButton
              className="size-8"
              aria-label={t(mine?.playing ? 'settings.vpPauseSample' : 'settings.vpPlaySample')}
              disabled={played?.loading}
              onClick={() => void preview.toggle(feature_id, sample_id)}
            >
              {mine?.loading && <Spinner size={16} />}
              {mine?.playing && <PauseIcon size={16} />}
              {!mine?.loading && !mine?.playing && <PlayIcon size={16} />}
            </IconButton>
            <span className="min-w-0 flex-1 truncate">
              {label || t('settings.vpRecordingIndex', { index: index + 1 })}
            </span>
            {invalidated && (
              <span className="text-xs text-muted">{t('speakerCorrection.invalidatedSample')}</span>
            )}
            {samples.length > 1 && (
              <DeleteIconButton disabled={busy} onClick={() => onDelete(sample_id)} />
            )}
          </li>
        );
      })}
    </ul>
  );
}
