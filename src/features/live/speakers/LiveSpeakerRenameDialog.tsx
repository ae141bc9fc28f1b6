import { useEffect, useState } from 'react';
import { randomUuid } from '#base/random.ts';
import { normalizeName } from '#base/normalizeName.ts';
import { speakerOfSegment } from '#models/live/segmentSpeakers.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { t, useTranslation } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { errorStatus, isRetryableError, isStaleEditError } from '#transport/failures/errors.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { Form } from '#ui/form/Form.tsx';
import { CheckIcon } from '#ui/icons/icons.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { type Save, useSaving } from '#ui/toast/useSaving.ts';
import { speakerMapApi } from '#models/speakers/map/api.ts';
import type { RunSpeaker } from '#models/speakers/map/runSpeaker.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';
import {
  type SpeakerMapApi,
  useSpeakerCorrectionStore,
} from '#features/speakers/speakerCorrectionStore.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
import { nameSuggestions } from '#features/speakers/nameSuggestions.ts';
import { withConfirmedSpeaker } from './renamedMap.ts';
import { SpeakerNameField } from '#features/speakers/SpeakerNameField.tsx';
import { speakerByNewName } from '#features/speakers/renamedSpeaker.ts';
import { useNotYouToast } from '#features/speakers/useNotYouToast.ts';
import { useRelations } from '#features/speakers/useRelations.ts';

interface RenameProps {
  segment: LiveTranscriptSegment;
  runId: string;
  onClose: () => void;
  speakerMapApi?: SpeakerMapApi;
}

/** A change whose response was lost. It is sent again with the same key, so that the service applies it only once. */
interface Attempt {
  key: string;
  map: SpeakerMap;
}

/** Whether the change can be sent again with the same key. */
const canSendAgain = (failure: unknown): boolean =>
  !isStaleEditError(failure) && (isRetryableError(failure) || (errorStatus(failure) ?? 0) >= 500);

const failureText = (failure: unknown): string =>
  t(isStaleEditError(failure) ? 'speakerReview.conflictRetry' : 'common.saveFailed');

interface RenameFormProps extends RenameProps {
  saving: boolean;
  save: Save;
}

function RenameForm({
  segment,
  runId,
  onClose,
  speakerMapApi: api = speakerMapApi,
  saving,
  save,
}: RenameFormProps) {
  const { t } = useTranslation();
  const { loadMap, receiveMap } = useSpeakerCorrectionStore.getState();
  const loaded = useLoaded(runId, () => loadMap(runId, api));
  const relations = useRelations().value ?? [];
  const voiceprints = useVoiceprintStore((store) => store.items) ?? [];
  useEffect(() => void useVoiceprintStore.getState().load(), []);

  const map = loaded.error === undefined ? loaded.value : undefined;
  const speaker = map && speakerOfSegment(segment, map, runId);
  const [typed, setTyped] = useState<string>();
  const name = typed ?? (speaker?.display_name || speakerLabel(segment.speaker));
  const [lost, setLost] = useState<Attempt>();
  const showNotYou = useNotYouToast();
  // The user can press the toast's button while the next name is being saved.
  const { save: saveRestored } = useSaving();

  async function send(attempt: Attempt): Promise<void> {
    const { key, map: wanted } = attempt;
    try {
      const { speakers, confirmed_speaker_ids } = wanted;
      const saved = await api.updateSpeakerMap(runId, speakers, confirmed_speaker_ids, key, wanted);
      receiveMap(runId, {
        ...wanted,
        revision: saved.speaker_map_revision,
        document_revision: String(saved.document_revision),
      });
    } catch (failure) {
      setLost(canSendAgain(failure) ? attempt : undefined);
      if (isStaleEditError(failure)) void loaded.reload();
      throw failure;
    }
  }

  /** Saves the speaker as the user again, with the current name. */
  async function restoreUser(user: RunSpeaker): Promise<void> {
    const newest = await loadMap(runId, api);
    const { display_name } = newest.speakers.find(
      ({ speaker_id }) => speaker_id === user.speaker_id,
    )!;
    await send({
      key: randomUuid(),
      map: withConfirmedSpeaker(newest, { ...user, display_name }),
    });
  }

  async function saveName(): Promise<boolean> {
    const display_name = normalizeName(name);
    if (!map || !speaker || !display_name || loaded.loading) return false;
    // Keep the typed name, even if the map has to be loaded again.
    setTyped(name);
    const begin = async (): Promise<Attempt> => ({
      key: randomUuid(),
      map: withConfirmedSpeaker(map, await speakerByNewName(speaker, display_name, map.speakers)),
    });
    let attempt = lost;
    const isSaved = await save(async () => {
      attempt ??= await begin();
      await send(attempt);
    }, failureText);
    if (!isSaved) return false;
    loadMap(runId, api).catch(() => {});
    onClose();
    const renamed = attempt!.map.speakers.find(
      ({ speaker_id }) => speaker_id === speaker.speaker_id,
    );
    if (speaker.subject === 'self' && renamed?.subject !== 'self')
      showNotYou(display_name, () => saveRestored(() => restoreUser(speaker), failureText));
    return true;
  }

  return (
    <Form className="grid gap-4" onSubmit={saveName}>
      {loaded.loading && <Spinner />}
      {loaded.error !== undefined && <ErrorNotice message={errorMessage(loaded.error)} />}
      <SpeakerNameField
        value={name}
        onChange={setTyped}
        suggestions={nameSuggestions(name, relations, voiceprints)}
        disabled={saving || lost !== undefined}
      />
      {!loaded.loading && !speaker && (
        <div className="flex items-center gap-3 text-sm text-muted">
          {loaded.error === undefined && <p>{t('speakerReview.runUnavailable')}</p>}
          <Button variant="secondary" size="sm" onClick={() => void loaded.reload()}>
            {t('common.retry')}
          </Button>
        </div>
      )}
      <SheetActions
        busy={saving}
        disabled={loaded.loading || !speaker || !normalizeName(name)}
        onCancel={onClose}
      >
        <CheckIcon size={16} />
        {t(lost ? 'common.retry' : 'common.save')}
      </SheetActions>
    </Form>
  );
}

export function LiveSpeakerRenameDialog({
  open = true,
  onClose,
  ...speaker
}: RenameProps & { open?: boolean }) {
  const { t } = useTranslation();
  const { saving, save } = useSaving();
  return (
    <EditorSheet
      open={open}
      saving={saving}
      onClose={onClose}
      title={t('speakerCorrection.title')}
      width={420}
    >
      <RenameForm {...speaker} onClose={onClose} saving={saving} save={save} />
    </EditorSheet>
  );
}
