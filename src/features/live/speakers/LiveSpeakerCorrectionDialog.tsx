import { useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';
import { useRelations } from '#features/speakers/useRelations.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { SpeakerCorrectionRequest } from '#models/speakers/corrections.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { Button } from '#ui/base/Button.tsx';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import { Form } from '#ui/form/Form.tsx';
import { CheckIcon } from '#ui/icons/icons.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { type NewVoice, NewVoiceFields, noVoice } from './NewVoiceFields.tsx';
import { SpeakerCorrectionStatus } from './SpeakerCorrectionStatus.tsx';
import { useSpeakerCorrection } from './useSpeakerCorrection.ts';
import { newVoice, VoiceChoices } from './VoiceChoices.tsx';

interface CorrectionProps {
  segment: LiveTranscriptSegment;
  momentId: number;
  runId: string;
  onClose: () => void;
}

const targetOf = (
  target: string,
  { name, subject, relationId }: NewVoice,
): Pick<SpeakerCorrectionRequest, 'existing_feature_id' | 'new_voiceprint'> =>
  target === newVoice
    ? {
        new_voiceprint: {
          display_name: normalizeName(name),
          subject,
          link_relation_id: relationId,
          excluded_feature_ids: [],
          force_create: true,
        },
      }
    : { existing_feature_id: target };

/**
 * Returns the user's active voiceprints, and loads the newest ones. `loading` is set while none are known yet. `hasNone`
 * is set if there are none.
 */
function useActiveVoiceprints() {
  const { items, error } = useVoiceprintStore();
  const { loading } = useLoaded('voiceprints', () =>
    useVoiceprintStore.getState().load({ force: true }),
  );
  const active = (items ?? []).filter(({ status }) => status === 'active');
  return {
    active,
    loading: loading && items === null,
    error,
    hasNone: items !== null && active.length === 0,
  };
}

function CorrectionForm({ segment, momentId, runId, onClose }: CorrectionProps) {
  const { t } = useTranslation();
  const speakerId = segment.source_speaker_id || segment.speaker_id || '';
  const { maps, loadMap } = useSpeakerCorrectionStore();
  const loadedMap = useLoaded(runId, () => loadMap(runId));
  // Use the map from the store, because it may be newer than `loadedMap` after a conflict.
  const map = maps[runId];
  const relations = useRelations();
  const voiceprints = useActiveVoiceprints();

  const [target, setTarget] = useState<string>();
  // Don't undo this if a newer list contains voices, because the user may already be writing the name of a new one.
  if (target === undefined && voiceprints.hasNone) setTarget(newVoice);
  const [voice, setVoice] = useState(noVoice);
  const [isRestoring, setRestoring] = useState(false);
  // After the correction, the transcript shows the progress of the remaining steps.
  const correction = useSpeakerCorrection({ runId, momentId, speakerId, onCorrected: onClose });
  const busy = correction.state === 'sending' || correction.state === 'running';
  const isMerged = map?.aliases.some(({ source_speaker_id }) => source_speaker_id === speakerId);
  const isIncomplete = target === undefined || (target === newVoice && !normalizeName(voice.name));
  const failure = loadedMap.error ?? relations.error ?? voiceprints.error;

  // After a refusal, the dialog stays open, so that the user can change the correction.
  async function confirm(): Promise<boolean> {
    if (!map || target === undefined || !speakerId || busy) return false;
    return correction.send({
      expected_speaker_map_revision: map.revision,
      restore_separate_speaker: isRestoring && Boolean(isMerged),
      ...targetOf(target, voice),
    });
  }

  return (
    <Form className="grid gap-4" onSubmit={confirm}>
      {failure !== undefined && <ErrorNotice message={errorMessage(failure)} />}
      <VoiceChoices
        voiceprints={voiceprints.active}
        loading={voiceprints.loading}
        target={target}
        onChoose={setTarget}
        disabled={busy || voiceprints.loading}
      />
      {target === newVoice && (
        <NewVoiceFields
          voice={voice}
          onChange={setVoice}
          relations={relations.value ?? []}
          disabled={busy}
          hasFocus={voiceprints.hasNone}
        />
      )}
      {isMerged && (
        <Checkbox checked={isRestoring} disabled={busy} onChange={setRestoring}>
          {t('speakerCorrection.restore')}
        </Checkbox>
      )}
      <SpeakerCorrectionStatus entry={correction.entry} />
      <div className="flex flex-wrap justify-end gap-2">
        <Button variant="secondary" onClick={onClose}>
          {t('common.close')}
        </Button>
        <Button
          type="submit"
          loading={correction.state === 'sending'}
          disabled={correction.state !== 'ready' || !map || isIncomplete}
        >
          <CheckIcon size={16} />
          {t('speakerCorrection.confirm')}
        </Button>
      </div>
    </Form>
  );
}

/** Lets the user say whose voice is speaking, so that the service recognizes the voice in the next recording. */
export function LiveSpeakerCorrectionDialog({
  open,
  onClose,
  ...speaker
}: CorrectionProps & { open: boolean }) {
  const { t } = useTranslation();
  return (
    <EditorSheet
      open={open}
      saving={false}
      onClose={onClose}
      title={t('speakerCorrection.title')}
      width={460}
    >
      <CorrectionForm {...speaker} onClose={onClose} />
    </EditorSheet>
  );
}
