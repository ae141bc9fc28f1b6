import { useEffect, useEffectEvent, useState } from 'react';
import { randomUuid } from '#base/random.ts';
import { normalizeName } from '#base/normalizeName.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { useTranslation } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { Button } from '#ui/base/Button.tsx';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import { Form } from '#ui/form/Form.tsx';
import { CheckIcon } from '#ui/icons/icons.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useToast } from '#ui/toast/useToast.ts';
import {
  isSpeakerCorrectionRunning,
  type SpeakerCorrectionEntry,
} from '#models/speakers/correctionEntry.ts';
import type { SpeakerCorrectionRequest } from '#models/speakers/corrections.ts';
import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
import { type NewVoice, NewVoiceFields, noVoice } from './NewVoiceFields.tsx';
import { SpeakerCorrectionStatus } from './SpeakerCorrectionStatus.tsx';
import { useRelations } from '#features/speakers/useRelations.ts';
import { newVoice, VoiceChoices } from './VoiceChoices.tsx';

interface CorrectionProps {
  segment: LiveTranscriptSegment;
  momentId: number;
  runId: string;
  onClose: () => void;
}

/** Returns the key of a correction of this speaker that the service hasn't answered yet. */
const findUnanswered = (
  entries: Record<string, SpeakerCorrectionEntry>,
  momentId: number,
  speakerId: string,
): string | undefined =>
  Object.entries(entries).find(
    ([, { request, operation, rejected }]) =>
      !operation && !rejected && request.moment_id === momentId && request.speaker_id === speakerId,
  )?.[0];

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

function CorrectionForm({ segment, momentId, runId, onClose }: CorrectionProps) {
  const { t } = useTranslation();
  const toast = useToast();
  const speakerId = segment.source_speaker_id || segment.speaker_id || '';
  const corrections = useSpeakerCorrectionStore();
  const loadedMap = useLoaded(runId, () => corrections.loadMap(runId));
  // Use the map from the store, because it may be newer than `loadedMap` after a conflict.
  const map = corrections.maps[runId];
  const relations = useRelations();
  const voiceprints = useVoiceprintStore();
  const [loadsVoices, setLoadsVoices] = useState(true);
  useEffect(() => {
    void useVoiceprintStore
      .getState()
      .load({ force: true })
      .then(() => setLoadsVoices(false));
  }, []);

  const known = (voiceprints.items ?? []).filter(({ status }) => status === 'active');
  const hasNone = !loadsVoices && voiceprints.items !== null && known.length === 0;
  const [chosen, setChosen] = useState<string>();
  const target = chosen ?? (hasNone ? newVoice : undefined);
  const [voice, setVoice] = useState(noVoice);
  const [isRestoring, setRestoring] = useState(false);
  const [isSubmitting, setSubmitting] = useState(false);
  const [entryKey, setEntryKey] = useState(() =>
    findUnanswered(corrections.entries, momentId, speakerId),
  );

  const entry = entryKey === undefined ? undefined : corrections.entries[entryKey];
  const isPending = entry !== undefined && !entry.rejected;
  const isCorrected = entry?.operation?.speaker !== undefined;
  const close = useEffectEvent(onClose);
  // Close the dialog once the speaker has been corrected. The transcript shows the progress of the remaining steps.
  useEffect(() => {
    if (isCorrected) close();
  }, [isCorrected]);
  const busy = isSubmitting || (isPending && isSpeakerCorrectionRunning(entry.operation));
  const isMerged = map?.aliases.some(({ source_speaker_id }) => source_speaker_id === speakerId);
  const isIncomplete = target === undefined || (target === newVoice && !normalizeName(voice.name));
  const isLoading = loadedMap.loading || loadsVoices;
  const failure = loadedMap.error ?? relations.error ?? voiceprints.error;

  async function confirm(): Promise<boolean> {
    if (!map || target === undefined || !speakerId || busy) return false;
    setSubmitting(true);
    setChosen(target);
    const idempotency_key = randomUuid();
    setEntryKey(idempotency_key);
    try {
      await corrections.submit(runId, {
        moment_id: momentId,
        speaker_id: speakerId,
        idempotency_key,
        expected_speaker_map_revision: map.revision,
        restore_separate_speaker: isRestoring && Boolean(isMerged),
        ...targetOf(target, voice),
      });
      // Keep the dialog open after a refusal, so that the user can change the correction.
      return !useSpeakerCorrectionStore.getState().entries[idempotency_key]?.rejected;
    } catch (reason) {
      // Show no error if the user has cancelled the recording of the voice.
      if (isAbortError(reason)) setEntryKey(undefined);
      else toast(t('common.saveFailed'), 'error');
      return false;
    } finally {
      setSubmitting(false);
    }
  }

  return (
    <Form className="grid gap-4" onSubmit={confirm}>
      {failure !== undefined && <ErrorNotice message={errorMessage(failure)} />}
      <VoiceChoices
        voiceprints={known}
        loading={loadsVoices}
        target={target}
        onChoose={setChosen}
        disabled={busy || isLoading}
      />
      {target === newVoice && (
        <NewVoiceFields
          voice={voice}
          onChange={setVoice}
          relations={relations.value ?? []}
          disabled={busy}
          hasFocus={hasNone}
        />
      )}
      {isMerged && (
        <Checkbox checked={isRestoring} disabled={busy} onChange={setRestoring}>
          {t('speakerCorrection.restore')}
        </Checkbox>
      )}
      <SpeakerCorrectionStatus entry={entry} />
      <div className="flex flex-wrap justify-end gap-2">
        <Button variant="secondary" onClick={onClose}>
          {t('common.close')}
        </Button>
        <Button
          type="submit"
          loading={isSubmitting}
          disabled={busy || isPending || isLoading || !map || isIncomplete}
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
      kind="voice"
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
